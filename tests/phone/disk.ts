import type { Answers, Phone } from './index'
import { Buffer } from 'node:buffer'
import initSqlJs from 'sql.js'
import { Refusal } from './refusal'

interface Place { directory?: string, path: string }
const at = ({ directory = '', path }: Place) => `${directory}/${path}`.replace(/\/+/g, '/').replace(/\/$/, '')

/** Files by their path, which begins with the name of their directory. They outlive the app, as the database does. */
export function createDisk({ files, os }: Pick<Phone, 'files' | 'os'>): Answers {
  // `doesNotExist` in FilesystemErrors.kt and FilesystemError.swift
  const missing = () => new Refusal('the file does not exist', 'OS-PLUG-FILE-0008')
  const read = (place: Place) => {
    const file = files.get(at(place))
    if (!file)
      throw missing()
    return file
  }
  const within = (place: Place) => [...files.keys()].filter(name => name.startsWith(`${at(place)}/`))
  const write = (place: Place, text: string, encoding?: string, before: Uint8Array[] = []) =>
    void files.set(at(place), Buffer.concat([...before, Buffer.from(text, encoding ? 'utf8' : 'base64')]))
  const copy = ({ directory, from, toDirectory = directory, to }: { directory: string, from: string, toDirectory?: string, to: string }) =>
    void files.set(at({ directory: toDirectory, path: to }), read({ directory, path: from }))

  const ready = initSqlJs().then(({ Database }) => new Database())
  let [isMade, isConnected] = [false, false]
  async function run(statement: string, values: any[] = []) {
    const prepared = (await ready).prepare(statement, values)
    const rows: object[] = []
    while (prepared.step())
      rows.push(prepared.getAsObject())
    prepared.free()
    return rows
  }

  return {
    'Filesystem.stat': (place) => {
      const file = files.get(at(place))
      if (!file && !within(place).length)
        throw missing()
      return { type: file ? 'file' : 'directory', size: file?.length ?? 0, uri: `file:///${at(place)}` }
    },
    'Filesystem.readdir': (place) => {
      const names = new Set(within(place).map(name => name.slice(at(place).length + 1).split('/')[0]!))
      return { files: [...names].map((name) => {
        const file = files.get(`${at(place)}/${name}`)
        return { name, type: file ? 'file' : 'directory', size: file?.length ?? 0 }
      }) }
    },
    'Filesystem.getUri': place => ({ uri: `file:///${at(place)}` }),
    'Filesystem.readFile': place => ({ data: read(place).toString(place.encoding ? 'utf8' : 'base64') }),
    'Filesystem.writeFile': place => write(place, place.data, place.encoding),
    'Filesystem.appendFile': place => write(place, place.data, place.encoding, [files.get(at(place)) ?? Buffer.alloc(0)]),
    'Filesystem.deleteFile': (place) => {
      read(place)
      files.delete(at(place))
    },
    'Filesystem.rmdir': place => within(place).forEach(name => files.delete(name)),
    'Filesystem.copy': copy,
    'Filesystem.rename': (places) => {
      copy(places)
      files.delete(at({ directory: places.directory, path: places.from }))
    },

    // CapacitorSQLite.java and CapacitorSQLite.swift; a connection outlives the page that has made it
    'CapacitorSQLite.isDatabase': () => ({ result: isMade }),
    'CapacitorSQLite.addSQLiteSuffix': () => {
      throw new Refusal('AddSQLiteSuffix: no database of an earlier version')
    },
    'CapacitorSQLite.createConnection': () => {
      if (isConnected)
        throw new Refusal('CreateConnection: Connection already exists')
      isConnected = true
    },
    'CapacitorSQLite.closeConnection': () => {
      if (!isConnected)
        throw new Refusal('CloseConnection: No available connection')
      isConnected = false
    },
    'CapacitorSQLite.open': () => void (isMade = true),
    'CapacitorSQLite.run': async ({ statement, values }) => {
      await run(statement, values)
      return { changes: { changes: 1 } }
    },
    'CapacitorSQLite.query': async ({ statement, values }) => {
      const rows = await run(statement, values)
      // `queryStatement` in UtilsSQLCipher.swift names the columns in front of the rows
      return { values: os === 'ios' && rows[0] ? [{ ios_columns: Object.keys(rows[0]) }, ...rows] : rows }
    },
  }
}
