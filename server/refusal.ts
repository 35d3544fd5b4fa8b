export const SUCCESS = 1000
export const REFUSED = 1001
export const LOGIN_EXPIRED = 1002

/** Thrown by an operation: the caller gets the status, shows the message, and may learn from the data how things are. */
export class Refusal extends Error {
  constructor(message: string, readonly status = REFUSED, readonly data?: unknown) {
    super(message)
  }
}
