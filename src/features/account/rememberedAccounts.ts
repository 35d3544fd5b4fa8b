import { vault } from '@/kit/vault'

export interface RememberedAccount {
  userId: string
  password: string
}

const KEY = 'useraccount'

const isSame = (one: RememberedAccount, other: RememberedAccount) => one.userId === other.userId && one.password === other.password

/** The accounts that have logged in on this phone, newest first. */
export async function rememberedAccounts() {
  const kept = (await vault.get<RememberedAccount[]>(KEY)) ?? []
  return kept.filter((account, index) => kept.findIndex(earlier => isSame(earlier, account)) === index)
}

export async function rememberAccount(account: RememberedAccount) {
  const others = (await rememberedAccounts()).filter(({ userId }) => userId !== account.userId)
  await vault.set(KEY, [account, ...others])
}

export async function forgetAccount(userId: string) {
  await vault.set(KEY, (await rememberedAccounts()).filter(account => account.userId !== userId))
}
