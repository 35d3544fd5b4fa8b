import { expect, it, vi } from 'vitest'
import { openFile } from '@/kit/files'
import { onShow } from '@/kit/pages'
import { useSpreadsheets } from './useSpreadsheets'

vi.mock('@/common/api', () => ({ api: { excelExaminedocuments: async () => {} } }))
vi.mock('@/common/busy', () => ({ busy: (work: unknown) => work }))
vi.mock('@/common/exports', async original => ({
  ...await original<object>(), downloadUrl: (_: string, { id }: { id: number }) => `${id}.xlsx`, fetchFile: async (url: string) => url,
}))
vi.mock('@/common/timing', async original => ({ ...await original<object>(), wait: async () => {} }))
vi.mock('@/kit/device', async original => ({ ...await original<object>(), onPhone: () => true }))
vi.mock('@/kit/feedback')
vi.mock('@/kit/files', async original => ({ ...await original<object>(), openFile: vi.fn(), saveFile: async (path: string) => path }))
vi.mock('@/kit/pages', async original => ({ ...await original<object>(), onShow: vi.fn() }))

it('opens a file at each return, and what is left of a list only until it is exported again', async () => {
  const exportSheets = useSpreadsheets()
  const comeBack = vi.mocked(onShow).mock.calls[0]![0]
  await exportSheets([1, 2, 3], 'history')
  await comeBack()
  await exportSheets([4, 5], 0)
  await exportSheets([6, 7], 'history')
  for (let time = 0; time < 4; time++) await comeBack()
  expect(vi.mocked(openFile).mock.calls.flat()).toEqual(['1.xlsx', '2.xlsx', '4.xlsx', '6.xlsx', '7.xlsx', '5.xlsx'])
})
