import { createApp, h, nextTick, reactive } from 'vue'
import { expect, it, vi } from 'vitest'
import SafeHtml from './SafeHtml.vue'
import TextEditor from './TextEditor.vue'
// The editor fetches it when it opens, which on a busy computer takes longer than a test waits.
import { openRichText } from './richText'

// It needs a real browser, where a journey tests it.
vi.mock('@/common/safeHtml', () => ({
  safeHtml: (html: string) => html,
  harmlessPage: (html: string) => new DOMParser().parseFromString(html, 'text/html').body,
  addressInText: (path: string) => `https://example.com${path}`,
}))

/** A page that stores what the editor reports, and hands it back. */
async function openForm(html: string) {
  const form = reactive({ html, text: '' })
  const render = () => h(TextEditor, { ref: 'editor', value: form.html, onGetContents: contents => Object.assign(form, contents) })
  const place = document.createElement('div')
  const page = createApp({ render }).component('SafeHtml', SafeHtml).mount(place)
  const shown = await vi.waitUntil(() => place.querySelector('[role=textbox]'))
  return { form, shown, editor: page.$refs.editor as InstanceType<typeof TextEditor> }
}

it('reports each change, and leaves alone what nobody has touched', async () => {
  vi.setSystemTime('2026-01-01')
  const { form, shown, editor } = await openForm('<p class="lead"><b>开工：</b></p><p><br></p>')
  const line = shown.firstChild
  editor.insertDate()
  await nextTick()
  expect(form.html).toBe('<p class="lead"><b>开工：</b></p><p>2026年1月1日</p>')
  expect(shown.firstChild).toBe(line)
})

const notice = [
  '<h2 style="text-align: center;">混凝土浇筑通知</h2>',
  '<p style="text-indent: 2em;">浇筑 10<sup>3</sup> m²，',
  '<span style="color: #c00000; font-size: 18px;">CO<sub>2</sub></span>&nbsp;&nbsp;养护。</p>',
  '<p align="right"><font color="red" size="5">安全第一</font>，见<a href="/rules.html">规程</a></p>',
  '<section style="background: #eee;"><p>三层<br>四层</p></section><div>五层</div><div><br></div>',
  '<table border="1" style="width: 100%;"><caption>用量表</caption><colgroup><col width="30%"><col></colgroup><tbody>',
  '<tr><th>部位</th><th>用量</th></tr><tr><td rowspan="2">楼板</td><td style="color: red;">36 m³</td></tr><tr><td><br></td></tr>',
  '</tbody></table>',
  '<p><img width="200" src="/upload/plan.png"><video src="/upload/site.mp4" controls=""></video></p>',
  '<p><br></p><ol><li>戴好<u>安全帽</u></li><li>系好安全带</li></ol><pre>08:00 到岗\n17:00 收工</pre>',
].join('')

function openText(html: string) {
  const place = document.createElement('div')
  return { place, ...openRichText(place, { html, placeholder: '', onChange: () => {}, onMove: () => {} }) }
}

it('writes a text from elsewhere as it was, even where every line has been touched', () => {
  const { place, editor, contents } = openText(notice)
  expect(place.querySelector<HTMLImageElement>('[src$=png]')!.src).toBe('https://example.com/upload/plan.png')
  editor.commands.setContent(editor.getJSON())
  expect(contents().html).toBe(notice)
})

it('lets buttons take away the layout that came with a text', () => {
  const { editor, contents } = openText('<p style="text-align: right;"><span style="font-weight: bold; color: blue;">通知</span></p>')
  editor.chain().selectAll().toggleBold().setTextAlign('left').run()
  expect(contents().html).toBe('<p style="text-align: left;"><span style="color: blue;">通知</span></p>')
})

it('keeps typed blanks in sight', () => {
  const { editor, contents } = openText('')
  editor.view.dispatch(editor.state.tr.insertText('  甲方  张工 A '))
  expect(contents().html).toBe('<p>&nbsp; 甲方&nbsp; 张工 A&nbsp;</p>')
})

it('undoes what was cleared by hand, not what the page has put there', async () => {
  const { form, shown, editor } = await openForm('<p>草稿</p>')
  editor.insertDate()
  editor.clear()
  expect(form).toEqual({ html: '', text: '' })
  editor.undo()
  expect(form.text).toContain('草稿')

  form.html = '<p>新通知</p>'
  await nextTick()
  editor.undo()
  expect(shown.textContent).toBe('新通知')
})
