import { addOnce } from '@/common/addOnce'
import { listOf, recordOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { p } from '@/common/p'
import { getImg } from '@/common/pictures'
import { glance } from '@/common/request'
import type { MediaItem } from '@/components/upload/mediaItem'
import { noParts, type PartSelection } from '@/features/project/parts'
import type { ProjectListRow, ProjectQuery } from '@/features/project/projects'

export const listArchivedProjects = async ({ status, search }: ProjectQuery) =>
  ({ rows: listOf(await api.projectsettlementgetprojectall<(ProjectListRow & { proid: Id })[]>({ status, search })) })

/** One of the things that are accepted in a project type, and the document that says so. */
interface ItemAnswer {
  ID: Id
  SubTypeName: string
  /** The document's number begins with it. */
  FileNameBase: string
  FileNameNO: string
  /** 0 where it needs none. */
  NeedPhotoNum: Numeric
}

export interface ArchiveItem extends Omit<ItemAnswer, 'NeedPhotoNum'> {
  /** What stood there before anybody typed another number. */
  proposedNO: string
  NeedPhotoNum: number
  isTicked: boolean
  date: string
  photographer: string
  photos: MediaItem[]
}

const proposed = (number?: Numeric) => ({ FileNameNO: String(number ?? ''), proposedNO: String(number ?? '') })

const newItem = (item: ItemAnswer): ArchiveItem => ({
  ...item,
  ...proposed(item.FileNameNO),
  NeedPhotoNum: Number(item.NeedPhotoNum),
  isTicked: false,
  date: '',
  photographer: '',
  photos: [],
})

export const listItems = async (project_id: Id, typeid: Id) =>
  listOf(await api.v2AppProjectMajorsubtype<ItemAnswer[]>({ project_id, typeid })).map(newItem)

/** After an archive has taken the numbers, the next ones. Without them somebody has to type some: no two documents share one. */
export const withNextNumbers = (items: readonly ArchiveItem[], next: readonly ArchiveItem[]) => items.map(item =>
  (item.FileNameNO === item.proposedNO ? { ...item, ...proposed(next.find(({ ID }) => ID === item.ID)?.FileNameNO) } : item))

/** What is archived together. */
export const newArchive = () => ({
  /** The archive that is changed, if it isn't a new one. */
  stored: undefined as (ArchiveRow & { began: object }) | undefined,
  /** It keeps its numbers then. */
  mayHaveArrived: false,
  /** 0 before there is one. */
  typeId: 0,
  part: noParts as PartSelection,
  /** Only where an earlier archive was taken up again. */
  building: '',
  floors: '',
  section: '',
  axis: '',
  builder: '',
  builderLeader: '',
  supervisor: '',
  subcontractor: '',
  subcontractorLeader: '',
  /** By project type: whoever looks into another one loses nothing. */
  items: {} as Record<number, ArchiveItem[] | undefined>,
})
type Archive = ReturnType<typeof newArchive>

const isBegun = ({ isTicked, date, photographer, photos }: ArchiveItem) => Boolean(isTicked || date || photographer || photos.length)
/** Only types with which somebody has begun. */
export const begunItems = ({ items }: Archive) => Object.fromEntries(Object.entries(items).filter(([, ofType]) => ofType?.some(isBegun)))
export const hasBegun = (archive: Archive) => Boolean(archive.builderLeader || Object.keys(begunItems(archive)).length)

/** What is still missing of the ticked items, one thing at a time. */
export function missingIn(items: readonly ArchiveItem[]) {
  const ticked = items.filter(({ isTicked }) => isTicked)
  if (!ticked.length) return '至少选择一个验收类型并将信息填写完整'
  const missing = ({ SubTypeName, FileNameNO, NeedPhotoNum, photos, photographer, date }: ArchiveItem) =>
    !FileNameNO ? `请填写${SubTypeName}资料编号`
      : photos.length !== NeedPhotoNum ? `${SubTypeName}需要上传${NeedPhotoNum}张图片`
      : NeedPhotoNum && !photographer ? `请填写${SubTypeName}拍摄人`
      : !date && `请选择${SubTypeName}验收时间`
  return ticked.map(missing).find(Boolean)
}

/** The items go as lists beside each other, ticked or not. */
export function toRecord(proid: Id, proname: string, archive: Archive) {
  const items = archive.items[archive.typeId] ?? []
  return {
    proid,
    proname,
    typeid: archive.typeId,
    number: archive.building,
    unitnumber: archive.section,
    layernumbers: archive.floors,
    axispos: archive.axis,
    firm_b_name: archive.builder,
    firm_b_username: archive.builderLeader,
    firm_supervision_name: archive.supervisor,
    firm_build_name: archive.subcontractor,
    firm_build_username: archive.subcontractorLeader,
    subtypeid: items.map(({ ID }) => ID),
    acceptance_time: items.map(({ date }) => date),
    filenamebase: items.map(({ FileNameBase }) => FileNameBase),
    filenameno: items.map(({ FileNameNO }) => FileNameNO),
    photousername: items.map(({ NeedPhotoNum, photographer }) => (NeedPhotoNum ? photographer : null)),
    xfileids: items.map(({ photos }) => photos.flatMap(({ id }) => id ?? []).join()),
    is_check: items.map(({ isTicked }) => Number(isTicked)),
  }
}

/** The types of a project, and who builds it. */
export async function readArchiveProject(proid: Id) {
  interface Answer {
    contract?: { firm_b_name?: string; firm_build_name?: string; firm_supervision_name?: string } | null
    groundassign?: { username?: string } | null
    majortype?: { ID: Id; MajorType: string }[] | null
  }
  const { contract, groundassign, majortype } = recordOf(await api.projectacceptance<Answer>({ proid }))
  return {
    types: (majortype ?? []).map(({ ID, MajorType }) => ({ id: Number(ID), name: MajorType })),
    firms: {
      builder: contract?.firm_b_name ?? '',
      supervisor: contract?.firm_supervision_name ?? '',
      subcontractor: contract?.firm_build_name ?? '',
      subcontractorLeader: groundassign?.username ?? '',
    },
  }
}

interface PhotoAnswer { id: Id; save_url: string }
const toPhoto = ({ id, save_url }: PhotoAnswer): MediaItem => ({ id, url: getImg(save_url) })

/** Photos with which other acceptances were archived. */
export const listEarlierPhotos = async (proid: Id, { building: number, typeId: typeid }: Archive) =>
  listOf(await api.projectgetimglist<PhotoAnswer[]>({ proid, number, typeid })).map(toPhoto)

/** A document that came of an archive. */
interface ArchiveDocument {
  ID: Id
  SubTypeName: string
  FileNameBase: string
  FileNameNO: string
  CheckDate?: string | null
}

/** What was archived together, or one document of it, as it is ticked to be exported. */
export interface ArchiveRow {
  id: Id
  title: string
  documents: ArchiveDocument[]
}

export async function listArchives(project_id: Id): Promise<ArchiveRow[]> {
  type Entry = { ID: Id; FloorList: string; examinemake?: ArchiveDocument[] | null }
  return listOf(await api.projectexaminedocuments<Entry[]>({ project_id }))
    .map(({ ID, FloorList, examinemake }) => ({ id: ID, title: FloorList, documents: examinemake ?? [] }))
}

export async function listDocuments(project_id: Id, type: number): Promise<ArchiveRow[]> {
  type Row = ArchiveDocument & { CheckPosition: string }
  return listOf(await api.projectexaminedocumentslist<Row[]>({ type, project_id }))
    .map(({ CheckPosition, ...document }) => ({ id: document.ID, title: CheckPosition, documents: [document] }))
}

/** An earlier archive as the form holds it, with those of its documents ticked that are named: their ids may change with each save. */
export async function readArchive(id: Id, ticked: readonly Pick<ArchiveDocument, 'SubTypeName'>[] = []): Promise<Archive> {
  interface Answer extends Record<'BuildingNO' | 'FloorList' | 'ConstructionSection' | 'ConstructionCompany' | 'ConstructionLeader' |
    'SupervisoryCompany' | 'SubcontractorsCompany' | 'SubcontractorsLeader' | 'ConstructionSectionAxisPos', string | null> {
    ProjectID: Id
    MajorTypeID: Id
    examinemake?: {
      FileNameNO?: string; CheckDate?: string | null; PhotoPerson?: string | null; xfile?: PhotoAnswer[] | null
    }[] | null
  }
  const entry = recordOf(await api.projectexaminedocumentsone<Answer>({ id }))
  const typeId = Number(entry.MajorTypeID)
  const items = await listItems(entry.ProjectID, typeId)
  return {
    ...newArchive(),
    typeId,
    building: entry.BuildingNO ?? '',
    floors: entry.FloorList ?? '',
    section: entry.ConstructionSection ?? '',
    axis: entry.ConstructionSectionAxisPos ?? '',
    builder: entry.ConstructionCompany ?? '',
    builderLeader: entry.ConstructionLeader ?? '',
    supervisor: entry.SupervisoryCompany ?? '',
    subcontractor: entry.SubcontractorsCompany ?? '',
    subcontractorLeader: entry.SubcontractorsLeader ?? '',
    items: {
      [typeId]: items.map((item, index) => {
        const document = entry.examinemake?.[index]
        if (!document) return item
        return {
          ...item,
          ...proposed(document.FileNameNO),
          isTicked: ticked.some(({ SubTypeName }) => SubTypeName === item.SubTypeName),
          date: (document.CheckDate ?? '').slice(0, 10),
          ...(item.NeedPhotoNum > 0 && { photographer: document.PhotoPerson ?? '', photos: (document.xfile ?? []).map(toPhoto) }),
        }
      }),
    },
  }
}

type ArchiveRecord = ReturnType<typeof toRecord>

/** No two documents share a number, also where somebody has typed it. */
async function checkNumbers({ proid, filenamebase, filenameno, is_check }: ArchiveRecord, own?: Id) {
  const archives = await glance(() => listArchives(proid)) ?? []
  const others = archives.filter(({ id }) => id !== own)
  const taken = new Set(others.flatMap(({ documents }) => documents.map(({ FileNameBase, FileNameNO }) => FileNameBase + FileNameNO)))
  const numbers = filenamebase.map((base, index) => base + filenameno[index]!)
  const double = numbers.find((number, index) => is_check[index] && taken.has(number))
  if (!double) return
  p.t(`资料编号${double}已存在`)
  throw new Error('Another document has this number')
}

export async function changeArchive(id: Id, record: ArchiveRecord) {
  await checkNumbers(record, id)
  return api.projectsaveexaminedocuments({ ...record, id })
}

export const addArchive = addOnce('归档', {
  toSend: toRecord,
  async send(sent) {
    await checkNumbers(sent)
    return api.projectaddexaminedocuments(sent)
  },
  list: ({ proid }) => listArchives(proid),
  /** Others archive in the same project. */
  async asSent({ id }, { proid, proname, axispos, filenameno, xfileids, is_check }) {
    const stored = toRecord(proid, proname, await readArchive(id))
    const isSame = stored.axispos === axispos && is_check.every((isTicked, index) =>
      !isTicked || (stored.filenameno[index] === filenameno[index] && stored.xfileids[index] === xfileids[index]))
    return isSame ? {} : undefined
  },
  showsEnough: true,
  change: ({ id }, sent) => changeArchive(id, sent),
})
