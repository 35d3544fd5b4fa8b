import { expect, test } from 'vitest'
import { effectScope, nextTick, ref } from 'vue'
import { settled } from '@/kit/testPage'
import { useChoices } from './useChoices'

test('choices follow what they depend on, and a list that did not come is asked for again when it is opened', async () => {
  const project = ref(1)
  const asked: { project: number; answer: (names: string[]) => void; fail: () => void }[] = []
  const ask = () => {
    const chosen = project.value
    return new Promise<{ name: string }[]>((resolve, reject) => {
      asked.push({ project: chosen, answer: names => resolve(names.map(name => ({ name }))), fail: () => reject(new Error()) })
    })
  }
  const lists: unknown[] = []
  const leaders = effectScope().run(() => useChoices(ask, list => lists.push(list)))!

  project.value = 2
  await nextTick()
  asked[1]!.fail()
  asked[0]!.answer(['of project 1'])
  await settled()
  expect(leaders.list).toEqual([])

  const refused = leaders.ready()
  await settled()
  asked[2]!.fail()
  expect(await refused).toBe(false)

  const opened = leaders.ready()
  await settled()
  expect(asked[3]!.project).toBe(2)
  asked[3]!.answer(['of project 2'])
  expect(await opened).toBe(true)
  expect(leaders.list).toEqual([{ name: 'of project 2' }])
  expect(lists).toEqual([leaders.list])
  await leaders.ready()
  expect(asked).toHaveLength(4)
})
