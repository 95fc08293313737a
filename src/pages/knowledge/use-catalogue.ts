import type { Ref } from 'vue'
import { useEventListener, useResizeObserver } from '@vueuse/core'
import { ref } from 'vue'
import { goOnAt } from '@/platform/pages'
import { afterPaint } from '@/platform/screen'

/** The height of the bar above the page, in px. */
const barHeight = 44

/** Where a jump brings the beginning of a section, in px below the window's top. */
const restingPlace = 60

/**
 * Leads to the sections of an entry, and tells which of them is being read: the last that begins less than `lead` px
 * below the window's top. Where they stand is read each time, because pictures and letters that load move them.
 */
export function useCatalogue(entry: Readonly<Ref<HTMLElement | null>>, lead = 100) {
  const current = ref(0)
  /** A row was chosen, and the learner has not scrolled since: near the end, its section may not reach the top. */
  let isChosen = false
  /** The section of that row, and how many px are left on the way to it. */
  let goal: HTMLElement | undefined
  let left = 0

  const view = () => entry.value!.closest('main')!
  const sections = () => [...entry.value!.querySelectorAll<HTMLElement>('.section')]
  const topOf = (section: Element) => section.getBoundingClientRect().top - view().getBoundingClientRect().top + barHeight

  function findCurrent() {
    if (!isChosen)
      current.value = Math.max(0, sections().filter(section => topOf(section) <= lead).length - 1)
  }

  /** The section is the one at the row's place, unless it is named. */
  function jump(row: number, index = row) {
    current.value = row
    isChosen = true
    goal = sections()[index]
    if (!goal)
      return
    glideTo(goal)
    // once the sheet of the catalogue has given the focus back
    afterPaint(() => goOnAt(goal!.querySelector('h2') ?? goal!))
  }

  function keepGoal() {
    if (goal && isChosen)
      view().scrollTop += topOf(goal) - restingPlace - left
  }

  /** Takes 300 ms however far it is. Only the last window's height is seen: the rest would flicker past, and cost frames. */
  function glideTo(section: Element) {
    const { clientHeight } = view()
    const way = Math.max(-clientHeight, Math.min(clientHeight, topOf(section) - restingPlace))
    const start = performance.now()
    const isStill = matchMedia('(prefers-reduced-motion: reduce)').matches

    function step() {
      if (!isChosen || goal !== section || !entry.value)
        return
      const rest = isStill ? 0 : Math.max(0, 1 - (performance.now() - start) / 300) ** 3
      left = way * rest
      keepGoal()
      if (rest)
        requestAnimationFrame(step)
    }
    step()
  }

  // pictures above it may come when the learner reads there already
  useResizeObserver(entry, keepGoal)
  useEventListener(entry, ['touchmove', 'wheel', 'keydown'], () => (isChosen = false), { passive: true })

  return { current, findCurrent, jump }
}
