import type { Answer } from '@/common/request'
import { showToast } from '@/kit/feedback'
import type { Operation } from './operation'

/** Calls the operation that an address or a form definition names, as long as it is among those on offer. */
export async function callByName<T>(offer: Record<string, Operation>, name: string, params: object): Promise<Answer<T>> {
  if (Object.hasOwn(offer, name)) return offer[name]!<T>(params)
  showToast('当前版本不支持此操作，请更新后重试')
  throw new Error(`没有这个操作：${name}`)
}
