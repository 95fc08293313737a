import type { Connect, Plugin } from 'vite'
import { fileURLToPath } from 'node:url'
import compression from 'compression'
import { runnerImport } from 'vite'

const folder = fileURLToPath(new URL('.', import.meta.url))

/** Serves the five servers and the picture store beside the app, under `/sample`. */
export function sampleServers(): Plugin {
  const mount = async (middlewares: Connect.Server) => {
    const { module } = await runnerImport<typeof import('./subjects.ts')>(`${folder}subjects.ts`)
    middlewares.use('/sample', module.serve)
  }
  return {
    name: 'sample-servers',
    async configureServer(server) {
      await mount(server.middlewares)
      server.watcher.on('all', (_, file) => file.startsWith(folder) && server.restart())
    },
    async configurePreviewServer(server) {
      server.middlewares.use(compression() as Connect.NextHandleFunction)
      await mount(server.middlewares)
    },
  }
}
