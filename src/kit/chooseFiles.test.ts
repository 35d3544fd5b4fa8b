import { expect, it } from 'vitest'
import { chooseFiles } from './chooseFiles'

it.each([
  ['says so', () => document.querySelector('input')!.dispatchEvent(new Event('cancel'))],
  ['only lets the page be touched again', () => document.body.dispatchEvent(new Event('pointerdown', { bubbles: true }))],
])('tells of a cancel when the web view %s', async (_, leave) => {
  const choice = chooseFiles({ accept: 'image/*' })
  await Promise.resolve()
  leave()
  await expect(choice).rejects.toMatchObject({ errMsg: expect.stringContaining('cancel') })
  expect(document.querySelector('input')).toBeNull()
})
