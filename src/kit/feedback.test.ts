import { expect, test } from 'vitest'
import { askModal, dropQuestions, feedback, hideOverlay, showOverlay } from './feedback'

test('the overlay goes with the last work that it stands for', () => {
  const leftBehind = showOverlay()
  hideOverlay()
  const first = showOverlay()
  const second = showOverlay()
  leftBehind()
  first()
  expect(feedback.overlay).not.toBeNull()
  second()
  expect(feedback.overlay).toBeNull()
})

test("a closed page's questions go with it, the app's own stay", async () => {
  const asked = askModal({ title: '删除？' })
  void askModal({ title: '发现新版本', outlivesPages: true })
  dropQuestions()
  expect(await asked).toBe(false)
  expect(feedback.modals.map(modal => modal.title)).toEqual(['发现新版本'])
})
