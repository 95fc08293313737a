import type { Connect, Plugin } from 'vite'
import compression from 'compression'
import account from './account.ts'
import albums from './albums.ts'
import app from './app.ts'
import articles from './articles.ts'
import books from './books.ts'
import courses from './courses.ts'
import home from './home.ts'
import profile from './profile.ts'
import records from './records.ts'
import { createServer } from './server.ts'

/** All subjects. A new file joins here. */
const endpoints = { ...account, ...albums, ...app, ...articles, ...books, ...courses, ...home, ...profile, ...records }

/** Serves the five servers and the picture store beside the app, under `/sample`. */
export function sampleServers(): Plugin {
  const mount = (middlewares: Connect.Server) => void middlewares.use('/sample', createServer(endpoints))
  return {
    name: 'sample-servers',
    configureServer: server => mount(server.middlewares),
    configurePreviewServer(server) {
      server.middlewares.use(compression() as Connect.NextHandleFunction)
      mount(server.middlewares)
    },
  }
}
