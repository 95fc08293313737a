import type { Id } from '@/common/contents'
import { useEventListener, useTimeoutFn } from '@vueuse/core'
import { server } from '@/common/server'
import { onUnload } from '@/platform/pages'
import { learner } from '@/store/learning/records'

/** How much of a text has been seen, in whole percent; one that is begun counts. */
export function completionOf(offset: number, visible: number, whole: number): number {
  const percent = Math.trunc(offset + visible) / Math.trunc(whole) * 100
  return Math.min(100, Math.ceil(Math.round(percent * 100) / 100))
}

/**
 * Tells the data server how far an article is read: when it begins, wherever the learner stops scrolling, and when they
 * leave. Begins with the first call of what it gives. `view` is what scrolls.
 */
export function useReadingRecord(articleId: Id, view: () => HTMLElement | null | undefined) {
  /** The reader whose record it is, whoever signs in meanwhile. */
  let reader: object
  let recordId: Id | undefined
  let place = 0
  let sent: Promise<unknown> = Promise.resolve()

  /** Each record names the one that was opened first, so they go out one after the other. */
  function send(write: (id: Id | null) => object | undefined) {
    sent = sent.then(async () => {
      const record = write(recordId ?? null)
      const reply = record && await server.articleViewRecord({ articleId, ...reader, ...record }, { says: 'nothing' })
      recordId ??= reply?.id
    }).catch(() => {})
  }

  // pictures and comments make the page longer while it is read
  function measure(offset: number) {
    const { clientHeight, scrollHeight } = view()!
    const completion = completionOf(offset, clientHeight, scrollHeight)
    return { completion, isRead: completion === 100 }
  }

  const opening = useTimeoutFn(() => {
    reader = learner()
    const { completion, isRead } = measure(place)
    send(id => id === null ? { articleViewRecordId: id, dealType: 0, completion, readFinish: isRead ? 1 : 0, pullUpHeight: 0 } : undefined)
  }, 200, { immediate: false })

  const scrolling = useTimeoutFn(() => {
    const { scrollTop } = view()!
    const { completion, isRead } = measure(scrollTop)
    const direction = scrollTop < place ? { dealType: 2, pullDownHeight: scrollTop } : { dealType: 1, pullUpHeight: scrollTop }
    place = scrollTop
    send(id => ({ articleViewRecordId: id, ...direction, completion, ...isRead && { readFinish: 1 } }))
  }, 500, { immediate: false })

  useEventListener(view, 'scroll', () => reader && scrolling.start(), { passive: true })

  onUnload(() => {
    opening.stop()
    scrolling.stop()
    send(id => id === null ? undefined : { id, dealType: 3, readFinish: 0 })
  })

  return () => recordId === undefined && opening.start()
}
