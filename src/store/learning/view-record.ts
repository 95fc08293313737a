import { server } from '@/common/server'

/** Tells the data server when something begins to be viewed, and when that is over. */
export function createViewRecord(operation: 'contentViewRecord' | 'audioInfoViewRecord' = 'contentViewRecord') {
  type Opened = Record<string, unknown>
  let opened: Promise<Opened | undefined> | undefined

  function open(record: Opened) {
    if (opened)
      return
    const opening: Promise<Opened | undefined> = server[operation]({ id: null, ...record }, { says: 'nothing' })
      .then(({ id }) => ({ ...record, id }))
      // another view may have begun by now
      .catch(() => void (opened === opening && (opened = undefined)))
    opened = opening
  }

  /** A view ends as it began, whatever the page shows by now. */
  async function close() {
    const closing = opened
    opened = undefined
    const record = await closing
    if (record)
      await server[operation](record, { says: 'nothing' }).catch(() => (opened ??= closing))
  }

  return { open, close }
}
