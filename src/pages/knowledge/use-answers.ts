import type { KnowledgeEntry } from './entry-settings'
import type { KindNumber } from '@/common/knowledge-kinds'
import { reactive } from 'vue'
import { useDraft } from '@/common/draft'
import { server } from '@/common/server'
import { createToggle, isMarked, mergeTaps } from '@/common/taps'
import { toast } from '@/platform/dialogs'
import { store } from '@/store'
import { entrySettings } from './entry-settings'

/** What a learner says about an entry: that they collect it, find it useful, or have found a mistake. */
export function useAnswers(type: KindNumber, id: string) {
  const { dealCollect, dealUseful, source, reporting, isUsefulTold } = entrySettings[type]
  const busy = new WeakSet<KnowledgeEntry>()

  const toggleCollect = createToggle<KnowledgeEntry>('isCollect', async (_, status) => {
    const reply = await dealCollect({ businessId: id, token: store.token, status, type })
    const isCollect = reply?.isCollect ?? status
    toast(isMarked(isCollect) ? '收藏成功' : '取消收藏')
    return { isCollect }
  })

  const toggleUseful = createToggle<KnowledgeEntry>('isUseful', async (_, status) => {
    const reply = await dealUseful({ businessId: id, token: store.token, status, type })
    return { isUseful: isUsefulTold ? reply?.isUseful ?? status : status, ...reply && { countUseful: reply.totalUseful } }
  }, busy)

  /** What the learner is about to report. */
  const mistake = reactive({ isOpen: false, errorType: 1, otherRemark: useDraft(`mistake-${type}-${id}`) })

  function dropMistake() {
    Object.assign(mistake, { isOpen: false, errorType: 1, otherRemark: '' })
  }

  const sendMistake = mergeTaps<KnowledgeEntry>(async () => {
    const { errorType, otherRemark } = mistake
    await server.userErrorCorrectionDealAdd({ conId: id, token: store.token, source, errorType, errorContent: '', otherRemark }, reporting)
    toast('提交成功')
    // the learner may have begun to write of another one meanwhile
    if (mistake.otherRemark === otherRemark)
      dropMistake()
  }, busy)

  return { toggleCollect, toggleUseful, mistake, dropMistake, sendMistake }
}
