import { isPhoneApp } from './device'

export type Value = string | number | null

/** An SQLite database. Values are bound to the question marks of a statement, never written into its text. */
export interface Database {
  execute: (statement: string, values?: readonly Value[]) => Promise<void>
  select: <Row>(statement: string, values?: readonly Value[]) => Promise<Row[]>
}

const load = () => isPhoneApp ? import('./database-phone') : import('./database-browser')

/** Opens a database, which is made when there is none. What it weighs comes only now. */
export async function openDatabase(name: string): Promise<Database> {
  return (await load()).open(name)
}

/** Whether there may be one already. This costs next to nothing. */
export async function hasDatabase(name: string): Promise<boolean> {
  return isPhoneApp || await (await import('./database-image')).getVersion(name) > 0
}
