import { expect, it, vi } from 'vitest'
import { chooseFiles } from './chooseFiles'

const touchPage = () => document.body.dispatchEvent(new Event('pointerdown', { bubbles: true }))

async function choose() {
  vi.useFakeTimers()
  const choice = chooseFiles({ accept: 'image/*', many: true })
  await Promise.resolve()
  return { choice, input: document.querySelector('input')! }
}

it.each([
  ['says so', (input: HTMLInputElement) => input.dispatchEvent(new Event('cancel'))],
  ['only lets the page be touched again', touchPage],
])('tells of a cancel when the web view %s', async (_, leave) => {
  const { choice, input } = await choose()
  leave(input)
  vi.runAllTimers()
  await expect(choice).rejects.toMatchObject({ errMsg: expect.stringContaining('cancel') })
  expect(document.querySelector('input')).toBeNull()
})

it('takes photos also when the page is touched before the phone has handed them over', async () => {
  const { choice, input } = await choose()
  touchPage()
  vi.advanceTimersByTime(1000)
  const photos = [new File(['1'], '1.jpg')]
  Object.defineProperty(input, 'files', { value: photos })
  input.dispatchEvent(new Event('change'))
  await expect(choice).resolves.toEqual(photos)
})
