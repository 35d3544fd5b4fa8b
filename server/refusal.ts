export const SUCCESS = 1000
export const REFUSED = 1001
export const LOGIN_EXPIRED = 1002

/** Thrown by an operation: the caller gets the status and shows the message. */
export class Refusal extends Error {
  constructor(message: string, readonly status = REFUSED) {
    super(message)
  }
}
