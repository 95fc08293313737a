import type { Id } from './contents'
import { knowledgeKinds } from './knowledge-kinds'
import { listOf } from './reply'

type Kinds = (typeof knowledgeKinds)[number]

/** The lists in which a record names the entries of the knowledge base that belong to it. */
export type RelatedLists = { [Kind in Kinds as Kind['list']]?: (Record<Kind['id'], Id> & Record<Kind['name'], string>)[] | null }

/** An entry as others name it; `findKnowledge` leads to it. */
export interface EntryName { kind: Id, id: Id, name: string }

/** The entries that belong to a record, by their kinds. Kinds without any are left out. */
export function relatedEntries(record: RelatedLists): { heading: string, entries: EntryName[] }[] {
  return knowledgeKinds.map(({ number: kind, heading, list, id, name }) => ({
    heading,
    entries: listOf<Record<string, any>>(record[list]).map(item => ({ kind, id: item[id], name: item[name] })),
  })).filter(({ entries }) => entries.length)
}
