import type { DownloadNews, DownloadOrder } from './downloader-worker'
import type { Transfer } from './transfer'
import { isPhoneApp } from './device'
import Worker from './downloader-worker?worker'
import { fetchRaw } from './fetch-raw'
import { keptFiles } from './kept-files'
import { keep } from './kept-playlist'
import { TransferFailure } from './transfer'

/**
 * Fetches a file, or a film with all its pieces when `path` is that of a playlist, and resolves once all of it is kept.
 * After a failure or a pause it goes on where it was.
 */
export function fetchFile(transfer: Transfer): Promise<void> {
  // a phone's own client, which asks no server for cross-origin leave, takes only the page's requests
  return isPhoneApp ? keep(keptFiles, { ...transfer, ask: fetchRaw }) : fetchBeside(transfer)
}

let isAllowedToStay: Promise<boolean> | undefined

/** A worker fetches and writes: no byte passes the page, which goes on smoothly. */
async function fetchBeside({ signal, progress, begun, ...order }: Transfer) {
  signal.throwIfAborted()
  // otherwise the browser may delete the files when space runs low. Some put the question to the learner, once is enough
  isAllowedToStay ??= navigator.storage.persist()
  const worker = new Worker()
  const tell = (order: DownloadOrder) => worker.postMessage(order)
  // what has come by then is still written
  const pause = () => tell('pause')
  signal.addEventListener('abort', pause)
  try {
    await new Promise<void>((resolve, reject) => {
      worker.onmessage = ({ data: news }: MessageEvent<DownloadNews>) => {
        if (news === 'whole')
          resolve()
        else if ('received' in news)
          progress?.(news.received, news.total)
        else if ('version' in news)
          Promise.resolve(begun?.(news.version)).then(() => tell('go on'), reject)
        else
          reject(new TransferFailure(news.failure.reason, news.failure.message))
      }
      // the worker's code may not have come
      worker.onerror = ({ message }) => reject(new TransferFailure('network', message))
      tell(order)
    })
  }
  catch (error) {
    throw signal.aborted ? signal.reason : error
  }
  finally {
    signal.removeEventListener('abort', pause)
    worker.terminate()
  }
}
