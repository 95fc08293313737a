import type { CampMyRank } from './camp-detail'

interface Look {
  /** The tasks of now, with how far they are; else the server's words alone. */
  isTask?: boolean
  /** A tap leads to the tasks. */
  isLink?: boolean
  isQuiet?: boolean
}

/** How the learner's state is shown. The codes differ for camps of days and of weeks; nothing is shown for those that are unknown there. */
export function ownLook(type: number, { rankStatus }: CampMyRank): Look | undefined {
  if (type !== 0)
    return [3, 4, 5].includes(rankStatus) ? { isQuiet: true } : [6, 13].includes(rankStatus) ? {} : { isTask: true, isLink: [8, 9, 10, 11].includes(rankStatus) }
  if ([1, 2].includes(rankStatus))
    return { isTask: true, isLink: true }
  return [3, 4, 5, 7, 13].includes(rankStatus) ? { isQuiet: true } : rankStatus === 6 ? {} : undefined
}
