import { onScopeDispose, reactive, watch } from 'vue'
import { app_ver } from '@/config'
import { recordOf, settingsOf } from '@/common/answers'
import { api } from '@/common/api'
import { latest } from '@/common/latest'
import { wait } from '@/common/timing'
import { p } from '@/common/p'
import { log } from '@/kit/log'
import { storage } from '@/kit/storage'
import { normalizeHomeMessages, type HomeMarqueeItem, type MarqueeGroup } from './HomeIdentityHelpers'

const PAUSE_MS = 3000

/** Pending approvals by kind, and their total. */
export interface ApprovalCounts {
  count?: number
  [kind: string]: unknown
}

interface Counts {
  notices: number | ''
  approvals: ApprovalCounts
  reports: number
  /** Nothing until the server has told them. */
  marquee?: HomeMarqueeItem[]
}

const nothingWaits = (): Counts => ({ notices: '', approvals: {}, reports: 0, marquee: undefined })

/** The counts behind the home page's badges, asked again 3 s after each round has settled; `others` join each round. */
export function useHomePoll(isOn: () => boolean, others: () => Promise<unknown>) {
  const counts = reactive(nothingWaits())
  const chains = latest()

  async function run() {
    const isCurrent = chains.start()
    while (isCurrent()) {
      await round(isCurrent)
      await wait(PAUSE_MS)
    }
  }
  watch(isOn, on => (on ? void run() : chains.drop()))
  onScopeDispose(chains.drop)

  function round(isCurrent: () => boolean) {
    /** Each answer counts only while its chain runs; a failed or odd one leaves its count as it was. */
    const ask = async <T>(call: Promise<T>, apply: (answer: T) => void) => {
      try {
        const answer = await call
        if (isCurrent()) apply(answer)
      } catch (error) {
        log.info('首页轮询', error)
      }
    }
    const isSilent = true

    return Promise.all([
      ask(api.teamSignReportUnread<{ count?: number }>({}, { isSilent }), answer => {
        counts.reports = Number(settingsOf(answer).count) || 0
      }),
      ask(api.messagegetnum<{ total: number }>({}, { isSilent }), answer => {
        counts.notices = recordOf(answer).total
        storage.set('messageNum', counts.notices)
        p.setBadgeNumber()
      }),
      ask(api.approvalCount<ApprovalCounts>({}, { isSilent }), answer => {
        counts.approvals = recordOf(answer)
        storage.set('arvNum', counts.approvals.count)
        p.setBadgeNumber()
      }),
      app_ver === 2 && ask(api.messagehorse<MarqueeGroup[]>({}, { isSilent }), answer => {
        counts.marquee = normalizeHomeMessages(answer)
      }),
      ask(others(), () => {}),
    ])
  }

  return { counts, clear: () => Object.assign(counts, nothingWaits()) }
}
