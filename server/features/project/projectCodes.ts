/** The code tables of projects: what their forms offer to choose from. */

export type UnitKey = 'firm_a' | 'firm_b' | 'firm_supervision' | 'firm_build'

/**
 * A part that a company can take in a project. Firms point to it by `kindId`, and requests send
 * the same number as `type`.
 */
export interface UnitKind {
  id: number
  name: string
  key: UnitKey
  /** Whose people are named for it: the first are those who lead the project for this unit. */
  jobs: { id: number; name: string; isRequired: boolean }[]
  /** What the user's own company must say when it takes this part. */
  specialties: 'none' | 'chosen' | 'all'
}

/**
 * The firms feature spells out the ids 1 to 4, so they can't be changed here alone. Job ids begin
 * with the id of their unit: 21 to 23 belong to unit 2.
 */
export const unitKinds: UnitKind[] = [
  { id: 1, name: '建设单位', key: 'firm_a', jobs: [{ id: 11, name: '项目负责人', isRequired: false }], specialties: 'none' },
  {
    id: 2,
    name: '施工单位',
    key: 'firm_b',
    jobs: [
      { id: 21, name: '项目负责人', isRequired: true },
      { id: 22, name: '技术负责人', isRequired: false },
      { id: 23, name: '质量员', isRequired: false },
    ],
    specialties: 'all',
  },
  { id: 3, name: '监理单位', key: 'firm_supervision', jobs: [{ id: 31, name: '总监理工程师', isRequired: false }], specialties: 'none' },
  { id: 4, name: '分包单位', key: 'firm_build', jobs: [{ id: 41, name: '项目负责人', isRequired: true }], specialties: 'chosen' },
]

/**
 * Ids of specifications are shared between regions: 2 is the same national standard in both.
 */
export const regions = [
  { id: 310000, name: '上海市', acceptance_specification: [{ id: 1, name: '上海市建筑工程资料管理标准' }, { id: 2, name: '国家验收统一标准' }] },
  { id: 320000, name: '江苏省', acceptance_specification: [{ id: 2, name: '国家验收统一标准' }, { id: 3, name: '江苏省工程资料管理规程' }] },
]

/**
 * Ids follow the order, from 401 to 404, so a new label belongs at the end if the others are to
 * keep theirs.
 */
export const specialties = ['土建', '给排水及采暖', '建筑电气', '通风与空调'].map((label, index) => ({ id: 401 + index, label }))

/** One level of the tree into which a building is divided. */
export interface Level {
  name: string
  /**
   * Ties the level to the field of the same `ename`, which `fieldsOf` looks up for levels below
   * the first.
   */
  ename: string
  /**
   * Put after the number when a node is shown, except that 楼号 and 楼层 have wordings of their own.
   */
  unit: string
  /**
   * Counts from 1 without gaps, since a child's level is its parent's plus one.
   */
  level: number
}

export interface BodyField {
  id: number
  name: string
  ename: string
  /**
   * 1 if the form is refused without it, otherwise 0.
   */
  is_require: number
  placeholder: string
  tag: string[]
}

/**
 * The field of the first level must come first in `fields`, because its `tag` is reused for the
 * deeper levels.
 */
export interface BodyCategory {
  id: number
  name: string
  levels: Level[]
  /** From which a whole tree is made. */
  fields: BodyField[]
}

/**
 * Hints for fields that take lists and ranges; plain counts go without them.
 */
const numbers = ['多个用“，”隔开，连续的用“-”连接', '例如：1-3，5']
const field = (id: number, name: string, ename: string, is_require: number, placeholder: string, tag: string[] = []): BodyField =>
  ({ id, name, ename, is_require, placeholder, tag })

/**
 * `underground` has a field but no level: its count turns into floors with negative values.
 */
const buildings: BodyCategory = {
  id: 51,
  name: '楼号',
  levels: [
    { name: '楼号', ename: 'building', unit: '楼号', level: 1 },
    { name: '楼层', ename: 'floor', unit: '楼层', level: 2 },
    { name: '施工段', ename: 'section', unit: '施工段', level: 3 },
  ],
  fields: [
    field(511, '楼号', 'building', 1, '例如：1-3，5', numbers),
    field(512, '地上层数', 'floor', 1, '例如：18'),
    field(513, '地下层数', 'underground', 0, '例如：2'),
    field(514, '每层施工段数', 'section', 0, '例如：2'),
  ],
}

/**
 * Reuses the enames `building` and `floor`, so the same code grows both kinds of tree. A stretch
 * typed with 6 gets the parts 1 to 6 at level 2, and nothing is grown below them.
 */
const stretches: BodyCategory = {
  id: 52,
  name: '区段',
  levels: [
    { name: '区段', ename: 'building', unit: '区段', level: 1 },
    { name: '施工段', ename: 'floor', unit: '施工段', level: 2 },
  ],
  fields: [field(521, '区段', 'building', 1, '例如：1-4', numbers), field(522, '每区段施工段数', 'floor', 1, '例如：6')],
}

export const bodyCategories = [buildings, stretches]

/**
 * Reads the ids of the two tables above, which therefore have to be declared before it.
 */
export const projectCategories = [
  { id: 61, name: '房屋建筑工程', bodyId: buildings.id },
  { id: 62, name: '市政管廊工程', bodyId: stretches.id },
]

/** Divisions, sub-divisions and sub-items of what is built. */
export const partCategories = [
  {
    id: 701,
    label: '地基与基础',
    children: [
      { id: 711, label: '基坑支护', children: [{ id: 721, label: '灌注桩排桩围护墙' }, { id: 722, label: '内支撑' }] },
      { id: 712, label: '基础', children: [{ id: 723, label: '筏形与箱形基础' }] },
    ],
  },
  {
    id: 702,
    label: '主体结构',
    children: [{ id: 713, label: '混凝土结构', children: [{ id: 724, label: '模板' }, { id: 725, label: '钢筋' }, { id: 726, label: '混凝土' }] }],
  },
]

/** What a new project type can start from. */
export const typeTemplates = [
  {
    id: 801,
    name: '桩基工程',
    attr: [{ attr_name: '钻孔灌注桩' }, { attr_name: '预制管桩' }],
    project_process: [
      { name: '成孔', attr_values: [{ name: '孔深', is_photo_accept: 1 }, { name: '孔径', is_photo_accept: 0 }] },
      { name: '钢筋笼', attr_values: [{ name: '焊接', is_photo_accept: 1 }] },
    ],
  },
]
/**
 * Wraps each name in the shape that `attr` has in the templates.
 */
export const commonSpecifications = ['钻孔灌注桩', '三轴搅拌桩', '高压旋喷桩'].map(attr_name => ({ attr_name }))
