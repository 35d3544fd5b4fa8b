import { recordOf, rowsOf, type Id } from '@/common/answers'
import { api } from '@/common/api'
import { addOnce } from '@/common/saving'
import { openPage } from '@/kit/pages'
import { boughtFields, type Purchase, type PurchaseForm } from './buying'
import { fieldsOf, type LineRecord, type LineRequestKind, type MaterialForm, type MaterialLine, type MaterialRequest } from './requests'
import { voucherFields } from './vouchers'

/** What a site asks to buy by itself. */
export const sitePurchase: LineRequestKind = {
  name: '现场采购',
  draft: 'material_site_purchase',
  isBought: true,
  send: addOnce((form: MaterialForm) => api.applyaddbuy(fieldsOf(form))),
  ask: async ({ status }) => rowsOf(await api.applymylistbuy<MaterialRequest[]>({ status })),
  open: ({ id }) => openPage('/pages/material/sceneBuy/scenebuyDetail', { id }),
}

interface SitePurchase extends LineRecord {
  buy?: Purchase[] | null
}

export const readSitePurchase = async (id?: Id) => recordOf(await api.applyinfobuy<SitePurchase>({ id }))
export const closeSitePurchase = (id: Id) => api.applyover({ id })

/** Agreed, it can be bought until somebody says that all is there. */
export const canBeBought = ({ status }: MaterialLine) => Number(status) === 1

export interface MaterialOnSite {
  id: Id
  proname?: string
  typename?: string
}

export const buyOnSite = addOnce(({ id: aid, proname, typename }: Partial<MaterialOnSite>, form: PurchaseForm) =>
  api.applyaddfile({ proname, typename, aid, ...boughtFields(form), ...voucherFields(form.voucher) }))
