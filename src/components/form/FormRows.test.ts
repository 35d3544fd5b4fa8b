import { expect, test } from 'vitest'
import { h, ref, type Component } from 'vue'
import { feedback } from '@/kit/feedback'
import { settled, showInPage } from '@/kit/testPage'
import FormRows from './FormRows.vue'

test('a stored row goes once the server has deleted it, and what is typed stays with the other rows', async () => {
  const rows = ref([{ id: 7 }, { id: 8 }, { id: 0 }])
  const erased: { id: number; end: (isDone: boolean) => void }[] = []
  const erase = ({ id }: { id: number }) => new Promise<void>((resolve, reject) => {
    erased.push({ id, end: isDone => (isDone ? resolve() : reject(new Error())) })
  })
  const page = await showInPage(() => h(FormRows as Component, {
    'modelValue': rows.value,
    'onUpdate:modelValue': (now: typeof rows.value) => { rows.value = now },
    'title': '合同',
    'question': ({ id }: { id: number }) => (id ? '确认要删除吗？' : undefined),
    'begin': () => ({ id: 0 }),
    erase,
  }, { default: () => h('input') }))
  const cards = () => [...page.querySelectorAll('.card')]
  const ids = () => rows.value.map(({ id }) => id)
  const press = async (card: Element) => {
    card.querySelector<HTMLElement>('.van-button')!.click()
    await settled()
  }
  expect(cards()[0]!.querySelector('.van-button')).toBeNull()
  cards()[2]!.querySelector('input')!.value = '120'

  await press(cards()[1]!)
  feedback.modals.value[0]!.answer(true)
  await settled()
  expect([erased[0]!.id, ids()]).toEqual([8, [7, 8, 0]])
  erased[0]!.end(true)
  await settled()
  expect(ids()).toEqual([7, 0])
  expect([cards()[1]!.querySelector('input')!.value, cards()[1]!.querySelector('h2')!.textContent]).toEqual(['120', '合同2'])

  await press(cards()[1]!)
  expect([erased.length, ids()]).toEqual([1, [7]])
})
