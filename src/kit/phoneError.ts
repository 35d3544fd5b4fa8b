/** A capability's failure. `errMsg` names the capability, and contains "cancel" when the user backed out. */
export class PhoneError extends Error {
  constructor(readonly errMsg: string) {
    super(errMsg)
  }
}

/** For `catch`: passes a plugin's or a browser's own error on as a capability's failure. */
export const failAs = (capability: string) => (error: unknown): never => {
  throw new PhoneError(`${capability}:fail ${(error as Error | undefined)?.message ?? String(error)}`)
}
