import type { Reporter, Suite } from '@playwright/test/reporter'

/** How many tests may need a second run. */
const limit = 3

/** Fails a run in which too many tests passed only at the second try: that is no longer the machine's fault. */
export default class FlakyLimit implements Reporter {
  private tests: Suite | undefined

  onBegin(_: unknown, tests: Suite) {
    this.tests = tests
  }

  async onEnd() {
    const flaky = this.tests!.allTests().filter(test => test.outcome() === 'flaky')
    if (flaky.length <= limit)
      return
    console.error(`${flaky.length} tests needed a second run, ${limit} may.`)
    return { status: 'failed' as const }
  }
}
