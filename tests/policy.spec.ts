import { builtFrom, expect, test } from './app'

test('a script that got into the page does not run, and those of the app do', async ({ page, errors }) => {
  await page.goto('/')
  await page.waitForFunction(() => localStorage.getItem('homePicture'))
  await page.evaluate(() => {
    for (const [name, value] of [['textContent', 'hacked = 1'], ['src', 'data:text/javascript,hacked = 2'], ['src', 'https://elsewhere.example.com/script.js']])
      document.head.append(Object.assign(document.createElement('script'), { [name!]: value }))
    document.body.insertAdjacentHTML('beforeend', '<img src="data:," onerror="hacked = 3">')
  })
  await expect.poll(() => errors).toHaveLength(3)
  expect(errors.splice(0).filter(text => !text.includes('Content Security Policy'))).toEqual([])
  expect(await page.evaluate(() => 'hacked' in window)).toBe(false)

  // films and live lessons begin workers of their own, and the database is a program
  expect(await page.evaluate(async () => {
    const worker = new Worker(URL.createObjectURL(new Blob(['postMessage("works")'])))
    await WebAssembly.compile(Uint8Array.of(0, 97, 115, 109, 1, 0, 0, 0))
    return new Promise(resolve => (worker.onmessage = ({ data }) => resolve(data)))
  })).toBe('works')

  // the page's own script shows the home tab before the app is there
  const [script] = await builtFrom(page, 'index.html')
  await page.route(script, () => {})
  await page.goto('/', { waitUntil: 'commit' })
  await expect(page.locator('#app > [inert]')).toBeVisible()
})
