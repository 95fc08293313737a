import { writeIdentifier } from '../src/common/cipher'
import { expect, hold, spoil, test, watchCalls } from './app'

const page1 = '/pages/classic-reading/classic-reading'

test('recitations are listed by category, and open as albums', async ({ page }) => {
  const lists = watchCalls(page, 'getAudioUnionList')
  await page.goto(page1)
  await expect(page.getByRole('link', { name: '清晨读《素问》' })).toBeVisible()
  await page.getByRole('tab', { name: '歌诀' }).click()
  await expect(page.getByRole('link', { name: '清晨读《素问》' })).toBeHidden()
  await page.getByRole('tab', { name: '全部' }).click()
  await page.getByRole('link', { name: '清晨读《素问》' }).click()
  await page.waitForURL('**/pages/find/audio-album-detail?*')
  expect(new URL(page.url()).searchParams.get('audioId')).toBe(writeIdentifier(1))
  // everything has no category, not the number that stands for it here
  expect(lists.map(({ cateId }) => cateId)).toEqual(['', 2, ''])
})

test('the list needs no categories, and a late reply does not fill another category', async ({ page }) => {
  await spoil(page, { getAudioCateList: 'fail' })
  await page.goto(page1)
  await expect(page.getByRole('link', { name: '清晨读《素问》' })).toBeVisible()
  await expect(page.getByRole('tab')).toHaveCount(0)

  await spoil(page, {})
  await page.reload()
  const late = await hold(page, 'getAudioUnionList')
  await page.getByRole('tab', { name: '歌诀' }).click()
  await late.asked
  await page.getByRole('tab', { name: '节气' }).click()
  await late.release()
  await expect(page.getByRole('link', { name: '《汤头歌诀》二十类' })).toBeHidden()
})
