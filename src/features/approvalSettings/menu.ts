import { ref } from 'vue'
import { recordOf, type Id } from '@/common/answers'
import { api } from '@/common/api'
import { busy } from '@/common/busy'
import { ownPlace } from '@/features/account/userRecord'
import { OrgType } from '@/features/organisation/orgNode'

/** A type of request whose flows can be set. */
export interface ApprovalSettingsItem {
  type: number
  type_name: string
  /** Each type of staff has a flow of its own. */
  list: { type_name: string; staff_type: number }[]
}

/** The company or project whose flows are set. */
export interface SettingsOwner {
  category: OrgType
  /** Empty for a company. */
  project_id: Id
}

const ApprovalProcessGroup: Record<string, string> = { fake: '假勤', person: '人力', finance: '财务' }

export const picture = (name: string) => `/static/img/OAimg/${name}.png`

const icons: Record<number, string> = {
  1: 'qjia',
  2: 'jban',
  3: 'ygdka',
  4: 'xjia',
  5: 'rzhi',
  6: 'ggspi',
  7: 'lzhi',
  8: 'zzheng',
  9: 'fysqing',
  10: 'jsfkuan',
  11: 'htspi',
  12: 'cgou',
}

/** The types of requests by their classes. Whoever opens them for the first time waits until the server has made their flows. */
export function readMenu(owner: SettingsOwner) {
  const isSlow = ref(false)
  const clock = setTimeout(() => { isSlow.value = true }, 2000)
  const menu = beginFlows(owner).finally(() => clearTimeout(clock)).then(() => listTypes(owner))
  return busy(menu, () => (isSlow.value ? '首次加载需要初始化审批流程，请耐心等待...' : '加载中...'))
}

/** Unlike the pages that follow, these two name the user's own place in the organisation. */
const placeOf = ({ category }: SettingsOwner) => ({ category, identities_id: ownPlace().identities_id })

const beginFlows = (owner: SettingsOwner) => api.orgTempFirmInitial({
  ...placeOf(owner),
  ...(Number(owner.category) === OrgType.project && { project_id: owner.project_id, division_id: 0 }),
})

async function listTypes(owner: SettingsOwner) {
  const answer = await api.orgTempFirmMenu<Record<string, ApprovalSettingsItem[]>>(placeOf(owner))
  // A field beside the groups is none of them.
  return Object.entries(recordOf(answer)).filter(([, items]) => Array.isArray(items)).map(([group, items]) => ({
    group,
    title: ApprovalProcessGroup[group],
    items: items.map(item => ({ ...item, list: item.list ?? [], icon: icons[item.type] && picture(icons[item.type]!) })),
  }))
}
