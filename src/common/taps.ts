/** How servers say whether a learner likes, collected or found useful what they show: 0 is yes, 1 is no. */
export type Mark = 0 | 1

export const isMarked = (mark: unknown) => mark === 0

/** Taps on an item that come while an earlier one is being dealt with belong to that one. */
export function mergeTaps<Item extends object>(work: (item: Item) => Promise<unknown>) {
  const busy = new WeakSet<Item>()
  return async (item: Item) => {
    if (busy.has(item))
      return
    busy.add(item)
    try {
      await work(item)
    }
    finally {
      busy.delete(item)
    }
  }
}

/** The same for a button, which stands for itself. */
export function oneAtATime(work: () => Promise<unknown>) {
  const button = {}
  const press = mergeTaps(work)
  return () => press(button)
}

/**
 * What a tap on a like or collect control does. `send` asks the server for the other mark and gives the fields
 * that its answer changes; until then, and when it fails, the item stays as it is.
 */
export function createToggle<Item extends object>(mark: keyof Item, send: (item: Item, status: Mark) => Promise<Partial<Item>>) {
  return mergeTaps<Item>(async item => Object.assign(item, await send(item, isMarked(item[mark]) ? 1 : 0)))
}
