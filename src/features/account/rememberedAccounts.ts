import { log } from '@/kit/log'
import { vault } from '@/kit/vault'

export interface RememberedAccount {
  userId: string
  password: string
}

const KEY = 'useraccount'

const isSame = (one: RememberedAccount, other: RememberedAccount) => one.userId === other.userId && one.password === other.password

/** The accounts that have logged in on this phone, newest first. */
export async function rememberedAccounts() {
  const kept = await vault.get<RememberedAccount[]>(KEY).catch(error => log.warn('账号读取失败', error)) ?? []
  return kept.filter((account, index) => kept.findIndex(earlier => isSame(earlier, account)) === index)
}

/** A phone whose vault fails, as after a restored backup, still lets people in; it only remembers nobody. */
const keep = (accounts: RememberedAccount[]) =>
  vault.set(KEY, accounts).catch(error => log.warn('账号保存失败', error))

const othersThan = async (phone: string) => (await rememberedAccounts()).filter(({ userId }) => userId !== phone)

export const rememberAccount = async (account: RememberedAccount) => keep([account, ...await othersThan(account.userId)])

/** A password that has been reset is remembered where the old one was. */
export async function renewPassword(account: RememberedAccount) {
  const accounts = await rememberedAccounts()
  if (accounts.some(({ userId }) => userId === account.userId)) await rememberAccount(account)
}

export const forgetAccount = async (phone: string) => keep(await othersThan(phone))
