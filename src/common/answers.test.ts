import { expect, it } from 'vitest'
import { givenNumber, isSet } from './answers'
import { settleNothing } from './nothing'

it('reads nothing in whatever way the server writes it', () => {
  const answer = {
    data: [
      { ID: 1, username: null, children: null, file: '', remark: '0000-00-00 起', salary: null, EndTime: '0000-00-00 00:00:00', num: '0' },
      { ID: '2', is_del: '0', isUser: '1', holder_id: '0', children: [{ ID: 3, children: '' }], file: ['a.jpg'] },
    ],
  }
  settleNothing(answer)
  expect(answer.data).toStrictEqual([
    { ID: 1, username: '', remark: '0000-00-00 起', salary: null, EndTime: '', num: '0' },
    { ID: '2', is_del: 0, isUser: 1, holder_id: 0, children: [{ ID: 3 }], file: ['a.jpg'] },
  ])
})

it.each([['', undefined], [null, undefined], [undefined, undefined], ['无', undefined], ['0', 0], [0, 0], ['1.5', 1.5]])(
  'the number in %o is %o', (value, number) => expect(givenNumber(value)).toBe(number),
)

it.each([[1, true], ['1', true], [true, true], [0, false], ['0', false], ['', false], [null, false], [[], false], [{}, false]])(
  'a flag that is %o is set: %s', (flag, is) => expect(isSet(flag)).toBe(is),
)
