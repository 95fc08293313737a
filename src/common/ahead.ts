import { askForView } from './http.interceptor'

/**
 * Asks at once for what is drawn only once something else is here, such as the first page of a list below its heading.
 * Whoever then asks for the same first gets that reply. Everything else is asked for as usual, also what has failed before.
 */
export function askAhead<Args extends unknown[], Reply>(ask: (...args: Args) => Promise<Reply>, ...expected: Args): typeof ask {
  let ahead: Promise<Reply> | undefined = askForView(() => ask(...expected))
  ahead.catch(() => (ahead = undefined))
  return (...args) => {
    const reply = expected.every((value, index) => value === args[index]) ? ahead : undefined
    ahead = undefined
    return reply ?? ask(...args)
  }
}
