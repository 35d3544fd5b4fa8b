import { expect, test } from 'vitest'
import { effectScope, nextTick, ref } from 'vue'
import { settled } from '@/kit/testPage'
import { useChoices } from './useChoices'

test('choices follow what they depend on, and an empty list is asked for again when it is opened', async () => {
  const project = ref(1)
  const asked: { project: number; answer: (names: string[]) => void; fail: () => void }[] = []
  const ask = () => {
    const chosen = project.value
    return new Promise<{ name: string }[]>((resolve, reject) => {
      asked.push({ project: chosen, answer: names => resolve(names.map(name => ({ name }))), fail: () => reject(new Error()) })
    })
  }
  const leaders = effectScope().run(() => useChoices(ask))!

  project.value = 2
  await nextTick()
  asked[1]!.fail()
  asked[0]!.answer(['of project 1'])
  await settled()
  expect(leaders.list).toEqual([])

  const opened = leaders.ready()
  await settled()
  expect(asked[2]!.project).toBe(2)
  asked[2]!.answer(['of project 2'])
  await opened
  expect(leaders.list).toEqual([{ name: 'of project 2' }])
  await leaders.ready()
  expect(asked).toHaveLength(3)
})
