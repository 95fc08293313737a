/** Opens one of the browser's own databases, which holds one table, when it is first needed. */
export function keepOpen(name: string, table: string) {
  let opening: Promise<IDBDatabase> | undefined
  const forget = () => (opening = undefined)

  return () => {
    opening ??= new Promise((resolve, reject) => {
      const request = indexedDB.open(name, 1)
      request.onupgradeneeded = () => request.result.createObjectStore(table)
      request.onsuccess = () => {
        // iPhones may close a database while the app is out of sight
        request.result.onclose = forget
        resolve(request.result)
      }
      request.onerror = () => reject(request.error)
    })
    opening.catch(forget)
    return opening
  }
}
