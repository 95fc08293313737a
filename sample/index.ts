import type { Connect, Plugin } from 'vite'
import compression from 'compression'
import account from './account.ts'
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
import payments from './payments.ts'
import profile from './profile.ts'
import records from './records.ts'
import { createServer } from './server.ts'
import sharing from './sharing.ts'
import signIn from './sign-in.ts'
import study from './study.ts'
import tasks from './tasks.ts'

/** All subjects. A new file joins here. */
const endpoints = { ...account, ...albums, ...app, ...articles, ...books, ...certification, ...comments, ...courseArticles, ...courseCentre, ...courses, ...home, ...homework, ...payments, ...profile, ...records, ...sharing, ...signIn, ...study, ...tasks }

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
