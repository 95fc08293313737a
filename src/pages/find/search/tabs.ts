import { useKeywordHistory } from '@/store/account/keyword-history'

/** The tabs of the search, in their order; `conType` is the kind of content that a tab finds. */
export const tabs: { name: string, event: string, conType?: number }[] = [
  { name: '全部', event: 'find_search_all' },
  { name: '文章', event: 'find_search_article', conType: 0 },
  { name: '音频', event: 'find_search_audio', conType: 5 },
  { name: '专题', event: 'find_search_special', conType: 4 },
  { name: '中医搜搜', event: 'clinical_soso_search' },
]

/** What was searched for on one of the tabs. */
export const historyOf = (tab: number) => useKeywordHistory('findSearchRecords', { tab, tabs: tabs.length })
