import type { Id } from '@/common/contents'
import type { RelatedLists } from '@/common/related-entries'
import type { PageTarget } from '@/platform/pages'
import { knowledgeKinds } from '@/common/knowledge-kinds'
import { findKnowledge } from '@/common/open-content'
import { plainText } from '@/common/plain-text'
import { listOf } from '@/common/reply'

/** An entry of the knowledge base that an article speaks of. Its name and its id stand in fields that differ by kind. */
type RelatedEntry = { content: string, coverImg?: string, knowledgeType?: Id } & Record<string, unknown>

export type RelatedEntries = { [List in keyof RelatedLists]: RelatedEntry[] | null }

/** The numbers of the kinds, by those that they have in articles. */
const numbers: Partial<Record<Id, number>> = { 2: 4, 3: 2, 4: 3, 5: 1, 6: 5, 7: 6 }

/** Articles show the kinds in the order of their lists' names. */
const kinds = [...knowledgeKinds].sort((one, other) => one.list < other.list ? -1 : 1)

export interface KnowledgeCard { name: string, text: string, photo?: string, target?: PageTarget }

export function knowledgeCards(related: RelatedEntries): KnowledgeCard[] {
  return kinds.flatMap(({ list, id, name }) => listOf(related[list]).map(entry => ({
    name: String(entry[name] ?? ''),
    text: plainText(entry.content),
    photo: entry.coverImg,
    target: findKnowledge(numbers[entry.knowledgeType ?? ''] ?? '', entry[id] as Id),
  })))
}
