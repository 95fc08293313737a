import type { PageRecord } from '@/platform/pages'

/** Test pages that show one shared component each. Only the tests' build contains them, at "/bench/…". */
export const benchPages: PageRecord[] = [
  { path: 'bench/address', load: () => import('./address.vue') },
  { path: 'bench/broken', load: () => import('./broken.vue') },
  { path: 'bench/comment', load: () => import('./comment.vue') },
  { path: 'bench/contents', load: () => import('./contents.vue') },
  { path: 'bench/course-player', load: () => import('./course-player.vue') },
  { path: 'bench/downloads', load: () => import('./downloads.vue') },
  { path: 'bench/homework', load: () => import('./homework.vue') },
  { path: 'bench/now-playing', load: () => import('./now-playing.vue') },
  { path: 'bench/pay', load: () => import('./pay.vue') },
  { path: 'bench/share', load: () => import('./share.vue') },
  { path: 'bench/task', load: () => import('./task.vue') },
  { path: 'bench/update-font', load: () => import('./update-font.vue') },
  { path: 'bench/video', load: () => import('./video.vue') },
]
