import { computed, ref } from 'vue'
import { recordOf } from '@/common/answers'
import { api } from '@/common/api'
import { p } from '@/common/p'
import { saveAndBack } from '@/common/saving'
import { useForm } from '@/common/useRecord'
import { chooseAction } from '@/kit/feedback'
import { avatarUrl, changeAvatar, previewAvatar } from './avatar'
import { birthDate, profilePayload, profileProblem, readProfile, sexes, type Profile, type ProfileRecord } from './profile'

/** The user's own profile, saved when it is complete. */
export function useProfile() {
  const { form: info, hasFailed, load } = useForm(async () => readProfile(recordOf(await api.userInfo<ProfileRecord>())))

  const changedAvatar = ref('')
  const avatar = computed({
    get: () => changedAvatar.value || avatarUrl(info.value?.url),
    set: url => { changedAvatar.value = url },
  })

  async function openAvatarSheet() {
    const action = await chooseAction(['更换头像', '查看大图'])
    if (action === 0) await changeAvatar('上传头像、提交资料等', url => { avatar.value = url })
    else previewAvatar(avatar.value, '上传头像、存储图片等')
  }

  return {
    info,
    hasFailed,
    load,
    avatar,
    region: computed(() => info.value?.location?.map(({ name }) => name).join('-') ?? ''),
    openAvatarSheet,
    async chooseSex(profile: Profile) {
      profile.Sex = await chooseAction(sexes)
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
