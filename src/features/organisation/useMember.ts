/*
 * Loads a member together with the positions to choose from, and saves the form. The parent node
 * of somebody who has a `person_id` is looked up by `resolve`, which is handed to `saveMember`
 * rather than run at loading.
 */
import { shallowRef } from 'vue'
import { busy } from '@/common/busy'
import { saveAndBack } from '@/common/saving'
import { useForm } from '@/common/useRecord'
import { readMember, resolveMemberParent, saveMember, type MemberPlace, type OrgMember } from './member'
import { listPositions, type OrgPosition } from './positions'

/** Somebody who is added to a department or post, or changed there, with the positions that it has. */
export function useMember(place: MemberPlace) {
  const positions = shallowRef<OrgPosition[]>([])
  const { form: member, hasFailed, load } = useForm(async () => {
    const [list, record] = await Promise.all([listPositions(place), readMember(place)])
    positions.value = list
    return record
  }, { isNew: !place.id })

  // Set only once the lookup has succeeded, so after a failure the next save asks again.
  let isResolved = !place.person_id
  async function resolve(member: OrgMember) {
    if (isResolved) return
    const { node_id, node_name } = await resolveMemberParent(place)
    // An empty answer leaves the form's own `node_id` and `department` as they are.
    Object.assign(member, node_id && { node_id }, node_name && { department: node_name })
    isResolved = true
  }

  return {
    member,
    positions,
    hasFailed,
    load,
    async loadPositions() { positions.value = await busy(listPositions(place)) },
    save: (member: OrgMember) => saveAndBack(() => saveMember(member, () => resolve(member)), '操作成功'),
  }
}
