import { nextTick } from 'vue'
import { currentControl, goOnAt } from './pages'

/** Takes a row away. Keys and screen readers that were on it go on at the one that has moved up, or at the heading of what was the last. */
export async function takeAway(remove: () => unknown) {
  const row = currentControl()?.closest<HTMLElement>('article, li')
  const page = row?.closest('[data-page]')
  const findPlaces = () => [...page?.querySelectorAll<HTMLElement>('h1, h2, article, li') ?? []]
  const index = findPlaces().indexOf(row!)
  let hasMovedOn = false
  document.addEventListener('click', () => (hasMovedOn = true), { capture: true, once: true })
  await remove()
  await nextTick()
  const places = findPlaces()
  const next = places[index] ?? places.at(-1)
  // the learner may be elsewhere by then, also where nothing takes the focus
  if (next && !hasMovedOn && currentControl() === document.body)
    goOnAt(next)
}
