/** How servers say whether a learner likes, has collected or finds something useful: 0 is yes, 1 is no. */
export type Mark = 0 | 1

export const isMarked = (mark: unknown) => mark === 0

/** Ignores further taps on an item while an earlier one is still being handled. Buttons that share `busy` wait for each other. */
export function mergeTaps<Item extends object>(work: (item: Item) => Promise<unknown>, busy = new WeakSet<Item>()) {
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

/** Ignores further taps on a button while an earlier one is still being handled. */
export function oneAtATime(work: () => Promise<unknown>) {
  const button = {}
  const press = mergeTaps(work)
  return () => press(button)
}

/**
 * Handles a tap on a like or collect button. `send` sends the new value to the server and returns the fields
 * to change; the item stays as it is until then, and when the request fails.
 */
export function createToggle<Item extends object>(mark: keyof Item, send: (item: Item, status: Mark) => Promise<Partial<Item>>, busy?: WeakSet<Item>) {
  return mergeTaps<Item>(async item => Object.assign(item, await send(item, isMarked(item[mark]) ? 1 : 0)), busy)
}
