import { enlargeText, expect, signedIn, test } from './app'

test.use({ isMobile: true, storage: signedIn() })

/** The words of buttons and links that reach out of them, that something around them cuts off, or that lie under something else; and hints that are too long for their fields. */
function findCutWords() {
  const found = new Set<string>()
  const range = document.createRange()
  const page = [...document.querySelectorAll('.layer:not(.covered)')].at(-1)!
  const walker = document.createTreeWalker(page, NodeFilter.SHOW_TEXT)
  while (walker.nextNode()) {
    const text = walker.currentNode as Text
    const control = text.parentElement!.closest('button, a, label')
    if (!text.data.trim() || !control || control.closest('[inert]') || getComputedStyle(control).visibility === 'hidden')
      continue
    range.selectNodeContents(text)
    for (const line of range.getClientRects()) {
      const x = (line.left + line.right) / 2
      const y = (line.top + line.bottom) / 2
      // rows below are not laid out before they are scrolled to
      if (y < 0 || y > innerHeight)
        continue
      const half = Number.parseFloat(getComputedStyle(text.parentElement!).fontSize) * 0.45
      let isCut = false
      let isShown = x > 0 && x < innerWidth
      for (let element: Element | null = text.parentElement; element; element = element.parentElement) {
        const { display, overflowX, overflowY, textOverflow, webkitLineClamp } = getComputedStyle(element)
        // three dots say that there is more
        if (textOverflow === 'ellipsis' || webkitLineClamp !== 'none') {
          isShown = false
          break
        }
        if (display === 'inline')
          continue
        const box = element.getBoundingClientRect()
        const holds = (overflow: string) => element === control || /hidden|clip/.test(overflow)
        isCut ||= holds(overflowX) && (line.left < box.left - 1 || line.right > box.right + 1)
        isCut ||= holds(overflowY) && (y - half < box.top - 1 || y + half > box.bottom + 1)
        // the rest can be scrolled to
        if (/auto|scroll/.test(overflowX + overflowY)) {
          isShown &&= x > box.left && x < box.right && y > box.top && y < box.bottom
          break
        }
      }
      const top = isShown && document.elementFromPoint(x, y)
      if (isCut || (top && !control.contains(top) && !top.contains(control)))
        found.add(text.data.trim())
    }
  }
  const pen = document.createElement('canvas').getContext('2d')!
  for (const field of page.querySelectorAll('input')) {
    pen.font = getComputedStyle(field).font
    if (field.clientWidth && pen.measureText(field.placeholder).width > field.clientWidth + 1)
      found.add(field.placeholder)
  }
  return [...found]
}

for (const [path, words, ...taps] of [
  ['/pages/listening/courses-list', '排版方式'],
  ['/pages/annual-pass/index', '会员课程'],
  ['/pages/my/coupon/coupon', '去使用'],
  ['/pages/my/account-balance/account-balance', '确定'],
  ['/pages/my/consulting/consulting', '发送'],
  ['/pages/shop/address/update-address', '收货人'],
  ['/pages/login/login', '获取验证码'],
  ['/pages/find/article?articleid=7', '大号字体', '字体'],
  ['/pages/my/account-balance/curriculum?courseId=4', '确定支付', '立即购买'],
  ['/pages/my/physician-certification/physician-certification', '中医执业助理医师资格证书', '请选择证书类型'],
] as const) {
  test(`at twice the text size, ${path.split('?')[0]} shows all words of its buttons${taps.length ? ` after a tap on ${taps}` : ''}`, async ({ page }) => {
    await page.goto(path)
    for (const name of taps)
      await page.getByRole('button', { name }).click()
    await expect(page.getByText(words, { exact: true }).first()).toBeVisible()
    await enlargeText(page, 2)
    await expect.poll(() => page.evaluate(findCutWords)).toEqual([])
  })
}
