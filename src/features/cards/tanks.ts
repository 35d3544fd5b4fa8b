import { listOf, type Named, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { optionsOf, type CardFilter, type CardOptions, type CardPicker } from './useCardArea'

interface Tank {
  device_code: string
  device_status: Numeric
  device_status_name: string
  material_name: string
  location_remark?: string
  scrap_material?: Numeric | null
}

export const readTankOptions = async (): Promise<CardOptions> => ({ project: listOf(await api.v2ProjectMaterialProject<Named[]>()) })

export const listTanks = async ({ project_id }: CardFilter) =>
  listOf(await api.v2AppDeviceProjectDeviceAll<Tank[]>({ project_id })).map(tank => ({
    ...tank,
    isOff: [0, 2].includes(Number(tank.device_status)),
    // A missing amount tells nothing.
    isEmpty: tank.scrap_material !== undefined && Number(tank.scrap_material) <= 0,
  }))

interface CardSupplier {
  company: string
  material_name: string
  total: Numeric
  contact: string
  phone?: string
}

export const supplierPickers: CardPicker[] = [{ label: '供应商', field: 'materialsupport_id', kind: 'support', hasAll: true }]

export const readSupplierOptions = async () => optionsOf(await api.v2AppSupportQueryBaseData<CardOptions>())
export const listCardSuppliers = async ({ project_id, materialsupport_id }: CardFilter) =>
  listOf(await api.v2AppSupportList<CardSupplier[]>({ project_id, materialsupport_id }))
