import type { Load, LoadOptions } from '@/components/page/use-load'
import { useIntervalFn } from '@vueuse/core'
import { onAppReturn } from '@/components/page/on-app-return'
import { useLoad } from '@/components/page/use-load'
import { usePage } from '@/platform/pages'
import { store } from '@/store'
import { campDay } from './camp-tasks'

/**
 * What a camp page shows, asked for on every show, when the learner returns to the app, and when another day begins with
 * the page in front. What was there the day before is forgotten first: nobody is to take its tasks for those of today.
 */
export function useCampLoad<Data>(ask: () => Promise<Data>, options: LoadOptions = { isRenewed: true }): Load<NonNullable<Data>> {
  const { page } = usePage()
  let day = campDay()
  const isOver = () => day !== campDay()

  const camp = useLoad(() => {
    if (isOver()) {
      day = campDay()
      camp.data = undefined
    }
    return ask()
  }, options)

  const renew = () => store.token && camp.load()
  onAppReturn(renew)
  // a timer set for midnight would be late on a phone that has slept
  useIntervalFn(() => page.isVisible && isOver() && renew(), 10_000)
  return camp
}
