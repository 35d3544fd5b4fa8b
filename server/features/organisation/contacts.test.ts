// @vitest-environment node
import { expect, test } from 'vitest'
import { createStandIn } from '../../app'

test('reads the contacts files of phones old and new', async () => {
  const file = [
    'BEGIN:VCARD', 'VERSION:2.1', 'N;CHARSET=UTF-8;ENCODING=QUOTED-PRINTABLE:=E7=8E=8B;=E5=B7=A5=', '=E9=95=BF;;;',
    'PHOTO;ENCODING=BASE64;JPEG:/9j/4AAQ', ' SkZJRg==', 'TEL;CELL:138-0000-0011', 'TEL;HOME:021 5950 0000', 'END:VCARD',
    'BEGIN:VCARD', 'VERSION:3.0', 'FN:张三', 'item1.TEL;type=CELL:+8613800000012', 'END:VCARD', '',
  ].join('\r\n')
  const form = new FormData()
  form.set('file', new File([file], 'contacts.vcf', { type: 'text/vcard' }))
  const response = await createStandIn().fetch(new Request('http://localhost/api/xfile/vcfContactParser', { method: 'POST', body: form }))
  expect((await response.json()).data).toEqual([
    { name: '王工长', phones: [{ number: '13800000011' }, { number: '02159500000' }] },
    { name: '张三', phones: [{ number: '+8613800000012' }] },
  ])
})
