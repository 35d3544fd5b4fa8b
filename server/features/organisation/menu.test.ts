// @vitest-environment node
import { expect, test } from 'vitest'
import { accounts } from '../../accounts'
import { createStandIn } from '../../app'

test('a worker who sees a project neither reads nor changes what its manager records there', async () => {
  const standIn = createStandIn()
  const { formDocuments, communications, projects } = standIn.state
  const place = { project_id: projects[0]!.id, acceptance_document_id: formDocuments[0]!.id }
  const talk = communications[0]!.id
  // The ids come from rows that exist, so the refusal is about the worker's rights and not about
  // something that can't be found.
  for (const [path, params] of [
    ['v2/projectConstruct/list', {}],
    [`v2/projectConstruct/update/${talk}`, { records: [] }],
    [`v2/projectConstruct/destroy/${communications[0]!.entries[0]!.id}`, { project_construct_id: talk }],
    ['v3/app/acceptanceDocument/storeExcelData', place],
    ['v2/app/projectTaskReport/employUpReport', place],
    ['project/saveexaminedocuments', place],
  ] as const) {
    // The path is handed to `expect` as its message, so a failure names the call that got through.
    expect(await standIn.as(accounts.worker.phone).post(path, params), path).toMatchObject({ message: '您没有使用该功能的权限' })
  }
  // The update and destroy calls both aimed at this talk, which still has its two entries.
  expect(communications[0]!.entries).toHaveLength(2)
  // The manager gets an answer from the same path, so it works for whoever has the function.
  expect(await standIn.as(accounts.manager.phone).post('v2/projectConstruct/list')).toMatchObject({ status: 1000 })
})
