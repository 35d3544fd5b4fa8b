import { Field } from 'vant'
import { expect, it } from 'vitest'
import { createApp, h, ref } from 'vue'
import { readPlainNumbers } from './plainNumbers'

readPlainNumbers()

it.each(['１２。５', '12。5', '12.5'])('a field for numbers takes %s as 12.5', typed => {
  const model = ref('')
  const app = createApp(() => h(Field, {
    type: 'number', modelValue: model.value, 'onUpdate:modelValue': (value: string | number) => { model.value = String(value) },
  }))
  const place = document.body.appendChild(document.createElement('div'))
  app.mount(place)
  const input = place.querySelector('input')!
  input.value = typed
  input.dispatchEvent(new Event('input', { bubbles: true }))
  expect(model.value).toBe('12.5')
  app.unmount()
})

it('a plain field hears of its number again once the keyboard has finished it', () => {
  const input = Object.assign(document.createElement('input'), { inputMode: 'decimal', value: '12。5' })
  document.body.append(input)
  let heard = ''
  input.addEventListener('input', () => { heard = input.value })
  input.dispatchEvent(new Event('compositionend', { bubbles: true }))
  expect(heard).toBe('12.5')
})
