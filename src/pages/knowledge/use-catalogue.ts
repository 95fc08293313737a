import type { Ref } from 'vue'
import { useEventListener } from '@vueuse/core'
import { ref } from 'vue'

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

  const view = () => entry.value!.closest('main')!
  const sections = () => [...entry.value!.querySelectorAll('.section')]
  const topOf = (section: Element) => section.getBoundingClientRect().top - view().getBoundingClientRect().top + barHeight

  function findCurrent() {
    if (!isChosen)
      current.value = Math.max(0, sections().filter(section => topOf(section) <= lead).length - 1)
  }

  /** The section is the one at the row's place, unless it is named. */
  function jump(row: number, index = row) {
    current.value = row
    isChosen = true
    const section = sections()[index]
    if (section)
      glideTo(section)
  }

  /** Takes 300 ms however far it is. Only the last window's height is seen: the rest would flicker past, and cost frames. */
  function glideTo(section: Element) {
    const { clientHeight } = view()
    const way = Math.max(-clientHeight, Math.min(clientHeight, topOf(section) - restingPlace))
    const start = performance.now()
    const isStill = matchMedia('(prefers-reduced-motion: reduce)').matches

    function step() {
      if (!isChosen || !entry.value)
        return
      const rest = isStill ? 0 : Math.max(0, 1 - (performance.now() - start) / 300) ** 3
      view().scrollTop += topOf(section) - restingPlace - way * rest
      if (rest)
        requestAnimationFrame(step)
    }
    step()
  }

  useEventListener(entry, ['touchmove', 'wheel', 'keydown'], () => (isChosen = false), { passive: true })

  return { current, findCurrent, jump }
}
