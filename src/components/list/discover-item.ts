import type { Id } from '@/common/contents'
import type { DiscoverItem } from '@/components/list/discover-row.vue'

/** The numbers of the kinds of content. */
export const kinds = { article: 0, topic: 4, audio: 5, album: 6 } as const

const labels: Partial<Record<Id, string>> = { 0: '文章', 4: '专题', 5: '音频', 6: '音频合辑' }
export const labelOf = (kind: Id) => labels[kind]

export type Facts = DiscoverItem['facts']

// what lists say of their content
export const writtenBy = (author?: string | null) => author && `作者:${author}`
export const readBy = (count?: Id) => `阅读数:${count ?? 0}`
export const playedBy = (count?: Id) => `播放量:${count ?? 0}`
export const openedBy = (count?: Id) => `${count ?? 0}次`
export const holds = (count?: Id | null) => count == null ? undefined : `共${count}集`
export const lasts = (duration?: string | null) => duration && `时长:${duration}`
