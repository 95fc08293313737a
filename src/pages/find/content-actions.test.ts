import type { OpenPage } from '@/platform/pages'
import { expect, it } from 'vitest'
import { createApp } from 'vue'
import { openPageKey } from '@/platform/pages'
import { store } from '@/store'
import { usePruning } from './content-actions'

it.each([
  ['taken back', { isCollection: 'true' }, { isCollect: 1 }, [2]],
  ['still collected', { isCollection: 'true' }, { isCollect: 0 }, [1, 2]],
  ['never loaded', { isCollection: 'true' }, undefined, [1, 2]],
  ['opened from elsewhere', {}, { isCollect: 1 }, [1, 2]],
] as const)('a collection holds what it should when its content is %s', (_, query, content, left) => {
  store.souCollectionList = [{ itemId: 1 }, { itemId: 2 }]
  const page = { query, data: {}, hooks: { unload: [] as (() => void)[] } }
  createApp({}).provide(openPageKey, page as unknown as OpenPage).runWithContext(() =>
    usePruning('souCollectionList', { content: () => content, id: () => '1' }, 'itemId'))
  page.hooks.unload.forEach(run => run())
  expect(store.souCollectionList.map(({ itemId }) => itemId)).toEqual(left)
})
