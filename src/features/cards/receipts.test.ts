import { expect, test } from 'vitest'
import { byMaterial, choiceOf, type Receipt } from './receipts'

const receipt = (about: Partial<Receipt>) =>
  ({ device_code: 'LG-01', materialmain_name: '水泥', company: '砾石', ...about }) as Receipt

test('one material is one group with sums to the cent, also of texts, wherever its parts stand', () => {
  const groups = byMaterial([
    receipt({ material_receipt_balance: 0.1, ticket_balance: '12.5吨' }),
    receipt({ materialmain_name: '河沙', material_receipt_balance: 3 }),
    receipt({ material_receipt_balance: '0.2', ticket_balance: '' }),
  ])
  expect(groups.map(({ rows, subtotal }) => [rows.length, subtotal!['收料(吨)'], subtotal!['小票数量(吨)']]))
    .toEqual([[2, '0.30', '12.50'], [1, '3.00', '0.00']])
})

test.each([
  ['none', []],
  ['none', [receipt({})]],
  ['merged', [receipt({ merge_level: '1' })]],
  ['alike', [receipt({}), receipt({ merge_level: 1 })]],
  ['different', [receipt({}), receipt({ company: '浏河' })]],
])('%s is what the chosen receipts are', (choice, chosen) => expect(choiceOf(chosen)).toBe(choice))
