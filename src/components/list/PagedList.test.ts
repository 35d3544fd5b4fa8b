import { expect, test } from 'vitest'
import { defineComponent, h, reactive, ref, shallowRef, type Component } from 'vue'
import { feedback } from '@/kit/feedback'
import { settled, showInPage } from '@/kit/testPage'
import { goBack, openAddress, thisPage } from '@/kit/pages'
import { provideTabMemory } from '../layout/tabMemory'
import PagedList from './PagedList.vue'

interface Ask {
  tab: string
  pagenum: number
  pagesize: number
  answer: (rows: string[], count?: number) => Promise<unknown>
  fail: () => Promise<unknown>
}

/** Shows a list whose pages the test answers. */
async function showList(reloads?: 'saved') {
  const asks: Ask[] = []
  const query = reactive({ tab: 'open' })
  type Question = Pick<Ask, 'tab' | 'pagenum' | 'pagesize'>
  const ask = (question: Question) => new Promise<{ rows: string[]; count?: number }>((resolve, reject) => {
    asks.push({
      ...question,
      answer: (rows, count) => (resolve({ rows, count }), settled()),
      fail: () => (reject(new Error()), settled()),
    })
  })
  const drawn = { default: ({ row }: { row: string | { id: string } }) => h('b', typeof row === 'string' ? row : row.id) }
  const exposed = shallowRef<{ drop: (done: string[]) => void }>()
  /** The list stands in the first one. */
  const tab = ref(0)
  const kind = ref(0)
  const list = await showInPage(defineComponent(() => {
    provideTabMemory(tab)
    return () => tab.value === 0 && h(PagedList as Component, {
      key: kind.value, ref: exposed, ask, query: { ...query }, pagesize: 2, reloads, empty: '暂无项目',
    }, drawn)
  }))
  const rows = () => [...list.querySelectorAll('b')].map(row => row.textContent).join()
  return { asks, query, list, rows, exposed, tab, kind }
}

test('another tab empties the list, drops the late answer of the one before, and offers to try again', async () => {
  const { asks, query, list, rows } = await showList()
  await asks[0]!.answer(['a', 'b'])
  query.tab = 'done'
  await settled()
  query.tab = 'all'
  await settled()
  expect(rows()).toBe('')
  await asks[2]!.fail()
  await asks[1]!.answer(['late'])
  expect(rows()).toBe('')
  list.querySelector<HTMLElement>('.van-button')!.click()
  await asks[3]!.answer([])
  expect([asks[3]!.tab, list.querySelector('.content')!.textContent]).toEqual(['all', '暂无项目'])
})

test('more comes while the screen has room, and a row that moved on stands once', async () => {
  HTMLElement.prototype.getClientRects = () => [{}] as never
  const { asks, rows } = await showList()
  await asks[0]!.answer(['a', 'b'], 4)
  await asks[1]!.answer(['b', 'c'], 4)
  await asks[2]!.answer([], 4)
  expect(rows()).toBe('a,b,c')
})

test('a whole list with the count of something else is asked for no more than twice by itself', async () => {
  HTMLElement.prototype.getClientRects = () => [{}] as never
  const { asks, rows } = await showList()
  await asks[0]!.answer(['a'], 5)
  await asks[1]!.answer(['a'], 5)
  expect([rows(), asks.length]).toEqual(['a', 2])
})

test('whoever comes back uses the rows that stand, while one question renews them all', async () => {
  HTMLElement.prototype.getClientRects = () => [{}] as never
  const { asks, rows } = await showList()
  await asks[0]!.answer(['a', 'b'], 3)
  await asks[1]!.answer(['c'], 3)
  await openAddress('/pages/other')
  await goBack()
  expect([rows(), feedback.overlay.value]).toEqual(['a,b,c', undefined])
  expect(asks.slice(2)).toMatchObject([{ pagenum: 1, pagesize: 4 }])
  // Somebody has added two meanwhile, so that the fourth row isn't the last.
  await asks[2]!.answer(['new', 'a', 'b', 'c'], 5)
  await asks[3]!.answer(['d'], 5)
  expect([asks[3]!.pagenum, rows()]).toEqual([3, 'new,a,b,c,d'])
})

test('a row that new ones have pushed to the next page stays, for somebody may be deciding about it', async () => {
  const { asks, rows } = await showList()
  const named = (...ids: string[]) => ids.map(id => ({ id })) as never
  await asks[0]!.answer(named('b', 'a'), 2)
  thisPage().isOutdated()
  await asks[1]!.answer(named('c', 'b'), 3)
  expect(rows()).toBe('b,a')
  await asks[2]!.answer(named('c', 'b', 'a'), 3)
  expect([asks[2]!.pagesize, rows()]).toEqual([3, 'c,b,a'])
  // So many have come that none of them is on the first page.
  thisPage().isOutdated()
  await asks[3]!.answer(named('g', 'f', 'e', 'd'), 8)
  await asks[4]!.answer(named('g', 'f', 'e', 'd', 'c', 'b', 'a', 'z'), 8)
  expect([asks[4]!.pagesize, rows()]).toEqual([8, 'g,f,e,d,c,b,a,z'])
  // Where another follows, or the list ends, it is gone.
  thisPage().isOutdated()
  await asks[5]!.answer(named('g', 'f', 'e', 'd', 'c', 'b', 'y', 'x'), 9)
  expect(rows()).toBe('g,f,e,d,c,b,y,x')
  thisPage().isOutdated()
  await asks.at(-1)!.answer(named('g'), 1)
  expect(rows()).toBe('g')
})

test('whoever comes back to an empty list can use the page at once', async () => {
  const { asks } = await showList()
  await asks[0]!.answer([])
  await openAddress('/pages/other')
  await goBack()
  expect([asks.length, feedback.overlay.value]).toEqual([2, undefined])
})

test('what has been dealt with goes, and the rest stays, also when the answer gets lost', async () => {
  const { asks, rows, list, exposed } = await showList()
  await asks[0]!.answer(['a', 'b'])
  thisPage().isOutdated()
  exposed.value!.drop(['a'])
  await asks[1]!.fail()
  expect(rows()).toBe('b')
  // Nobody knows yet whether others wait.
  thisPage().isOutdated()
  exposed.value!.drop(['b'])
  await asks[2]!.fail()
  expect(list.textContent).not.toContain('暂无项目')
})

test('a list that follows what is saved loads again only then', async () => {
  const { asks } = await showList('saved')
  await asks[0]!.answer(['a'])
  await openAddress('/pages/other')
  await goBack()
  expect(asks).toHaveLength(1)
  await openAddress('/pages/other')
  thisPage().hasSaved()
  await goBack()
  expect(asks).toHaveLength(2)
})

test('whoever comes back to its tab finds the list as it stood, but not that of another kind or question', async () => {
  const { asks, query, rows, tab, kind } = await showList()
  const show = (other: number) => (tab.value = other, settled())
  await asks[0]!.answer(['a', 'b'])
  await show(1)
  await show(0)
  expect([rows(), feedback.overlay.value, asks.length]).toEqual(['a,b', undefined, 2])
  kind.value = 1
  await settled()
  expect(rows()).toBe('')
  await asks[2]!.answer(['c'])
  await show(1)
  query.tab = 'searched'
  await show(0)
  expect([rows(), asks.length]).toEqual(['', 4])
})
