/** How much the app can still keep, in bytes. Undefined when the system does not tell. */
export async function getFreeSpace(): Promise<number | undefined> {
  const { quota, usage = 0 } = await navigator.storage?.estimate?.() ?? {}
  return quota === undefined ? undefined : Math.max(0, quota - usage)
}
