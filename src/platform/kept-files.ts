import { isPhoneApp } from './device'
import { files as browserFiles } from './kept-files-browser'
import { files as phoneFiles } from './kept-files-phone'

/**
 * Files that stay until the app deletes them, in its own folder on a phone and in a browser's private storage. Nobody
 * else sees them, and they need no permission. Paths may have folders.
 */
export interface KeptFiles {
  /** In bytes; 0 when there is no such file. */
  sizeOf: (path: string) => Promise<number>
  /** Writes behind the `size` bytes that have to be there already. In browsers, only a worker can. */
  append: (path: string, size: number, bytes: ArrayBuffer) => Promise<void>
  readText: (path: string) => Promise<string>
  /** Deletes a file, or a folder with all it holds. It may be gone already. */
  remove: (path: string) => Promise<void>
  /** The address under which players and `fetch` find it, and nobody without the app. Rejects when there is no such file. */
  addressOf: (path: string) => Promise<string>
}

export const keptFiles: KeptFiles = isPhoneApp ? phoneFiles : browserFiles
