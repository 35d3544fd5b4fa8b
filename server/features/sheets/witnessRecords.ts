import { post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, TIME } from '../../state'
import { fileUrls } from '../account/files'
import { mustAccept, projectSeen } from '../project/projectFiles'
import { filledIn, print, recordOf, show } from './records'

/** Records of what somebody had to witness before a form holds. */
export const witnessRecords: Feature = {
  operations: [
    post('v3/app/projectAcceptanceData/witnessRecord', call => {
      const { state, params } = call
      const record = one(state.formRecords, params.number('project_acceptance_data_id'))
      projectSeen(call, record.projectId)
      return one(state.formDocuments, record.documentId).witnessed?.map(({ name }, index) => {
        const done = record.witnessed[index]
        return {
          name,
          time: done?.at ?? '',
          is_generated: done ? 1 : 0,
          excel_file: done ? fileUrls(state, [done.fileId])[0] : '',
          project_acceptance_data_id: record.id,
          witness_record_index: index,
        }
      })
    }),
    post('v3/app/acceptanceDocument/witnessRecordExcelData', call => {
      const { document, sheets } = witnessed(call)
      return show(call, document, sheets)
    }),
    post('v3/app/acceptanceDocument/storeWitnessRecordExcelData', async call => {
      mustAccept(call)
      const { state } = call
      const { record, index, sheets } = witnessed(call)
      const content = filledIn(call, sheets)
      record.witnessed[index] = { at: state.now().format(TIME), content, fileId: await print(state, sheets, content) }
    }),
  ],
}

function witnessed(call: MemberCall) {
  const record = recordOf(call)
  if (!record) throw new Refusal('缺少参数 project_acceptance_data_id')
  const document = one(call.state.formDocuments, record.documentId)
  const index = call.params.number('witness_record_index')
  const found = document.witnessed?.[index]
  if (!found) throw new Refusal('见证记录不存在')
  return { record, document, index, sheets: found.sheets }
}
