import { expect, test } from 'vitest'
import { defineComponent, h, reactive, type Component } from 'vue'
import { settled, showInPage } from '@/kit/testPage'
import { goBack, openAddress, thisPage } from '@/kit/pages'
import PagedList from './PagedList.vue'

interface Ask {
  tab: string
  pagenum: number
  answer: (rows: string[], count?: number) => Promise<unknown>
  fail: () => Promise<unknown>
}

/** Shows a list whose pages the test answers. */
async function showList(reloads?: 'saved') {
  const asks: Ask[] = []
  const query = reactive({ tab: 'open' })
  const ask = ({ tab, pagenum }: { tab: string; pagenum: number }) => new Promise<{ rows: string[]; count?: number }>((resolve, reject) => {
    asks.push({
      tab,
      pagenum,
      answer: (rows, count) => (resolve({ rows, count }), settled()),
      fail: () => (reject(new Error()), settled()),
    })
  })
  const drawn = { default: ({ row }: { row: string }) => h('b', row) }
  const list = await showInPage(defineComponent(() => () =>
    h(PagedList as Component, { ask, query: { ...query }, pagesize: 2, reloads, empty: '暂无项目' }, drawn)))
  const rows = () => [...list.querySelectorAll('b')].map(row => row.textContent).join()
  return { asks, query, list, rows }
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

test('more comes while the screen has room, a row that moved on stands once, and all pages are there again', async () => {
  HTMLElement.prototype.getClientRects = () => [{}] as never
  const { asks, rows } = await showList()
  await asks[0]!.answer(['a', 'b'], 4)
  await asks[1]!.answer(['b', 'c'], 4)
  await asks[2]!.answer([], 4)
  expect(rows()).toBe('a,b,c')
  await openAddress('/pages/other')
  await goBack()
  expect(asks.slice(3).map(({ pagenum }) => pagenum)).toEqual([1, 2, 3])
  await Promise.all(asks.slice(3).map(({ answer, pagenum }) => answer([`new ${pagenum}`], 3)))
  expect(rows()).toBe('new 1,new 2,new 3')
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
