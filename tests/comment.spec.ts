import type { Page } from '@playwright/test'
import { answer, expect, said, signedIn, spoil, test, watchCalls } from './app'

const posts = (page: Page) => page.getByRole('article')
const likeOf = (page: Page, alias: string) => posts(page).filter({ hasText: alias }).getByRole('button', { name: '点赞' })

async function showsLike(page: Page, alias: string, isLiked: boolean, count: number) {
  await expect(likeOf(page, alias)).toHaveAttribute('aria-pressed', String(isLiked))
  await expect(likeOf(page, alias)).toHaveText(String(count))
}

test.describe('a learner', () => {
  test.use({ storage: signedIn() })

  const write = (page: Page, token: string, conId: number, content: string) =>
    page.request.post('/sample/course/api/comment/addComment', { data: { token, conId, type: 0, content } })

  test('likes comments and takes that back; only new likes of others earn coins', async ({ page, learner }) => {
    const likes = watchCalls(page, 'dealCommentFavour')
    const records = watchCalls(page, 'userCommentFavourRecord')
    const coins = watchCalls(page, 'actionRewardCoin')
    await write(page, learner.token, 2, '我家的放在冰箱里。')
    await page.goto('/bench/comment?conId=2')

    await spoil(page, { dealCommentFavour: 'slow' })
    await likeOf(page, '南方的梅雨').dblclick()
    await showsLike(page, '南方的梅雨', true, 35)
    await spoil(page, {})
    await likeOf(page, '小荷').click()
    await showsLike(page, '小荷', true, 1)
    await expect.poll(() => records).toHaveLength(2)
    await page.reload()
    await showsLike(page, '南方的梅雨', true, 35)
    await likeOf(page, '南方的梅雨').click()
    await showsLike(page, '南方的梅雨', false, 34)

    const [other, own] = likes.map(({ commentId }) => commentId)
    const expected = [{ commentId: other, status: 0 }, { commentId: own, status: 0 }, { commentId: other, status: 1 }]
    expect(likes).toMatchObject(expected)
    await expect.poll(() => records).toMatchObject(expected.map(like => ({ ...like, conId: '2', conType: 0 })))
    expect(coins.filter(({ taskType }) => taskType !== 'first_login')).toMatchObject([
      { businessId: other, taskType: 'like_comment' },
      { businessId: other, taskType: 'comment_like_gt_10' },
    ])
  })

  test('a like that fails changes nothing, and may be tried again', async ({ page }) => {
    await spoil(page, { dealCommentFavour: 'fail' })
    await page.goto('/bench/comment?conId=2')
    const failed = page.waitForEvent('requestfailed')
    await likeOf(page, '药柜第三排').click()
    await failed
    await showsLike(page, '药柜第三排', false, 96)
    await spoil(page, {})
    await likeOf(page, '药柜第三排').click()
    await showsLike(page, '药柜第三排', true, 97)

    // one that the server takes without a word counts
    await answer(page, 'dealCommentFavour', null)
    await likeOf(page, '药柜第三排').click()
    await showsLike(page, '药柜第三排', false, 97)
  })

  test('deletes what is their own', async ({ page, learner }) => {
    await write(page, learner.token, 3, '读到最后一句停了很久。')
    await page.goto('/bench/comment?conId=3')
    const heading = page.getByRole('heading', { name: '留言' })
    await expect(heading).toHaveText('留言3')
    const remove = page.getByRole('button', { name: '删除' })
    await expect(remove).toHaveCount(1)
    await expect(posts(page).filter({ has: remove })).toContainText('小荷')
    await remove.click()
    await said(page, '删除成功')
    await expect(heading).toHaveText('留言2')
    await expect(posts(page).filter({ hasText: '小荷' })).toHaveCount(0)
    // screen readers go on at the one that has moved up
    await expect(posts(page).first()).toBeFocused()

    await write(page, learner.token, 7, '还没有人说过。')
    await page.goto('/bench/comment?conId=7')
    await remove.click()
    await expect(heading).toBeFocused()
  })
})

test('a guest reads on to the last comment, and is asked to sign in for a like', async ({ page }) => {
  const likes = watchCalls(page, 'dealCommentFavour')
  await page.goto('/bench/comment?conId=2')
  await expect(posts(page)).toHaveCount(10)
  await posts(page).last().scrollIntoViewIfNeeded()
  await expect(posts(page)).toHaveCount(12)
  await expect(page.getByText('没有数据了')).toBeHidden()

  await likeOf(page, '一味甘草').click()
  const prompt = page.getByRole('dialog', { name: '登录' })
  await prompt.getByRole('button', { name: '随便看看' }).click()
  await expect(prompt).toBeHidden()
  await likeOf(page, '一味甘草').click()
  await prompt.getByRole('button', { name: '马上登录' }).click()
  await expect(page).toHaveURL('/pages/login/login')
  expect(likes).toEqual([])
})

test('what people write is text, whatever it contains', async ({ page }) => {
  const written = '<img src="data:," onerror="hacked = 1">\n第二行 & <b>粗</b>'
  const comment = { commentId: 1, alias: written, content: written, reply: written, publishTime: '今天', isFavour: 1, countFavour: 0 }
  await answer(page, 'getCommentsList', { records: [comment], total: 0 })
  await page.goto('/bench/comment?conId=2')
  await expect(posts(page).getByText(written)).toHaveCount(3)
  await expect(page.getByRole('heading', { name: '留言' })).toHaveText('留言')
  expect(await page.evaluate(() => (window as any).hacked)).toBeUndefined()
})
