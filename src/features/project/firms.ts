import { isSet, listOf, numbered, recordOf, type Numeric } from '@/common/answers'
import { api } from '@/common/api'

export interface Firm {
  id: number
  name: string
  /** Path or address of the picture. */
  logo?: string | null
}

/** Under what name a project carries a participating unit. */
export type UnitType = 'firm_a' | 'firm_b' | 'firm_supervision' | 'firm_build'

/** The firms that the user's company has noted, by the unit that they can be. */
export interface FirmCatalogue {
  firms: Partial<Record<UnitType, Firm[]>>
  /** The kinds of units by the numbers that the server gives them. */
  kinds: { id: number; name: string }[]
  hasSubcontractors: boolean
}

interface CatalogueAnswer {
  construction_units?: Firm[]
  contract_units?: Firm[]
  surveyor_units?: Firm[]
  subcontractor_units?: Firm[]
  unit_name?: Record<string, number>
  is_show_subcontractor_unit?: Numeric
}

export async function readFirms(): Promise<FirmCatalogue> {
  const answer = recordOf(await api.v2projectsettlementgetfirm<CatalogueAnswer>())
  return {
    firms: {
      firm_a: numbered(answer.construction_units),
      firm_b: numbered(answer.contract_units),
      firm_supervision: numbered(answer.surveyor_units),
      firm_build: numbered(answer.subcontractor_units),
    },
    kinds: Object.entries(answer.unit_name ?? {}).map(([name, id]) => ({ id: Number(id), name })),
    hasSubcontractors: isSet(answer.is_show_subcontractor_unit),
  }
}

export const addFirm = (name: string, type: number) => api.addfirm({ name, type })
/** `type` is what the firm is from now on. */
export const saveFirm = (firm: Firm & { type: number }) => api.projectsettlementsavefirm(firm)
export const deleteFirm = (id: number, type: number) => api.delfirm({ id, type })

/** The testing bodies have a list of their own. */
export const listTestingBodies = async () => numbered(listOf(await api.v2AppProjectMeasurementMechanism<Firm[]>()))
export const saveTestingBody = (body: { id?: number; name: string }) => api.v2AppProjectMeasurementMechanismStore(body)
export const deleteTestingBody = (id: number) => api.v2AppProjectMeasurementMechanismDestroy({ id })
