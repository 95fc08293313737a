import type { Connect, Plugin } from 'vite'
import compression from 'compression'
import account from './account.ts'
import addresses from './addresses.ts'
import albums from './albums.ts'
import app from './app.ts'
import articles from './articles.ts'
import books from './books.ts'
import certification from './certification.ts'
import comments from './comments.ts'
import courseArticles from './course-articles.ts'
import courseCentre from './course-centre.ts'
import courses from './courses.ts'
import home from './home.ts'
import homework from './homework.ts'
import orders from './orders.ts'
import payments from './payments.ts'
import profile from './profile.ts'
import records from './records.ts'
import sales from './sales.ts'
import { createServer } from './server.ts'
import sharing from './sharing.ts'
import signIn from './sign-in.ts'
import study from './study.ts'
import tasks from './tasks.ts'
import videos from './videos.ts'

/** All subjects. A new file joins here. */
const endpoints = { ...account, ...addresses, ...albums, ...app, ...articles, ...books, ...certification, ...comments, ...courseArticles, ...courseCentre, ...courses, ...home, ...homework, ...orders, ...payments, ...profile, ...records, ...sales, ...sharing, ...signIn, ...study, ...tasks, ...videos }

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
