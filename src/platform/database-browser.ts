import type { Database, Value } from './database'
import type { DatabaseResult, DatabaseWork } from './database-worker'
import Worker from './database-worker?worker'

// What the database takes is taken beside the page, which goes on smoothly.

export async function open(name: string): Promise<Database> {
  const worker = new Worker()
  const waiting = new Map<number, (result: DatabaseResult) => void>()
  let last = 0
  worker.onmessage = ({ data }: MessageEvent<DatabaseResult>) => {
    waiting.get(data.id)?.(data)
    waiting.delete(data.id)
  }
  worker.onerror = ({ message }) => {
    waiting.forEach((settle, id) => settle({ id, error: message }))
    waiting.clear()
  }

  const run = (action: keyof Database, statement: string, values: readonly Value[] = []) => new Promise<any[]>((resolve, reject) => {
    const id = ++last
    waiting.set(id, ({ rows, error }) => error === undefined ? resolve(rows!) : reject(new Error(error)))
    worker.postMessage({ id, name, action, statement, values: [...values] } satisfies DatabaseWork)
  })
  return {
    execute: async (statement, values) => void await run('execute', statement, values),
    select: (statement, values) => run('select', statement, values),
  }
}
