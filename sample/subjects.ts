import type { Endpoints } from './server.ts'
import { testStreams } from './camps/self-tests.ts'
import { liveStreams } from './live-room.ts'
import { rightsStreams } from './membership.ts'
import { createServer } from './server.ts'

/** Every file here, in folders too, whose default export answers paths. */
const subjects = import.meta.glob<Endpoints | undefined>(['./**/*.ts', '!./index.ts', '!./**/*.test.ts'], { eager: true, import: 'default' })

/** Puts the subjects' endpoints together. Each path has one file that answers it. */
export function gather(subjects: Record<string, Endpoints | undefined>): Endpoints {
  const files: Record<string, string> = {}
  for (const [file, endpoints = {}] of Object.entries(subjects)) {
    for (const path of Object.keys(endpoints)) {
      if (files[path])
        throw new Error(`sample: ${path} is answered by both ${files[path]} and ${file}`)
      files[path] = file
    }
  }
  return Object.assign({}, ...Object.values(subjects))
}

export const serve = createServer(gather(subjects), { ...liveStreams, ...testStreams, ...rightsStreams })
