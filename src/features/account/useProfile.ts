import { computed, ref } from 'vue'
import { api } from '@/common/api'
import { p } from '@/common/p'
import { saveAndBack } from '@/common/saveAndBack'
import { useRecord } from '@/common/useRecord'
import { chooseAction } from '@/kit/feedback'
import { onShow } from '@/kit/pages'
import { avatarUrl, changeAvatar, DEFAULT_AVATAR, previewAvatar } from './avatar'
import { birthDate, profilePayload, profileProblem, readProfile, sexes, type Profile, type ProfileRecord } from './profile'

/** The user's own profile: loaded whenever the page is shown, saved when it is complete. */
export function useProfile() {
  const info = ref<Profile>()
  const avatar = ref(DEFAULT_AVATAR)

  const { record, hasFailed, load } = useRecord(() => api.userInfo<ProfileRecord>(), { isSilent: true })

  async function reload() {
    const before = JSON.stringify(info.value)
    await load()
    // Somebody may have begun to type while the answer was on its way.
    if (!record.value || JSON.stringify(info.value) !== before) return
    avatar.value = avatarUrl(record.value.url)
    info.value = readProfile(record.value)
  }
  onShow(reload)

  async function openAvatarSheet() {
    const action = await chooseAction(['更换头像', '查看大图'])
    if (action === 0) await changeAvatar('上传头像、提交资料等', url => { avatar.value = url })
    else previewAvatar(avatar.value, '上传头像、存储图片等')
  }

  return {
    info,
    hasFailed,
    reload,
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
      return saveAndBack({ op: api.usermodifypost, params: profilePayload(profile), toast: '修改成功！', delay: 500 })
    },
  }
}
