import type { CourseDownloads, DownFile, DownInfo } from './types'
import type { Database, Value } from '@/platform/database'

/** The columns of `downInfo` that a new row brings along, in the table's order. Phones with an older version have this table. */
const columns = [
  'courseId',
  'courseTitle',
  'unionId',
  'videoAudioId',
  'type',
  'status',
  'title',
  'url',
  'name',
  'duration',
  'durationTime',
  'photo',
  'userId',
  'percent',
  'titlePhoto',
  'endTime',
  'isDown',
  'materialId',
  'isOld',
] as const
const numbers: readonly string[] = ['type', 'status', 'percent', 'isDown', 'isOld']

const tables = [
  `CREATE TABLE IF NOT EXISTS downInfo (id INTEGER PRIMARY KEY AUTOINCREMENT, ${columns.map(column => `${column} ${numbers.includes(column) ? 'INTEGER' : 'TEXT'}`).join(', ')})`,
  'CREATE TABLE IF NOT EXISTS downFile (url TEXT, type INTEGER, path TEXT, version TEXT, isWhole INTEGER, PRIMARY KEY (url, type))',
]

export type NewRow = Omit<DownInfo, 'id' | 'reason'>
const keyColumns = ['courseId', 'videoAudioId', 'type', 'userId'] as const
type RowKey = Pick<DownInfo, typeof keyColumns[number]>
const isRow = keyColumns.map(column => `${column} = ?`).join(' AND ')
const keyOf = ({ courseId, videoAudioId, type, userId }: RowKey): Value[] => [String(courseId), String(videoAudioId), type, String(userId)]

/** A value as its column holds it: what is a text there may come as a number. */
function valueOf(column: string, value: Value | undefined): Value {
  if (value === undefined || value === null)
    return null
  return numbers.includes(column) ? Number(value) : String(value)
}

interface Statement { text: string, values: Value[] }

/** Another tab may have written the same lesson since this one has read the table, so the statement itself looks whether it is there. */
export function insertion(row: Partial<NewRow>): Statement {
  if (!row || !Object.keys(row).length)
    throw new Error('错误添加')
  return {
    text: `INSERT INTO downInfo (${columns.join(', ')}) SELECT ${columns.map(() => '?').join(', ')}
      WHERE NOT EXISTS (SELECT id FROM downInfo WHERE ${isRow} AND url = ?)`,
    values: [...columns, ...keyColumns, 'url' as const].map(column => valueOf(column, row[column])),
  }
}

/** The downloads of everybody who uses this phone. `open` is called when the table is needed for the first time. */
export function createTable(open: () => Promise<Database>) {
  let opening: Promise<Database> | undefined
  let isOpen = false

  /** With its tables. */
  function openSqlite() {
    opening ??= open().then(async (database) => {
      for (const statement of tables)
        await database.execute(statement)
      isOpen = true
      return database
    })
    opening.catch(() => (opening = undefined))
    return opening
  }
  const execute = async (text: string, values: Value[] = []) => (await openSqlite()).execute(text, values)
  const select = async <Row>(text: string, values: Value[] = []) => (await openSqlite()).select<Row>(text, values)

  return {
    openSqlite,
    sqlIsOpen: () => isOpen,

    async insetDownInfo(row: Partial<NewRow>) {
      const { text, values } = insertion(row)
      await execute(text, values)
    },

    selectDownInfo: ({ userId }: Pick<DownInfo, 'userId'>) =>
      select<DownInfo>('SELECT * FROM downInfo WHERE userId = ? ORDER BY id', [String(userId)]),

    selectDownInfoCourse: ({ userId }: Pick<DownInfo, 'userId'>) =>
      select<CourseDownloads>(`SELECT COUNT(*) AS total, courseId, courseTitle, SUM(percent) AS percentTotal, titlePhoto, isDown
        FROM downInfo WHERE userId = ? GROUP BY courseId, isDown ORDER BY isDown`, [String(userId)]),

    updateDownInfoStatus: (row: RowKey & Pick<DownInfo, 'status' | 'percent' | 'isDown'>) =>
      execute(`UPDATE downInfo SET status = ?, percent = ?, isDown = ? WHERE ${isRow}`, [row.status, row.percent, row.isDown, ...keyOf(row)]),

    /** What ran no longer runs. */
    updateDownInfoStatusByUserId: ({ userId, status }: Pick<DownInfo, 'userId' | 'status'>) =>
      execute('UPDATE downInfo SET status = ? WHERE userId = ? AND status NOT IN (0, 3, 4, 6)', [status, String(userId)]),

    deleteDownInfo: (row: RowKey) => execute(`DELETE FROM downInfo WHERE ${isRow}`, keyOf(row)),

    deleteDownInfoByIsDown: ({ courseId, isDown, userId }: Pick<DownInfo, 'courseId' | 'isDown' | 'userId'>) =>
      execute('DELETE FROM downInfo WHERE courseId = ? AND isDown = ? AND userId = ?', [String(courseId), isDown, String(userId)]),

    async deleteDownInfoByIds(ids: readonly number[]) {
      // a statement takes a limited number of values
      for (let first = 0; first < ids.length; first += 500) {
        const some = ids.slice(first, first + 500)
        await execute(`DELETE FROM downInfo WHERE id IN (${some.map(() => '?').join(', ')})`, some)
      }
    },

    async bathExecuteSql(statements: readonly Statement[]) {
      await Promise.all(statements.map(({ text, values }) => execute(text, values)))
    },

    /** Whether anybody's row still needs the file. */
    async isFileNeeded({ url, type }: Pick<DownFile, 'url' | 'type'>) {
      const rows = await select('SELECT id FROM downInfo WHERE url = ? AND type = ? LIMIT 1', [url, type])
      return rows.length > 0
    },

    /** Whether the file of another lesson was called the same, and that lesson has no file of its own yet. */
    async isNameShared({ url, name }: Pick<DownInfo, 'url' | 'name'>) {
      const rows = await select(`SELECT id FROM downInfo WHERE name = ? AND url <> ?
        AND NOT EXISTS (SELECT * FROM downFile WHERE downFile.url = downInfo.url AND downFile.type = downInfo.type AND isWhole = 1) LIMIT 1`, [name, url])
      return rows.length > 0
    },

    async selectFile({ url, type }: Pick<DownFile, 'url' | 'type'>) {
      const [file] = await select<DownFile>('SELECT * FROM downFile WHERE url = ? AND type = ?', [url, type])
      return file
    },

    selectFiles: () => select<DownFile>('SELECT * FROM downFile WHERE isWhole = 1'),

    /** The files that no row needs. */
    selectLeftFiles: () => select<DownFile>('SELECT * FROM downFile WHERE NOT EXISTS (SELECT id FROM downInfo WHERE downInfo.url = downFile.url AND downInfo.type = downFile.type)'),

    saveFile: ({ url, type, path, version, isWhole }: DownFile) =>
      execute('INSERT OR REPLACE INTO downFile (url, type, path, version, isWhole) VALUES (?, ?, ?, ?, ?)', [url, type, path, version, isWhole]),

    deleteFile: ({ url, type }: Pick<DownFile, 'url' | 'type'>) =>
      execute('DELETE FROM downFile WHERE url = ? AND type = ?', [url, type]),
  }
}

export type DownloadTable = ReturnType<typeof createTable>
