import type { Database as Memory } from 'sql.js'
import type { Database, Value } from './database'
import initSqlJs from 'sql.js'
import wasmUrl from 'sql.js/dist/sql-wasm-browser.wasm?url'
import { getImage, getVersion, saveImage } from './database-image'

// The database lives in memory, and its image is stored after every write. Other tabs have the same database open:
// whoever works with it holds its lock, and takes over first what another tab has written.

interface Work { statement: string, values: readonly Value[], isWrite: boolean, settle: (outcome: Outcome) => void }
type Outcome = { rows: any[] } | { error: unknown }

function run(memory: Memory, { statement, values }: Work): Outcome {
  try {
    const prepared = memory.prepare(statement, [...values])
    try {
      const rows = []
      while (prepared.step())
        rows.push(prepared.getAsObject())
      return { rows }
    }
    finally {
      prepared.free()
    }
  }
  catch (error) {
    return { error }
  }
}

export async function open(name: string): Promise<Database> {
  const { Database: MemoryDatabase } = await initSqlJs({ locateFile: () => wasmUrl })
  let memory: Memory | undefined
  let version = 0
  let waiting: Work[] = []
  let isNext = false

  async function refresh() {
    const stored = await getVersion(name)
    if (memory && stored === version)
      return memory
    memory?.close()
    memory = new MemoryDatabase(await getImage(name))
    version = stored
    return memory
  }

  /** Does everything that waits, and stores the image once. */
  async function work() {
    const turn = waiting
    waiting = []
    isNext = false
    try {
      const current = await refresh()
      const outcomes = turn.map(work => run(current, work))
      if (turn.some(({ isWrite }) => isWrite))
        await saveImage(name, current.export(), ++version)
      turn.forEach(({ settle }, index) => settle(outcomes[index]!))
    }
    catch (error) {
      // what could not be stored has not happened
      memory?.close()
      memory = undefined
      turn.forEach(({ settle }) => settle({ error }))
    }
  }

  function enqueue(statement: string, values: readonly Value[], isWrite: boolean) {
    return new Promise<any[]>((resolve, reject) => {
      waiting.push({ statement, values, isWrite, settle: outcome => 'error' in outcome ? reject(outcome.error) : resolve(outcome.rows) })
      if (isNext)
        return
      isNext = true
      navigator.locks.request(`database ${name}`, work)
    })
  }

  return {
    execute: async (statement, values = []) => void await enqueue(statement, values, true),
    select: (statement, values = []) => enqueue(statement, values, false),
  }
}
