import { expect, test } from 'vitest'
import { askModal, cancelQuestion, chooseAction, feedback, followPages, showOverlay } from './feedback'

const pages = (...keys: number[]) => followPages(keys.map(key => ({ key })))
const shown = () => feedback.modals.value.map(({ title }) => title)

test('the overlay stands for each work until that very work is done', () => {
  const first = showOverlay('正在保存...')
  const second = showOverlay()
  second()
  second()
  expect(feedback.overlay.value).toBe('正在保存...')
  first()
  expect(feedback.overlay.value).toBeUndefined()
})

test('the overlay makes way for what is asked meanwhile', async () => {
  const done = showOverlay()
  const asked = askModal({ title: '权限说明' })
  expect(feedback.overlay.value).toBeUndefined()
  cancelQuestion()
  await asked
  expect(feedback.overlay.value).toBe('加载中...')
  done()
})

test('what a page waits for or asks is seen on that page only, and goes with it', async () => {
  pages(1)
  const asked = askModal({ title: '删除？' })
  const chosen = chooseAction(['移出'])
  void askModal({ title: '发现新版本', outlivesPages: true })
  showOverlay()

  pages(1, 2)
  expect([shown(), feedback.sheet.value, feedback.overlay.value]).toEqual([['发现新版本'], undefined, undefined])
  pages(1)
  expect(shown()).toEqual(['删除？', '发现新版本'])
  expect(feedback.overlay.value).toBe('加载中...')
  pages(3)
  expect(await asked).toBe(false)
  await expect(chosen).rejects.toThrow()
  expect(shown()).toEqual(['发现新版本'])
})
