import type { Id, Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { removeKeysFromObject } from '@/common/format'
import { isPending } from './requestStatus'
import { isNew } from './ticks'

/** What the applicant's histories read of every request. */
export interface OwnRequestRow {
  ID: Id
  status?: Numeric
  /** What the server calls a status of its own. */
  statusname?: string
  /** 1: it takes a flow that the company has set up. The others are older, and nothing can be done about them here. */
  is_new?: Numeric
  /** 0 while nobody has decided about it. */
  is_examine?: Numeric
  try_recordid?: Id
  try_flowid?: Id
}

/** What can be done about a request. */
export function actionsFor(request: OwnRequestRow) {
  const canRemind = isNew(request) && isPending(request)
  return {
    canChange: canRemind && !Number(request.is_examine),
    canRemind,
    canRepeat: isNew(request) && Number(request.status) === 2,
  }
}

/** Neither rejected nor withdrawn: an equal one would be a second. */
export const isStanding = ({ status }: Pick<OwnRequestRow, 'status'>) => Number(status ?? 0) < 2

/**
 * What the applicant has written into the new ones, without what the server says of the way that they take. The older ones
 * are numbered apart.
 */
export const ofFlow = <Row extends OwnRequestRow & { category?: unknown }>({ rows, count }: { rows: readonly Row[]; count?: number }) =>
  ({ rows: rows.filter(isNew).map(row => removeKeysFromObject(row, ['try_flowid', 'category'])), count })

export const namesOf = ({ ID, try_recordid }: OwnRequestRow) => ({ ID, try_recordid })

/** Leave and overtime are told by their type too. */
export const remind = ({ ID, try_recordid, try_flowid }: OwnRequestRow, type?: number) =>
  api.orgTryRecordRemind({ try_recordid, id: ID, ...(type && { type, try_flowid }) })
