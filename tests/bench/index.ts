import type { PageRecord } from '@/platform/pages'

/** Pages that show one shared component each. Only the tests' build has them, at "/bench/…". */
export const benchPages: PageRecord[] = []
