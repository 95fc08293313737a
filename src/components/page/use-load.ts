import type { MaybeRefOrGetter } from 'vue'
import { useAsyncState } from '@vueuse/core'
import { reactive, toValue } from 'vue'
import { askForView } from '@/common/http.interceptor'
import { listOf } from '@/common/reply'
import { HttpFailure } from '@/platform/http'
import { onShowAgain } from '@/platform/pages'
import { store } from '@/store'

/** Something that is loaded when a page, or a part of one, opens. `LoadView` shows how far it is. */
export interface Load<Data> {
  /** Undefined until it is here. What is here stays when it is asked for again and does not come. */
  data: Data | undefined
  error: unknown
  load: () => Promise<unknown>
  /** Forgets what is here, for another choice of what to load. */
  reset: () => Promise<unknown>
}

export interface LoadOptions {
  /** The page has something to show without it; else a record that is missing counts as a failure. */
  mayBeNull?: boolean
  /** Off when the page says itself when it begins. */
  isImmediate?: boolean
  /** What was loaded is asked for again whenever the page shows again. */
  isRenewed?: MaybeRefOrGetter<boolean>
}

export function useLoad<Data>(ask: () => Promise<Data>, options: LoadOptions & { mayBeNull: true }): Load<Data>
export function useLoad<Data>(ask: () => Promise<Data>, options?: LoadOptions): Load<NonNullable<Data>>
export function useLoad(ask: () => Promise<unknown>, { mayBeNull = false, isImmediate = true, isRenewed = false }: LoadOptions = {}): Load<unknown> {
  const { state: data, error, execute } = useAsyncState<unknown, [], false>(async (): Promise<unknown> => {
    const reply = await (data.value === undefined ? askForView(ask) : ask())
    if (reply == null && !mayBeNull)
      throw new HttpFailure({ errMsg: 'nothing came' })
    return Array.isArray(reply) ? listOf(reply) : reply ?? null
  }, undefined, {
    immediate: false,
    resetOnExecute: false,
    shallow: false,
    // the learner has been told already what there is to tell
    onError: failure => failure instanceof HttpFailure || console.error(failure),
  })

  const load = () => execute()

  function reset() {
    data.value = undefined
    return load()
  }

  if (isImmediate)
    load()
  // the learner may come back from signing in; who was asked to and would not is left in peace
  onShowAgain(() => (error.value ? store.token : toValue(isRenewed)) && load())

  return reactive({ data, error, load, reset })
}
