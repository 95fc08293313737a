import type { Page } from '@playwright/test'
import { answer, expect, followLink, test } from './app'

/** Opens the about page with this text in place of the server's. */
async function show(page: Page, about: string) {
  await answer(page, 'getAboutInfo', { about })
  await page.route('https://example.com/**', route => route.fulfill({ body: 'elsewhere' }))
  await page.goto('/pages/my/setup/about')
  return page.locator('.rich-text')
}

test('a text from a server runs nothing and stays in its place', async ({ page }) => {
  const text = await show(page, `
    <p>正文</p><p>&nbsp;</p><p><br></p>
    <script>hacked = 1</script><img src="data:," onerror="hacked = 2"><svg onload="hacked = 3"></svg>
    <iframe srcdoc="<script>parent.hacked = 4</script>"></iframe><details open ontoggle="hacked = 5">展开</details>
    <form action="https://example.com/"><input name="style"><button>提交</button></form>
    <style>.page-shell { display: none }</style>
    <p id="app" class="layer" data-page="x" style="position: fixed; inset: 0; width: 2000px; background-image: url(/static/APP.png); text-align: center">盖住</p>
    <a id="5_1" href="javascript:hacked = 6">链接</a>
    <p>${'长'.repeat(40)}${'x'.repeat(200)}</p>
    <img src="/static/APP.png" width="2000" alt="">
    <table width="2000"><tr>${'<td>脉象</td>'.repeat(12)}</tr></table>`)
  await text.getByText('链接').click()

  const found = await text.evaluate((element) => {
    const parts = [...element.querySelectorAll('*')]
    const main = element.closest('main')!
    return {
      tags: [...new Set(parts.map(({ localName }) => localName))].sort(),
      attributes: [...new Set(parts.flatMap(part => part.getAttributeNames()))].sort(),
      styles: parts.flatMap(part => part.getAttribute('style') ?? []),
      ids: parts.flatMap(({ id }) => id || []),
      overflow: main.scrollWidth - main.clientWidth,
      hacked: (window as any).hacked,
    }
  })
  expect(found).toEqual({
    tags: ['a', 'img', 'p', 'table', 'tbody', 'td', 'tr'],
    attributes: ['alt', 'id', 'src', 'style', 'width'],
    styles: ['text-align: center;'],
    ids: ['5_1'],
    overflow: 0,
    hacked: undefined,
  })
})

for (const [address, opened] of [
  ['/pages/my/setup/privacyPolicy?from=about', '/pages/my/setup/privacyPolicy?from=about'],
  ['https://example.com/?a=1&b=2#c', `/pages/webView/webView?src=${encodeURIComponent('https://example.com/?a=1&b=2#c')}`],
  ['tel:10086', '/pages/my/setup/about'],
  ['//example.com/pages/my/my', '/pages/my/setup/about'],
] as const) {
  test(`a link to ${address} opens ${opened}`, async ({ page }) => {
    const text = await show(page, `<p><a href="${address.replaceAll('&', '&amp;')}"><b>去看看</b></a></p>`)
    await text.getByText('去看看').click()
    await expect(page).toHaveURL(opened)
    expect(page.context().pages()).toHaveLength(1)
  })
}

test('a link in a text that is named like the next page does not catch what covers that page', async ({ page }) => {
  await show(page, '<p><a id="page-2">第二页</a></p>')
  await followLink(page, 'redade://pages/my/physician-certification/physician-certification')
  await page.getByRole('button', { name: '证书图片' }).click()
  await expect(page.getByRole('button', { name: '相册' })).toBeVisible()
})

test('a long text arrives whole and in its order, however it is framed', async ({ page }) => {
  const lines = Array.from({ length: 300 }, (_, index) => `第${index}行，${'字'.repeat(20)}`)
  const text = await show(page, `<section><div>开头<b>加粗</b>${lines.map((line, index) => index % 3 ? `<p>${line}</p>` : line).join('')}<script>hacked = 1</script></div></section>`)
  await expect(text).toHaveText(`开头加粗${lines.join('')}`)
  await expect(text).toHaveAttribute('style', '')
  expect(await text.locator('script').count()).toBe(0)
})

test('a table of a few short words is as wide as the text', async ({ page }) => {
  const text = await show(page, '<p>组成</p><table><tr><th>药</th><th>今用</th><th>原方</th></tr><tr><td>桂枝</td><td>9克</td><td>三两</td></tr></table>')
  const endOf = async (selector: string) => text.locator(selector).last().evaluate(element => Math.round(element.getBoundingClientRect().right))
  expect(await endOf('td')).toBe(await endOf('p'))
})

test('no line of a title ends inside the title of a book', async ({ page }) => {
  await answer(page, 'medicalSchool/home', { bannerList: [{ title: '从《大医精诚》慢读开始', subTitle: '', img: '' }] })
  await page.goto('/pages/private-school/index')
  const [whole, book] = await page.locator('.school-head .whole-words').evaluate(({ firstChild }) => {
    const text = firstChild as Text
    return [[0, text.length], [text.data.indexOf('《'), text.data.indexOf('》') + 1]].map(([start, end]) => {
      const range = document.createRange()
      range.setStart(text, start!)
      range.setEnd(text, end!)
      return new Set([...range.getClientRects()].map(({ top }) => top)).size
    })
  })
  expect([whole, book]).toEqual([2, 1])
})
