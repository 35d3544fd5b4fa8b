/** How pay is reckoned, by the server's numbers. */
const salaryTypes = ['月薪', '日薪', '时薪', '年薪']
export const salaryTypeName = (type: unknown, other = '年薪') => salaryTypes[Number(type)] ?? other

export const salaryGroups = salaryTypes.map((name, id) => ({ id, name }))
/** In the order in which forms offer them. */
export const salaryChoices = [2, 1, 0, 3].map(id => salaryGroups[id]!)

/** Only people who are paid by the month or year get any. */
export const hasAllowances = (type: unknown) => [0, 3].includes(Number(type))
export const isHourly = (type: unknown) => Number(type) === 2

/** Wages call a refusal -1, all other requests 2. */
export const requestStatusOf = (status: unknown) => ({ '1': 1, '-1': 2 })[String(status)] ?? 0
/** What a card says while nobody has decided. */
export const stamps = { 0: '审批处理中...' }
/** What the tabs of an approver ask for. */
export const statusOfTab = (tab: number) => [0, 1, -1][tab]

/** As `decide` sends it. */
export const answerOf = ({ isAgreed, remark }: { isAgreed: boolean; remark: string }) => ({ status: isAgreed ? 1 : -1, remark })
