import { config } from '@/config'
import { server } from './server'
import { session } from './session'

/** The fields of the shared content that its link depends on. */
export interface SharedContent {
  /** The page's path and query on the web site. */
  href: string
  title?: string
  /** The link's key, if the page has already asked for it. */
  tongbaoKey?: string
  /** Asks for the link's key, if the page does that itself. Called when the learner shares. */
  shareRecord?: () => Promise<string>
  activityId?: string | number
  /** Set for the activities of the medical school: their links have an empty key. */
  newActivity?: string
  isTrainingCamp?: boolean
  /** 3 is a task, 4 the homework of the medical school. */
  trainingCampType?: number
  /** The id of the homework, where one is shared. */
  trainingCampId?: string | number
  trainingCampTaskId?: string | number
  trainingCampContentId?: string | number
  isTrainingCampWeek?: boolean
  isCertificate?: boolean
  experienceId?: string | number
}

const membershipInvitation = '青穹会员招募中，邀请你即刻加入!'

/** The key that identifies who shared the content. Only some kinds of content have one. */
function requestKey(content: SharedContent): Promise<string> | string | undefined {
  const { activityId, trainingCampId, trainingCampTaskId, trainingCampContentId, trainingCampType: shareType, experienceId } = content
  const { token } = session
  const sources: [applies: unknown, ask: () => Promise<string> | string][] = [
    [content.shareRecord, () => content.shareRecord!()],
    [content.newActivity, () => ''],
    [content.title === membershipInvitation, () => server.shareRecord({ courseId: 52, token })],
    [activityId, () => server.activityPromoteShare({ id: activityId, token })],
    [content.isTrainingCamp && shareType === 4, () => server.psHomeworkShare({ userWeekHomeworkId: trainingCampId, token })],
    [content.isTrainingCamp && shareType === 3, () => server.trainingCampShare({ trainingCampId, shareType, trainingCampTaskId, trainingCampContentId, token })],
    [content.isTrainingCamp, () => server.trainingCampShare({ trainingCampId, shareType, token })],
    [content.isCertificate, () => server.getMyCertificateShareKey({ trainingCampId, token })],
    [content.isTrainingCampWeek, () => server.weekHomeworkShare({ userWeekHomeworkId: trainingCampId, token })],
    [experienceId, () => server.dealDoctorExperienceShare({ experienceId, token })],
  ]
  return sources.find(([applies]) => applies)?.[1]()
}

/** Creates the web site's link to the content. Rejects when the server gives no key for it. */
export async function createShareLink(content: SharedContent): Promise<string> {
  const key = await requestKey(content)
  let link = config.shareUrl + content.href.replace(/^\//, '')
  const add = (name: string, value: string) => (link += `${link.includes('?') ? '&' : '?'}${name}=${value}`)
  if (key !== undefined)
    add('key', key ?? '')
  if (content.tongbaoKey)
    add('secretKey', content.tongbaoKey)
  return link
}
