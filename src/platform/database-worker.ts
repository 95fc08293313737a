import type { Database, Value } from './database'
import { open } from './database-memory'

export interface DatabaseWork { id: number, name: string, action: keyof Database, statement: string, values: readonly Value[] }
export interface DatabaseResult { id: number, rows?: unknown[], error?: string }

const databases = new Map<string, Promise<Database>>()

addEventListener('message', async ({ data: { id, name, action, statement, values } }: MessageEvent<DatabaseWork>) => {
  try {
    if (!databases.has(name))
      databases.set(name, open(name))
    const rows = await (await databases.get(name)!)[action](statement, values)
    postMessage({ id, rows: rows ?? [] } satisfies DatabaseResult)
  }
  catch (error) {
    postMessage({ id, error: String(error) } satisfies DatabaseResult)
  }
})
