import type { Endpoints, Learner } from './server.ts'
import { albums } from './albums.ts'
import { articles } from './articles.ts'
import { countMarks, markOf, setMark } from './marks.ts'
import { topics } from './topics.ts'

interface Content { id: number, countFavour?: number, countCollect?: number }

/** Everything that learners like and collect, by the number of its kind. */
const contents: Record<number, Content[]> = { 0: articles, 4: topics, 5: albums.flatMap(({ episodes }) => episodes), 6: albums }

/** What this learner thinks of some content, and how many others do: part of every reply that shows it whole. */
export function reactionsTo(conType: number, id: unknown, learner: Learner) {
  const { countFavour = 0, countCollect = 0 } = contents[conType]?.find(content => content.id === Number(id)) ?? {}
  const [liked, collected] = [`liked-${conType}-${id}`, `collected-${conType}-${id}`]
  return {
    conType,
    isFavour: markOf(learner, liked),
    countFavour: countMarks(learner, liked, countFavour),
    isCollect: markOf(learner, collected),
    countCollect: countMarks(learner, collected, countCollect),
  }
}

export default {
  '/api/audio/dealFavour': ({ conType, conId, status }, learner) => {
    setMark(learner, `liked-${conType}-${conId}`, status)
    const { isFavour, countFavour: totalFavour } = reactionsTo(conType, conId, learner)
    return { isFavour, totalFavour }
  },
  '/api/audio/dealCollect': ({ conType, conId, status }, learner) => {
    setMark(learner, `collected-${conType}-${conId}`, status)
    const { isCollect, countCollect: totalCollect } = reactionsTo(conType, conId, learner)
    return { isCollect, totalCollect }
  },
} satisfies Endpoints
