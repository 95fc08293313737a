import type { CapacitorSQLitePlugin } from '@capacitor-community/sqlite'
import type { Database } from './database'
import { registerPlugin } from '@capacitor/core'
import { config } from '@/config'
import { isIos } from './device'

const Sqlite = registerPlugin<CapacitorSQLitePlugin>('CapacitorSQLite')

/** Copies the database of an earlier version, if there is one. */
function takeOver(name: string) {
  const folder = ['', ...config.oldDownloadFolder.split('/').slice(0, -1)].join('/')
  const folderPath = `${isIos ? 'Documents' : 'files'}${folder || '/'}`
  return Sqlite.addSQLiteSuffix({ folderPath, dbNameList: [`${name}.db`] }).catch(() => {})
}

export async function open(name: string): Promise<Database> {
  const database = name
  // the web view may have been loaded anew while the app held on to its connection
  await Sqlite.closeConnection({ database, readonly: false }).catch(() => {})
  if (!(await Sqlite.isDatabase({ database })).result)
    await takeOver(name)
  await Sqlite.createConnection({ database, version: 1, encrypted: false, mode: 'no-encryption', readonly: false })
  await Sqlite.open({ database, readonly: false })
  return {
    async execute(statement, values = []) {
      await Sqlite.run({ database, statement, values: [...values], readonly: false })
    },
    async select<Row>(statement: string, values: readonly unknown[] = []) {
      const { values: rows = [] } = await Sqlite.query({ database, statement, values: [...values], readonly: false })
      // an iPhone names the columns in front of the rows
      return rows.filter(row => !('ios_columns' in row)) as Row[]
    },
  }
}
