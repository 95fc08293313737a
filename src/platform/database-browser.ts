import type { Database, Value } from './database'
import type { DatabaseResult, DatabaseWork } from './database-worker'
import Worker from './database-worker?worker'

// What the database takes is taken beside the page, which goes on smoothly.

async function start(name: string): Promise<Database> {
  const worker = new Worker()
  const waiting = new Map<number, (result: DatabaseResult) => void>()
  let last = 0
  worker.onmessage = ({ data }: MessageEvent<DatabaseResult>) => {
    waiting.get(data.id)?.(data)
    waiting.delete(data.id)
  }

  const run = (action: keyof Database, statement: string, values: readonly Value[] = []) => new Promise<any[]>((resolve, reject) => {
    const id = ++last
    waiting.set(id, ({ rows, error }) => error === undefined ? resolve(rows!) : reject(new Error(error)))
    worker.postMessage({ id, name, action, statement, values: [...values] } satisfies DatabaseWork)
  })

  try {
    // a worker whose code was lost says so, and never answers. One that has answered tells how each statement went
    const loss = new Promise<never>((_, reject) => (worker.onerror = () => reject(new Error('the database has not come'))))
    await Promise.race([run('select', 'SELECT 1'), loss])
  }
  catch (error) {
    worker.terminate()
    throw error
  }
  return {
    execute: async (statement, values) => void await run('execute', statement, values),
    select: (statement, values) => run('select', statement, values),
  }
}

/** What a weak network has lost of the database's code is asked for again. */
export async function open(name: string): Promise<Database> {
  const begin = () => start(name)
  return begin().catch(begin).catch(begin)
}
