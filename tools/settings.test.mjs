import { afterEach, expect, it, vi } from 'vitest'
import { checkAddresses, tellSamples, writePolicy } from './settings.mjs'

afterEach(() => vi.unstubAllEnvs())

it.each([
  ['of its own names what is still a sample', 'https://course.example.com/', 'VITE_SIGNING_SALT'],
  ['that are all samples has nothing to say', undefined, ''],
])('a build with servers %s', async (_, courseUrl, named) => {
  for (const [name, value] of Object.entries({ VITE_COURSE_URL: courseUrl, VITE_USER_URL: undefined, VITE_SIGNING_SALT: undefined, VITE_KNOWLEDGE_KEY: 'ours' }))
    vi.stubEnv(name, value)
  vi.resetModules()
  const tell = vi.fn()
  const settings = await import('../src/config')
  tellSamples(settings, tell)
  const text = tell.mock.calls.join()
  expect(text).toContain(named)
  expect(Boolean(text)).toBe(Boolean(named))
  expect(text).not.toMatch(/VITE_COURSE_URL|VITE_KNOWLEDGE_KEY/)
  // the app puts its paths behind the address
  expect(settings.config.courseUrl).toMatch(/[^/]$/)
})

it.each([
  ['VITE_COURSE_URL', 'course.example.com', false, false],
  ['VITE_COURSE_URL', 'course.example.com:8443/api', false, false],
  ['VITE_PAY_RESULT_ORIGIN', 'pay.example.com', false, false],
  ['VITE_COURSE_URL', '/api', true, false],
  ['VITE_SERVICE_CODE_URL', '/static/service.png', true, true],
  ['VITE_APP_MARKET_URL', 'market://details?id=com.example.school', true, true],
  ['VITE_LIVE_CHAT_URL', '', true, true],
  ['VITE_WECHAT_APP_ID', 'wx12', true, true],
])('%s=%s is taken for a site: %s, for phones: %s', (name, value, forSite, forPhones) => {
  for (const [isForPhones, isTaken] of [[false, forSite], [true, forPhones]]) {
    const check = expect(() => checkAddresses({ [name]: value }, isForPhones))
    isTaken ? check.not.toThrow() : check.toThrow(name)
  }
})

it('pages run the scripts of the makers whom the settings name, each named once', () => {
  const [scripts] = writePolicy('', { wechatSdkUrl: 'https://sdk.example.com/a.js', payResultScriptUrl: 'https://sdk.example.com/b.js' }).split('; ')
  expect(scripts).toMatch(/'wasm-unsafe-eval' https:\/\/sdk\.example\.com$/)
  expect(scripts).not.toMatch(/unsafe-inline|'unsafe-eval'|\*/)
})

it('a page written on Windows runs its own scripts', () => {
  const [there, here] = ['\r\n', '\n'].map(end => writePolicy(`<script>${end}start()${end}</script>`, {}))
  expect(there).toBe(here)
})

it.each([
  ['of a site', false, 'https://course.example.com', false],
  ['on phones', true, 'https://course.example.com', true],
  ['on phones with the sample servers', true, 'http://localhost:5173/sample/course', false],
])('pages %s: what servers name by http is asked by https', (_, isForPhones, courseUrl, isSecured) => {
  expect(writePolicy('', { courseUrl }, isForPhones).includes('upgrade-insecure-requests')).toBe(isSecured)
})
