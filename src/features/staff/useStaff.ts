import { api } from '@/common/api'
import { p } from '@/common/p'
import { askThen } from '@/common/questions'
import { saveAndBack } from '@/common/saving'
import { once } from '@/common/timing'
import { useRecord } from '@/common/useRecord'
import { app_type } from '@/config'
import { chooseAction } from '@/kit/feedback'
import { openPage, replacePage } from '@/kit/pages'
import { readStaff, type StaffRecord } from './staff'

/** A member of the company, and what can be done about them. */
export function useStaff(id: string, hasLeft: boolean) {
  const { record: staff, hasFailed, load } = useRecord(() => readStaff(id), { isSilent: true })

  const grantExtraRight = once(async (isGranted: boolean) => {
    const before = staff.value!
    staff.value = { ...before, hasExtraRight: isGranted }
    const answer = await api.postmodifyauth({ id, auth: isGranted ? 1 : 0 }).catch(() => undefined)
    if (answer) p.t(answer.message)
    else staff.value = before
    // The server may have switched it even though its answer was lost.
    await load()
  })

  const setCategory = { name: '设置专业类别', act: () => openPage('/pages/user/mine/setCategory', { userid: id }) }
  const blacklist = {
    name: '加入黑名单',
    act: ({ Name, Phone, UserID }: StaffRecord) =>
      replacePage('/pages/user/blacklist/blackAdd', { data: { name: Name, phone: Phone, userid: UserID } }),
  }
  const dismiss = {
    name: '解聘',
    danger: true,
    act: ({ Name }: StaffRecord) => askThen(
      { title: `解聘${Name}`, text: '确定要将此人设置为离职人员吗？', isGrave: true },
      () => saveAndBack(() => api.postDismissal({ id }), ({ message }) => message),
    ),
  }
  const reinstate = {
    name: '复职',
    danger: true,
    act: ({ ID }: StaffRecord) =>
      askThen('确定要将此人复职吗？', () => saveAndBack(() => api.usersavestatus({ userid: ID }), '操作成功', 1500)),
  }

  async function openMore(staff: StaffRecord) {
    const actions = hasLeft ? [reinstate] : app_type === 'oa' ? [setCategory, blacklist, dismiss] : [dismiss]
    await actions[await chooseAction(actions)]!.act(staff)
  }

  return { staff, hasFailed, load, grantExtraRight, openMore }
}
