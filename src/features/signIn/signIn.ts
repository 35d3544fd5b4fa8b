import { addOnce } from '@/common/addOnce'
import { isSet, settingsOf, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { busy } from '@/common/busy'
import { findSigner } from '@/common/locate'
import type { MapPoint } from '@/common/location'
import { hasOutsideWorkKeyword } from '@/common/outsideWork'
import { glance } from '@/common/request'
import { storedUser } from '@/features/account/userRecord'
import type { Applicant } from '@/features/approvalFlow/tryFlow'
import { askModal } from '@/kit/feedback'
import { standing, type SignInPlace } from './places'
import type { SignAnswer } from './signStatus'

/** How requests name a place. */
export const placeParams = ({ type, id }: SignInPlace) => (type === 'company' ? { company_id: id } : { proid: id })

interface PlacePost {
  staff_type?: number
  category?: Numeric
  org_project_node_id?: number
  node?: { node_id?: number }
  org_identities_id?: number
  project_id?: number
  person_id?: number
}

/** The user's post at a place, which decides about the approvers; false where they have none. */
export async function readPost({ type, id }: SignInPlace): Promise<Applicant | false> {
  const place = type === 'company' ? { company_id: id, project_id: 0 } : { project_id: id }
  const answer = await api.orgSelfPersonUserProjectInfo<PlacePost | PlacePost[]>({ user_id: storedUser()?.ID, ...place })
  const post: PlacePost = Array.isArray(answer.data) ? answer.data[0] ?? {} : settingsOf(answer as never)
  const { staff_type, category, org_project_node_id, node, org_identities_id, project_id, person_id } = post
  if (!org_identities_id && !person_id) return false
  return {
    staff_type,
    category: Number(category) || (type === 'company' ? 1 : 2),
    division_id: org_project_node_id || node?.node_id,
    identities_id: org_identities_id,
    project_id,
    person_id,
  }
}

/** Outside a place's range people sign in or out only with work elsewhere, which `outsideWork` says of them, and must mean it. */
export async function confirmFar(action: '签到' | '签退', outsideWork: string | false) {
  const text = `当前位置在此项目${action}范围之外，`
  if (outsideWork) return askModal({ text: `${text}${outsideWork}，是否继续${action}？`, confirmText: `继续${action}` })
  await askModal({ text: `${text}无法${action}`, confirmText: '确认' })
  return false
}

/** Whether somebody may sign in from here, which they may have to confirm. Gives what the sign-in says of it. */
export async function checkRange(place: SignInPlace, here: MapPoint, works: readonly string[]) {
  const where = standing(place, here)
  if (where === 'inside') return { is_anomaly: 0 }
  if (where === 'unknown') return await askModal({ text: '当前项目暂无签到位置信息，是否确认签到？' }) && { is_anomaly: 0 }
  return await confirmFar('签到', hasOutsideWorkKeyword(works) && '当前工作安排包含外出类内容') && { is_anomaly: 1 }
}

const AGAIN = 1005

/** Whoever has signed in today already must mean it. */
export async function checkDay(place: SignInPlace, isWanted: () => boolean) {
  const answer = await busy(glance(() => api.signedCurrentDayCheckSigned<{ status?: Numeric }>(placeParams(place))))
  return isWanted() && (!answer || Number(settingsOf(answer).status) !== AGAIN || askModal({ text: answer.message }))
}

/** Signs in from a form, unless its user gets tired of waiting for the phone's position and goes back. */
export const signInFrom = (isOpen: () => boolean) => addOnce('签到', {
  toSend: (place: SignInPlace, works: string[], signIn: object) => ({ place, works, signIn }),
  async send({ place, works, signIn }) {
    const here = await findSigner()
    const range = here && isOpen() && await checkRange(place, here, works)
    if (!range || !await checkDay(place, isOpen)) throw new Error('The user signs in another time')
    return api.addSignIn({ ...here, ...signIn, ...range, ...placeParams(place) })
  },
  async list() {
    const { signed, data } = settingsOf(await api.isSigned<SignAnswer>())
    return isSet(signed) && data ? [data] : []
  },
  isOnly: true,
  said: '签到成功',
})
