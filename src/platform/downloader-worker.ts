import type { Transfer, TransferFailure } from './transfer'
import { files } from './kept-files-browser'
import { keep } from './kept-playlist'

/** What to fetch comes first. */
export type DownloadOrder = Pick<Transfer, 'url' | 'path' | 'version'> | 'go on' | 'pause'
/** Behind a version, the worker waits until it may go on. */
export type DownloadNews = { received: number, total: number } | { version: string } | { failure: Pick<TransferFailure, 'reason' | 'message'> } | 'whole'

const tell = (news: DownloadNews) => postMessage(news)
const ending = new AbortController()
let goOn = () => {}

addEventListener('message', ({ data: order }: MessageEvent<DownloadOrder>) => {
  if (order === 'pause')
    return ending.abort()
  if (order === 'go on')
    return goOn()
  // nothing is fetched in vain
  if (!('createSyncAccessHandle' in FileSystemFileHandle.prototype))
    return tell({ failure: { reason: 'outdated', message: 'no way to write files' } })
  keep(files, {
    ...order,
    signal: ending.signal,
    progress: (received, total) => tell({ received, total }),
    begun(version) {
      tell({ version })
      return new Promise<void>(resolve => (goOn = resolve))
    },
  }).then(() => tell('whole'), ({ reason = 'network', message }) => tell({ failure: { reason, message } }))
})
