import type { Id } from '@/common/contents'

/** How far the week's written homework is. */
export interface WeekHomework {
  /** 0 to be published, 1 published. Without it there is none. */
  weekHomeworkStatus?: number | null
  /** 0 to be written, 1 handed in, 2 overdue. */
  weekHomeworkFinish?: number | null
  weekHomeworkDesc?: string
  weekHomeworkPublishTime?: string
  /** 1 when the others' can be read. */
  otherHomework?: number | null
  /** 1 when an assistant has read it. */
  isCorrect?: number | null
  userWeekHomeworkId?: Id | null
  questionHomeworkId?: Id | null
}

interface HomeworkStep {
  text: string
  /** Says only where things stand. */
  label?: string
  /** Opens what the learner has handed in. */
  own?: string
  hasOthers?: boolean
  /** A tap anywhere leads to the editor, or tells why not. */
  isWriting?: boolean
}

/** What the learner reads about it, and what can be done next. */
export function homeworkStep({ weekHomeworkStatus, weekHomeworkFinish, weekHomeworkDesc = '', otherHomework, isCorrect }: WeekHomework): HomeworkStep | undefined {
  if (weekHomeworkStatus === 0)
    return { text: weekHomeworkDesc, label: '作业还未发布', isWriting: true }
  if (weekHomeworkFinish === 2)
    return { text: '您未在规定时间内提交作业，不可查看具体内容', label: '作业已逾期', isWriting: true }
  if (weekHomeworkStatus === 1 && weekHomeworkFinish === 0)
    return { text: '作业已发布，请您在本周内（下周一前）完成作业', label: '去写作业', isWriting: true }
  if (weekHomeworkFinish !== 1)
    return
  const hasOthers = otherHomework === 1
  if (isCorrect !== 1)
    return { text: '已收到您的作业，将会尽快为您批改，请您耐心等待喔～', own: '作业已提交', hasOthers }
  if (hasOthers || otherHomework === 0)
    return { text: '助教已为您批改，点击查看详情吧！', own: '我的助教点评', hasOthers }
}
