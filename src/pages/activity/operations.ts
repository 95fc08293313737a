import type { Id } from '@/common/contents'
import type { LinkAd } from '@/common/promotion'

interface LinkedPicture extends LinkAd { linkImg: string }

/** A promotion page. Its other link fields are those of the bottom button. */
interface ActivityPage extends Omit<LinkAd, 'linkType'> {
  activityTitle: string
  imgList: LinkedPicture[] | null
  /** Without one, there is no button. */
  bottomTitle?: string | null
  bottomColor?: string | null
  bottomLinkType?: number
}

declare module '@/common/server' {
  interface Operations {
    getActivityPromote: [{ id: Id }, ActivityPage]
    /** Counts a tap on the link with this id. */
    activityPromoteClick: [{ id?: Id, activityId: Id, token: string }, unknown]
    themeCenterList: [Record<string, never>, { id: Id, coverImg: string, activityTitle: string }[] | null]
  }
}
