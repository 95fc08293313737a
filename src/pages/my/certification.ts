import type { CallOptions } from '@/common/http.interceptor'
import { server } from '@/common/server'

/** Statuses of a refused or withdrawn certification, which is as good as none. */
const lostStates = [20, 40]

/** The status of the learner's certification, in review or passed. Undefined where there is none to lose. */
export async function findCertification(token: string, options?: CallOptions): Promise<number | undefined> {
  const { status } = await server.getQualificationInfo({ token }, options) ?? {}
  return status === undefined || lostStates.includes(status) ? undefined : status
}
