import type { OpenPage } from '@/platform/pages'
import { expect, it } from 'vitest'
import { createApp, nextTick, shallowRef } from 'vue'
import { openPageKey } from '@/platform/pages'
import { store } from '@/store'
import { usePruning } from './content-actions'

it.each([
  ['taken back', { isCollection: 'true' }, [[1, 1]], [2]],
  ['taken back before the next one played', { isCollection: 'true' }, [[1, 1], [2, 0]], [2]],
  ['still collected', { isCollection: 'true' }, [[1, 0]], [1, 2]],
  ['never loaded', { isCollection: 'true' }, [], [1, 2]],
  ['opened from elsewhere', {}, [[1, 1]], [1, 2]],
] as const)('a collection holds what it should when its content is %s', async (_, query, shown, left) => {
  store.articleCollectionList = [{ conId: 1 }, { conId: 2 }]
  const page = { query, data: {}, hooks: { unload: [] as (() => void)[] } }
  const current = shallowRef<readonly [number, 0 | 1]>()
  createApp({}).provide(openPageKey, page as unknown as OpenPage).runWithContext(() =>
    usePruning('articleCollectionList', { content: () => current.value && { isCollect: current.value[1] }, id: () => String(current.value![0]) }))
  for (const next of shown) {
    current.value = next
    await nextTick()
  }
  page.hooks.unload.forEach(run => run())
  expect(store.articleCollectionList.map(({ conId }) => conId)).toEqual(left)
})
