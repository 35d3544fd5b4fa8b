/** A code to scan. The app sends its text to the server to learn what it stands for. */
export interface BusinessCode {
  id: number
  text: string
  /** `rcdj` registers for a site, `rcsp` takes the video of somebody who has, `rgqd` signs in with a team. */
  kind: string
  value: string
}

/** By which a team leader signs workers in. */
export interface TeamCode {
  id: number
  leaderPersonId: number
  needsSignature: boolean
}
