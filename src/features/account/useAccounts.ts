import { ref } from 'vue'
import { askModal } from '@/kit/feedback'
import { forgetAccount, rememberedAccounts, type RememberedAccount } from './rememberedAccounts'

/** The accounts remembered on this phone; the newest one fills the login form, another one by choice. */
export function useAccounts(model: { phone: string; password: string }, isOffered: boolean) {
  const useraccount = ref<RememberedAccount[]>([])
  const switchAccount = ref(false)

  function SwitchAccountBtn({ userId, password }: RememberedAccount) {
    Object.assign(model, { phone: userId, password })
    switchAccount.value = false
  }

  async function getUseraccount() {
    const { phone } = model
    useraccount.value = await rememberedAccounts()
    const [newest] = useraccount.value
    // Somebody may have begun to type.
    if (newest && model.phone === phone) Object.assign(model, { phone: newest.userId, password: newest.password })
  }
  void getUseraccount().then(() => { switchAccount.value = isOffered })

  async function deleteAccount({ userId }: RememberedAccount) {
    if (!await askModal({ text: `确定要删除${userId}吗`, isGrave: true })) return
    await forgetAccount(userId)
    await getUseraccount()
  }

  return { useraccount, switchAccount, SwitchAccountBtn, deleteAccount }
}
