import { givenNumber, type Numeric } from '@/common/answers'
import { askModal } from '@/kit/feedback'
import { goBack, openPage } from '@/kit/pages'

/** Whether the company has said in which trades it works. */
export interface CategorySettings {
  /** 0: it hasn't. */
  is_setting_acceptance_category?: Numeric
  /** Only a general contractor can say it here. */
  is_general_contract_company?: Numeric
  unsetting_acceptance_category_notice?: string
}

/** Nothing is set up before the trades are known: leads there, or back. */
export async function askForCategory(settings: CategorySettings) {
  if (givenNumber(settings.is_setting_acceptance_category) !== 0) return
  const canSet = Boolean(Number(settings.is_general_contract_company))
  const text = canSet ? '您当前还未设置专业类别，点击前往设置。' : settings.unsetting_acceptance_category_notice ?? ''
  await askModal({ text, cancelText: null })
  await (canSet ? openPage('/pages/user/mine/setCategory') : goBack())
}
