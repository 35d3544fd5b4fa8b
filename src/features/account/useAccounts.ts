import { ref, watch } from 'vue'
import { askModal } from '@/kit/feedback'
import { forgetAccount, rememberedAccounts, type RememberedAccount } from './rememberedAccounts'

/** The accounts remembered on this phone; the newest one fills the login form, another one by choice. */
export function useAccounts(model: { phone: string; password: string }, isOffered: boolean) {
  const useraccount = ref<RememberedAccount[]>([])
  const switchAccount = ref(false)

  /** The password comes from the phone, whose holder may be somebody else: it can be used, but not read. */
  const isFilledIn = ref(false)
  watch(() => model.password, password => { isFilledIn.value &&= password !== '' })

  function fillIn({ userId, password }: RememberedAccount) {
    Object.assign(model, { phone: userId, password })
    isFilledIn.value = true
  }

  // The next one on a shared phone would type their own password after one that nobody can see.
  watch(() => model.phone, phone => {
    const account = useraccount.value.find(({ userId }) => userId === phone)
    if (account && (isFilledIn.value || !model.password)) fillIn(account)
    else if (isFilledIn.value) model.password = ''
  })

  function SwitchAccountBtn(account: RememberedAccount) {
    fillIn(account)
    switchAccount.value = false
  }

  async function getUseraccount() {
    const { phone } = model
    useraccount.value = await rememberedAccounts()
    const [newest] = useraccount.value
    // Somebody may have begun to type.
    if (newest && model.phone === phone) fillIn(newest)
  }
  void getUseraccount().then(() => { switchAccount.value = isOffered })

  async function deleteAccount({ userId }: RememberedAccount) {
    if (!await askModal({ text: `确定要删除${userId}吗`, isGrave: true })) return
    await forgetAccount(userId)
    await getUseraccount()
  }

  return { useraccount, isFilledIn, switchAccount, SwitchAccountBtn, deleteAccount }
}
