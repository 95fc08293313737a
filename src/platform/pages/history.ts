// The browser's history mirrors the page stack: one entry for each open page.

export interface HistoryEntry { id: number, url: string, openedAt: number }
interface HistoryState { pages: HistoryEntry[] }

const openPages = (state: unknown) => (state as HistoryState | null)?.pages ?? []

/** The pages that were open in this tab before a reload. */
export const pagesBeforeReload = () => openPages(history.state)

let work = Promise.resolve()
let onRewound: (() => void) | undefined

/** Steps take the browser a moment, so whatever changes the history waits for its turn. */
function inTurn(change: () => void | Promise<void>) {
  work = work.then(change)
}

export function writeHistory(how: 'pushState' | 'replaceState', pages: readonly HistoryEntry[]) {
  const state: HistoryState = { pages: pages.map(({ id, url, openedAt }) => ({ id, url, openedAt })) }
  inTurn(() => history[how](state, '', pages.at(-1)!.url))
}

/** Goes back until `depth` pages are left. */
export function rewindHistory(steps: number, depth: number) {
  if (steps <= 0)
    return
  inTurn(async () => {
    await stepBack(steps)
    // a web page shown within a page adds entries of its own
    for (let left = history.length; left > 0 && openPages(history.state).length > depth; left--)
      await stepBack(1)
  })
}

function stepBack(steps: number) {
  return new Promise<void>((resolve) => {
    // an entry that is gone fires nothing, nor does one of a web page within
    const timer = setTimeout(() => onRewound?.(), 500)
    onRewound = () => {
      clearTimeout(timer)
      onRewound = undefined
      resolve()
    }
    history.go(-steps)
  })
}

/** Undoes steps back that the browser has taken already. */
export function undoSteps(steps: number) {
  inTurn(() => history.go(steps))
  onRewound = () => (onRewound = undefined)
}

/** `follow` hears where the browser's own buttons and gestures lead; `isAnimated` when the browser has shown the way. */
export function watchHistory(follow: (pages: HistoryEntry[], isAnimated: boolean) => void) {
  addEventListener('popstate', event => onRewound ? onRewound() : follow(openPages(event.state), event.hasUAVisualTransition))
}
