import { expect, it, vi } from 'vitest'
import { watch } from 'vue'
import { shownToast, toast } from './dialogs'

it('lets each message be read, and says none twice in a row', () => {
  vi.useFakeTimers()
  const read: [string, number][] = []
  watch(shownToast, message => read.push([message, performance.now()]), { flush: 'sync' })
  const begin = performance.now()
  for (const message of ['已保存', '已保存', '网络异常', '青穹通宝 +5', '网络异常'])
    toast(message)
  vi.runAllTimers()
  expect(read.map(([message]) => message)).toEqual(['已保存', '青穹通宝 +5', '网络异常', ''])
  expect(read.map(([, at]) => at - begin)).toEqual([0, 1200, 2400, 4400])

  // later ones come at once
  toast('请输入手机号')
  vi.advanceTimersByTime(1500)
  toast('手机号码不正确')
  vi.advanceTimersByTime(0)
  expect(shownToast.value).toBe('手机号码不正确')
  vi.useRealTimers()
})
