import { reactive } from 'vue'
import { app_ver } from '@/config'
import { api } from '@/common/api'
import { latest } from '@/common/latest'
import { p } from '@/common/p'
import { sourceFrom } from '@/features/account/session'
import { log } from '@/kit/log'
import { networkType } from '@/kit/network'
import { storage } from '@/kit/storage'
import { normalizeHomeMessages, type HomeMarqueeItem } from './HomeIdentityHelpers'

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
  marquee: HomeMarqueeItem[]
}

/** The counts behind the home page's badges, asked again 3 s after each round has settled. */
export function useHomePoll(refreshAttendance: () => Promise<unknown>) {
  const counts = reactive<Counts>({ notices: '', approvals: {}, reports: 0, marquee: [] })
  const chains = latest()
  let timer: ReturnType<typeof setTimeout> | undefined

  async function round(isCurrent: () => boolean) {
    // Without a connection every question would only repeat the complaint; the page shows a notice instead.
    const isOffline = await networkType().catch(() => 'unknown') === 'none'
    if (!isOffline) await askAll(isCurrent)
    if (isCurrent()) timer = setTimeout(() => void round(isCurrent), PAUSE_MS)
  }

  async function askAll(isCurrent: () => boolean) {
    /** Each answer counts only while its chain runs; a failed or odd one leaves its count as it was. */
    const ask = async <T>(call: Promise<T>, apply: (answer: T) => void) => {
      try {
        const answer = await call
        if (isCurrent()) apply(answer)
      } catch (error) {
        log.info('首页轮询', error)
      }
    }

    const questions = [
      ask(api.teamSignReportUnread<{ count?: number }>({}), ({ data }) => {
        counts.reports = Number(data?.count) || 0
      }),
      ask(api.messagegetnum<{ total: number }>(), ({ data }) => {
        counts.notices = data.total
        storage.set('messageNum', data.total)
      }),
      ask(api.approvalCount<ApprovalCounts | undefined>(), ({ data }) => {
        if (!data) return
        counts.approvals = data
        storage.set('arvNum', data.count)
        p.setBadgeNumber()
      }),
    ]
    if (app_ver === 2) {
      questions.push(ask(api.messagehorse(), answer => {
        counts.marquee = normalizeHomeMessages(answer as Parameters<typeof normalizeHomeMessages>[0])
      }))
      if (sourceFrom() === 'subApp') questions.push(ask(refreshAttendance(), () => {}))
    }
    await Promise.all(questions)
  }

  function stop() {
    chains.drop()
    clearTimeout(timer)
  }

  return {
    counts,
    stop,
    start() {
      stop()
      void round(chains.start())
    },
    /** Somebody without a company has nothing waiting. */
    clear: () => Object.assign(counts, { notices: '', approvals: {}, reports: 0 }),
  }
}
