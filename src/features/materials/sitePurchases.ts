import { addOnce } from '@/common/addOnce'
import { recordOf, rowsOf, type Id } from '@/common/answers'
import { api } from '@/common/api'
import { isAgreed } from '@/features/approvalFlow/requestStatus'
import { openPage } from '@/kit/pages'
import { boughtFields, type Purchase, type PurchaseForm } from './buying'
import {
  requestOnce, type LineRecord, type LineRequestKind, type MaterialLine, type MaterialRequest, type RequestHistory,
} from './requests'
import { voucherFields } from './vouchers'

const history: RequestHistory = {
  name: '现场采购',
  ask: async ({ status }) => rowsOf(await api.applymylistbuy<MaterialRequest[]>({ status })),
  open: ({ id }) => openPage('/pages/material/sceneBuy/scenebuyDetail', { id }),
}
/** What a site asks to buy by itself. */
export const sitePurchase: LineRequestKind = {
  ...history, draft: 'material_site_purchase', isBought: true, send: requestOnce(history, api.applyaddbuy),
}

interface SitePurchase extends LineRecord {
  buy?: Purchase[] | null
}

export const readSitePurchase = async (id?: Id) => recordOf(await api.applyinfobuy<SitePurchase>({ id }))
export const closeSitePurchase = (id: Id) => api.applyover({ id })

/** Agreed, it can be bought until somebody says that all is there. */
export const canBeBought = (line: MaterialLine) => isAgreed(line)

export interface MaterialOnSite {
  id: Id
  proname?: string
  typename?: string
}

export const buyOnSite = addOnce('现场采购记录', {
  toSend: ({ id: aid, proname, typename }: MaterialOnSite, form: PurchaseForm) =>
    ({ proname, typename, aid, ...boughtFields(form), ...voucherFields(form.voucher) }),
  send: api.applyaddfile,
  list: async ({ aid }) => (await readSitePurchase(aid)).buy ?? [],
  showsEnough: true,
  open: (_, { aid: id }) => openPage('/pages/material/sceneBuy/scenebuyDetail', { id }),
})
