import type { Step } from './use-reader'
import { TurnType } from './settings'

/** The page before the one that is read, that one, and the page after it. */
export type PagePlace = -1 | 0 | 1

/** How far a page stands from the window, in windows, while a finger has moved the pages by `dragged`. */
export function offsetOf(place: PagePlace, turnType: number, dragged = 0): number {
  if (turnType !== TurnType.cover)
    return place + dragged
  // the upper page moves: off the next one, or back over the one that is read
  if (place === -1)
    return -1 + Math.max(0, dragged)
  return place === 0 ? Math.min(0, dragged) : 0
}

/** What a tap asks for, by where it is between the left edge (0) and the right one (1). */
export function stepOfTap(x: number): Step | undefined {
  return x < 1 / 3 ? -1 : x > 2 / 3 ? 1 : undefined
}

/** What a drag asks for once the finger leaves. Whoever moves back at the end has changed their mind. */
export function stepOfDrag(direction: Step, lastMove: number): Step | undefined {
  return lastMove * direction <= 0 ? direction : undefined
}
