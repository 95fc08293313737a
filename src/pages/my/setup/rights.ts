/** What a learner has paid for and gives up with the account. */
export interface Rights {
  /** 1 for a member. */
  isRedadeVip?: number
  /** 1 to 6. */
  vipLevel?: number
  /** 1 for a member of the 秘典 zone. */
  isVuRiviVip?: number
  /** Titles unlocked one by one. */
  secretList?: string[]
  userCourseList?: { courseImg: string, courseName: string, isFinish: number }[]
}

export function hasRights({ isRedadeVip, isVuRiviVip, secretList, userCourseList }: Rights): boolean {
  return isRedadeVip === 1 || isVuRiviVip === 1 || Boolean(secretList?.length || userCourseList?.length)
}

/** The rights that a page was handed in its address; none when they cannot be read. */
export function readRights(text = ''): Rights {
  try {
    return JSON.parse(text) ?? {}
  }
  catch {
    return {}
  }
}
