import { nextTick } from 'vue'
import { currentControl, goOnAt } from './pages'

/** Takes a row away. Keys and screen readers that were on it go on at the one that has moved up. */
export async function takeAway(remove: () => unknown) {
  const row = currentControl()?.closest<HTMLElement>('article, li')
  const page = row?.closest('[data-page]')
  const findRows = () => [...page?.querySelectorAll<HTMLElement>('article, li') ?? []]
  const place = findRows().indexOf(row!)
  await remove()
  await nextTick()
  const rows = findRows()
  const next = rows[place] ?? rows.at(-1) ?? page?.querySelector<HTMLElement>('h1')
  // the learner may be elsewhere by then
  if (next && currentControl() === document.body)
    goOnAt(next)
}
