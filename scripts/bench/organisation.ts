/*
 * Fills the server with a large company, then measures how long the page of its structure stands
 * still while somebody uses it. `hire` has to come first, and what it adds stays in the server's
 * state. Each run signs in on a new phone and starts at a small project, so the large tree loads
 * only when the company's tab is tapped. That tap is the first thing measured and the preparation
 * for the other three.
 */
import type { Page } from '@playwright/test'
import { accounts } from '../../server/accounts'
import { addNode, topNode } from '../../server/features/organisation/organisation'
import { takePlace, type User } from '../../server/features/account/people'
import { signIn, type Server } from '../../tests/signIn'
import { median, milliseconds, openPhone, watchFrames, type Bench, type Figure } from './phone'

const RUNS = 5

export async function organisation({ browser, server, app }: Bench): Promise<Figure[]> {
  hire(server)
  const start = `/pages/person/structurev2/structure?project_id=${server.state.projects[0]!.id}`

  /** The longest frame while something happens on the page, which before that shows a small project. */
  async function measure(before: (page: Page) => Promise<unknown>, act: (page: Page) => Promise<unknown>) {
    const results = []
    for (let run = 0; run < RUNS; run++) {
      const { page, close } = await openPhone(browser, 1)
      await signIn(page, server, app, accounts.administrator, start)
      // Once the small tree is there, the start of the page no longer counts among the watched
      // frames.
      await page.getByRole('treeitem').first().waitFor()
      await before(page)
      const { longest } = await watchFrames(page, () => act(page))
      results.push(longest)
      await close()
    }
    return milliseconds(median(results))
  }

  const showCompany = async (page: Page) => {
    await page.getByRole('tab', { name: '公司组织架构' }).click()
    // The first person hired, in the first department. No other name contains this text, so one
    // match is certain.
    await page.getByText('员工0-0').waitFor()
  }
  const search = async (page: Page) => {
    await page.getByPlaceholder('搜索成员、部门').fill('员工77-7')
    // The text also fits 员工77-70 to 员工77-79, eleven people in all, and waiting for several matches
    // at once would fail. Hence `first`.
    await page.getByText('员工77-7').first().waitFor()
  }
  const fold = async (page: Page) => {
    await page.getByRole('button', { name: '收起' }).first().click()
    // Folding is over when the people of the branch have left the document.
    await page.getByText('员工0-0').waitFor({ state: 'detached' })
  }
  return [
    { name: 'the longest frame while its tree comes', value: await measure(async () => {}, showCompany), aim: '≤ 100 ms' },
    { name: 'while somebody is searched by name', value: await measure(showCompany, search), aim: '≤ 50 ms' },
    { name: 'while a branch is folded', value: await measure(showCompany, fold), aim: '≤ 50 ms' },
    { name: 'while somebody is selected', value: await measure(showCompany, page => page.getByText('员工0-0').click()), aim: '≤ 50 ms' },
  ]
}

/**
 * Writes straight into the state, as thousands of requests would take far longer. A second call
 * would add the same names once more.
 */
function hire({ state }: Server) {
  const { id: companyId } = state.companies[0]!
  const company = topNode(state, companyId)!
  // 99 departments of 100 people make 9,900.
  for (let number = 0; number < 99; number++) {
    const department = addNode(state, company, `部门${number}`, { sort: number + 1 })
    for (let person = 0; person < 100; person++) {
      const user = { phone: '', password: '', name: `员工${number}-${person}`, sex: 0, idNumber: '', birthDate: '' }
      const job = { projectId: 0, nodeId: department.id, position: '', role: 36, rank: 0 } as const
      takePlace(state, state.add<User>(state.users, user), companyId, job)
    }
  }
}
