import { writeIdentifier } from '../src/common/cipher'
import { answer, enlargeText, expect, said, signedIn, test, watchCalls } from './app'

test.use({ storage: signedIn() })

const certificate = (id: number | string) => `/pages/private-school/graduation?trainingCampId=${encodeURIComponent(id)}`

test('a certificate becomes a picture with the name on it, and is kept', async ({ page }) => {
  const asked = watchCalls(page, 'getMyCertificate')
  await page.goto(certificate(writeIdentifier(21)))
  await expect(page).toHaveTitle('学业证明')
  const shown = page.getByRole('button', { name: '学业证明：小荷' })
  await shown.click()
  const poster = page.getByRole('dialog', { name: '学业证明' })
  await expect(poster.getByRole('img')).toHaveAttribute('src', /^data:image\/jpeg;base64,/)
  expect(asked[0].trainingCampId).toBe('21')

  // where the name stands on the page, the picture has its ink
  const ink = await poster.getByRole('img').evaluate(async (image: HTMLImageElement) => {
    await image.decode()
    const canvas = Object.assign(document.createElement('canvas'), { width: 750, height: 1050 })
    const context = canvas.getContext('2d')!
    context.drawImage(image, 0, 0, 750, 1050)
    const isBlue = ([red = 0, , blue = 0]: Uint8ClampedArray) => blue - red > 30 && red < 90
    const points = Array.from({ length: 50 * 90 }, (_, index) => isBlue(context.getImageData(632 + index % 50, 330 + Math.floor(index / 50), 1, 1).data))
    return points.filter(Boolean).length
  })
  expect(ink).toBeGreaterThan(300)

  await page.evaluate(() => (URL.createObjectURL = () => {
    throw new Error('no room')
  }))
  await poster.getByRole('button', { name: '保存图片' }).click()
  await said(page, '保存失败，请重试')
  await page.evaluate(() => Reflect.deleteProperty(URL, 'createObjectURL'))
  await expect(poster).toBeVisible()
})

test.describe('with the phone\'s text enlarged', () => {
  test.use({ isMobile: true })

  test('a name stays in its column, and a long one gets smaller', async ({ page }) => {
    for (const userName of ['林小满', '阿依古丽·买买提热合曼江孜', 'Alexandra Konstantinopoulou-Smith']) {
      await answer(page, 'getMyCertificate', { certificateStatus: 1, trainingCampName: '伤寒研读班', certificateImg: '/sample/pictures/学业证明.svg?w=750&h=1050', userName })
      await page.goto(certificate(21))
      await enlargeText(page, 2)
      const name = page.getByRole('button', { name: userName }).locator('svg')
      await expect(name).toHaveText(userName)
      const [width, height] = await name.evaluate((svg: SVGSVGElement) => [svg.getBBox().width, svg.getBBox().height])
      // the column is 50 wide and 500 high, and the box of a character a little higher than its ink
      expect(width).toBeLessThanOrEqual(50)
      expect(height).toBeLessThanOrEqual(520)
    }
  })
})

test('who has graduated saves the certificate', async ({ page }) => {
  await answer(page, 'getMyCertificate', { certificateStatus: 2, trainingCampName: '伤寒研读班', certificateImg: '/sample/pictures/毕业证书.svg?w=750&h=1050', userName: '林小满' })
  await page.goto(certificate(21))
  await expect(page).toHaveTitle('毕业证书')
  await page.getByRole('button', { name: '毕业证书：林小满' }).click()
  const download = page.waitForEvent('download')
  await page.getByRole('button', { name: '保存图片' }).click()
  expect((await download).suggestedFilename()).toBe('伤寒研读班.jpg')
  await said(page, '保存图片成功')
  await expect(page.getByRole('dialog')).toBeHidden()
})

for (const [what, spoilt] of Object.entries({ 'does not come': undefined, 'is none': { contentType: 'text/html', body: '<p>404</p>' } })) {
  test(`a picture that ${what} can be asked for again`, async ({ page }) => {
    await page.route('**/sample/pictures/**', route => spoilt ? route.fulfill(spoilt) : route.abort(), { times: 1 })
    await page.goto(certificate(21))
    await page.getByRole('button', { name: '再试一次' }).click()
    await expect(page.getByRole('button', { name: '学业证明：小荷' })).toBeVisible()
  })
}
