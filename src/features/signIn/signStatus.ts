import type { Numeric } from '@/common/answers'
import { getDistance, storedPoint } from '@/common/location'
import { hasOutsideWorkKeyword } from '@/common/outsideWork'

/** Today's sign-in: 0 none, 1 signed in, 2 a transfer to another project is pending, 3 signed in after transfers. */
export type HomeSignStatus = 0 | 1 | 2 | 3

/** The answer to the question whether the user is signed in today. */
export interface SignAnswer {
  signed?: number
  is_team_signed?: Numeric
  data?: { ID: number; WorkRemark?: string }
  /** How often the sign-in was transferred. */
  count?: Numeric
  /** Something where a transfer is pending. */
  turn?: unknown
  proname?: string
  /** The project's sign settings; the position is a record written as JSON text. */
  prodata?: { PrjPositionXYVal?: string; SignRange?: Numeric }
}

export interface SignState {
  code: HomeSignStatus
  /** The sign-in's record. */
  id: number
  isTeamSign: boolean
  isOutsideWork: boolean
  projectName: string
  range: number
  position: ReturnType<typeof storedPoint>
}

export const notSigned: SignState = {
  code: 0, id: 0, isTeamSign: false, isOutsideWork: false, projectName: '', range: 0, position: storedPoint(),
}

export const isSignedIn = (state?: SignState) => state?.code === 1 || state?.code === 3

const isPending = (turn: unknown) => (typeof turn === 'object' ? Object.keys(turn ?? {}).length > 0 : Number(turn) > 0)

export function signState({ signed, is_team_signed, data, count, turn, proname, prodata }: SignAnswer): SignState {
  if (Number(signed) !== 1) return { ...notSigned, code: isPending(turn) ? 2 : 0 }
  const isTeamSign = Number(is_team_signed) === 1
  return {
    code: !isTeamSign && Number(count) ? 3 : 1,
    id: Number(data?.ID) || 0,
    isTeamSign,
    isOutsideWork: !isTeamSign && hasOutsideWorkKeyword([data?.WorkRemark]),
    projectName: proname ?? '',
    range: Number(prodata?.SignRange) || 0,
    position: storedPoint(prodata?.PrjPositionXYVal),
  }
}

/** A project without a range or a position lets people sign out anywhere. */
export function isOutOfRange({ range, position }: SignState, here: { latitude: string; longitude: string }) {
  return range > 0 && getDistance(here.latitude, here.longitude, position.latitude || NaN, position.longitude || NaN) > range
}

/** 135 minutes are "2 小时 15 分". */
export function workedTime(minutes: number) {
  const hours = Math.floor(minutes / 60)
  const rest = minutes % 60
  if (hours <= 0) return `${rest} 分钟`
  return rest > 0 ? `${hours} 小时 ${rest} 分` : `${hours} 小时`
}
