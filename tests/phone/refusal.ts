/** How the phone's side fails: the page gets the message and the code. */
export class Refusal extends Error {
  constructor(message: string, readonly code?: string) {
    super(message)
  }
}
