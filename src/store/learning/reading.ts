import type { Id } from '@/common/contents'
import type { HttpFailure } from '@/platform/http'
import { watch } from 'vue'
import { isSame } from '@/common/contents'
import { isCode, isRefusal, ReplyCode } from '@/common/reply'
import { server } from '@/common/server'
import { transferFailures } from '@/platform/http'
import { getStoredList, setStorage } from '@/platform/storage'
import { store } from '@/store'
import { learner } from './records'

// How far and how long books are read. What no server has taken waits until one does.

interface Reading extends ReturnType<typeof learner> { bookId: Id, materialId: Id }
/** In seconds. */
export interface ReadingTime extends Reading { readTime: number }
/** `readProcess` is the part of the article that has been read, in percent. */
export interface ReadingProgress extends Reading { duration: 0, readProcess: number, conId: Id, albumId: Id, conType: number }
type Report = ReadingTime | ReadingProgress
/** `refusedIn` is the run of the app in which a server refused the report. */
type Unsent = Report & { refusedIn?: number }

const thisRun = Date.now()

/** Of every learner on this phone. */
const unsent = 'unsentReading'

const isProgress = (report: Report): report is ReadingProgress => 'readProcess' in report

/** Of an article, only how far it was read counts, in whatever order the answers come. */
function isCoveredBy(report: Report, other: Report) {
  return isProgress(report) && isProgress(other) && report.readProcess <= other.readProcess
    && (['userId', 'bookId', 'conId'] as const).every(field => isSame(report[field], other[field]))
}

/** Gives the failure when no server has taken the report, which is then kept for its reader. */
async function deliver({ refusedIn, ...report }: Unsent): Promise<HttpFailure | undefined> {
  const answer: Promise<unknown> = isProgress(report)
    ? server.bookReadProgress({ token: store.token, ...report }, { says: 'nothing' })
    : server.bookReadTime(report, { says: 'nothing' })
  const failure = await answer.then(() => undefined, (failure: HttpFailure) => failure)
  const isTold = !failure || failure.data?.code === ReplyCode.success
  // an ended session says nothing of the report
  const isRefused = !isTold && isRefusal(failure) && !isCode(ReplyCode.sessionEnded, failure.data.code)
  // a slow server may have counted the time, which none has without a network; a busy one gets another chance
  const isKept = !isTold && report.userId && !(isRefused && refusedIn) && (isProgress(report) || !store.isNetwork || failure.errMsg !== transferFailures.timeout)
  const others = getStoredList<Unsent>(unsent).filter(other => !isCoveredBy(other, report))
  setStorage(unsent, isKept && !others.some(other => isCoveredBy(report, other)) ? [...others, { ...report, refusedIn: isRefused ? thisRun : refusedIn }] : others)
  return isTold ? undefined : failure
}

/** What was refused waits for the next start. */
const isDue = ({ userId, refusedIn }: Unsent) => Boolean(store.token) && isSame(userId, learner().userId) && refusedIn !== thisRun

/** Takes out the oldest report of this learner, so that no other tab sends it, too. */
function takeUnsent(): Unsent | undefined {
  const reports = getStoredList<Unsent>(unsent)
  const own = reports.find(isDue)
  if (own)
    setStorage(unsent, reports.filter(report => report !== own))
  return own
}

async function sendUnsentReading() {
  // what fails goes to the end of the list, and waits there for another time
  for (let { length } = getStoredList<Unsent>(unsent).filter(isDue); length > 0; length--) {
    const report = takeUnsent()
    const failure = report && await deliver(report)
    // a server that fails over one may still take the next, unless it is out of reach or too slow for any
    if (!report || (failure && (!store.isNetwork || failure.errMsg === transferFailures.timeout)))
      return
  }
}

export async function reportReading(report: Report) {
  if (!await deliver(report))
    sendUnsentReading()
}

// at start-up, when the network is back, and when the learner is
watch(() => store.isNetwork && store.token, isReady => isReady && sendUnsentReading(), { immediate: true })
