import { computed, ref } from 'vue'
import { recordOf } from '@/common/answers'
import { api } from '@/common/api'
import { busy } from '@/common/busy'
import { p } from '@/common/p'
import { saveAndBack } from '@/common/saving'
import { once, wait } from '@/common/timing'
import { useForm } from '@/common/useRecord'
import { askModal, chooseAction } from '@/kit/feedback'
import { avatarUrl, changeAvatar, previewAvatar } from './avatar'
import { birthDate, profilePayload, profileProblem, readProfile, type Profile, type ProfileRecord } from './profile'
import { dropAccount } from './session'

/** The user's own profile, saved when it is complete. */
export function useProfile() {
  const { form: info, hasFailed, load } = useForm(async () => readProfile(recordOf(await api.userInfo<ProfileRecord>())))

  const changedAvatar = ref('')
  const avatar = computed({
    get: () => changedAvatar.value || avatarUrl(info.value?.url),
    set: url => { changedAvatar.value = url },
  })

  return {
    info,
    hasFailed,
    load,
    avatar,
    async openAvatarSheet() {
      const action = await chooseAction(['更换头像', '查看大图'])
      if (action === 0) await changeAvatar('上传头像、提交资料等', url => { avatar.value = url })
      else previewAvatar(avatar.value, '上传头像、存储图片等')
    },
    typeIdNumber(profile: Profile, text: string) {
      Object.assign(profile, { UserID: text, BirthDate: birthDate(text) })
    },
    save(profile: Profile) {
      const problem = profileProblem(profile)
      if (problem) return p.t(problem)
      return saveAndBack(() => api.usermodifypost(profilePayload(profile)), '修改成功！', 500)
    },
  }
}

export const cancelAccount = once(async () => {
  const agreed = await askModal({
    title: '确认要注销当前账号吗？',
    text: '注销账号后您账号下的所有信息都将清除且无法找回，请谨慎操作！',
    isGrave: true,
  })
  if (!agreed) return
  await busy(api.userdeluser())
  p.t('注销成功', 'none', 1000, true)
  await wait(1000)
  await dropAccount()
})
