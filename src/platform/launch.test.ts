import { expect, it, vi } from 'vitest'
import { launchArgument, onRelaunch, readLaunchArgument, setLaunchArgument } from './launch'

const App = vi.hoisted(() => ({ getLaunchUrl: vi.fn(), addListener: vi.fn() }))
vi.mock('@capacitor/app', () => ({ App }))
vi.mock('./device', () => ({ isPhoneApp: true }))

it.each([
  ['redade://pages/my/my', '/pages/my/my'],
  ['redade:///pages/my/my?id=1', '/pages/my/my?id=1'],
  ['redade://', ''],
  // WeChat returns by these, on an iPhone
  ['wx12://oauth/?code=c1&state=2', 'before'],
  ['https://example.com/app/wx12/oauth?code=c1', 'before'],
])('%s opens "%s", at the start and later', async (url, argument) => {
  setLaunchArgument('before')
  App.getLaunchUrl.mockResolvedValue({ url })
  await readLaunchArgument()
  expect(launchArgument()).toBe(argument)

  setLaunchArgument('before')
  const run = vi.fn()
  onRelaunch(run)
  const tell = App.addListener.mock.lastCall![1]
  // the phone tells of the link that started the app once more, which opens nothing
  tell({ url })
  expect(launchArgument()).toBe('before')
  tell({ url })
  expect(launchArgument()).toBe(argument)
  expect(run).toHaveBeenCalledTimes(argument === 'before' ? 0 : 1)
})
