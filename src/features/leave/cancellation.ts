import { api } from '@/common/api'
import type { ChosenFlow } from '@/features/approvalFlow/tryFlow'

/** Hands back what is left of a leave from a time on. */
export const sendCancellation = (dayoff_id: number | string, StartDate: string, EndDate: string, minute_num: number, flow: ChosenFlow) =>
  api.dayoffLeavesAdd({ dayoff_id, StartDate, EndDate, minute_num, ...flow })
