import { api } from '@/common/api'
import { downloadUrl, saveExport } from '@/common/exports'
import { chooseAction } from '@/kit/feedback'

/** The forms that a sheet of team sign-ins can take. */
const exportTemplates = { team: '施工队考勤模板', project: '项目考勤模板', company: '公司考勤模板' }

/** Lets the user choose a form, and opens the sheet in it. */
export async function exportSheet(question: object) {
  const choice = await chooseAction(Object.values(exportTemplates))
  const address = downloadUrl(api.teamSignExport(), { ...question, template: Object.keys(exportTemplates)[choice] })
  await saveExport(address, 800, { failed: '导出失败，请重试', refused: '导出失败，请确认有查看权限' })
}
