import { Editor } from '@tiptap/core'
import { Image } from '@tiptap/extension-image'
import { TextAlign } from '@tiptap/extension-text-align'
import { TextStyleKit } from '@tiptap/extension-text-style'
import { Placeholder } from '@tiptap/extensions'
import { closeHistory } from '@tiptap/pm/history'
import { StarterKit } from '@tiptap/starter-kit'
import { safeHtml } from '@/common/safeHtml'
import './findLast'

export interface RichTextOptions {
  html: string
  placeholder: string
  /** The text has changed by a person's hand. */
  onChange: () => void
  /** The cursor stands elsewhere, or the text at it looks different. */
  onMove: () => void
}

/** The editing engine. It is large, and loaded by whoever edits only. */
export function openRichText(element: HTMLElement, { html, placeholder, onChange, onMove }: RichTextOptions) {
  const editor = new Editor({
    element,
    extensions: [
      StarterKit.configure({ code: false, codeBlock: false, trailingNode: false, link: { openOnClick: false, autolink: false } }),
      TextAlign.configure({ types: ['heading', 'paragraph'] }),
      Placeholder.configure({ placeholder }),
      // No button makes these; texts written elsewhere keep them.
      TextStyleKit,
      Image.configure({ inline: true, allowBase64: true }),
    ],
    editorProps: { attributes: { 'class': 'rich-text', 'role': 'textbox', 'aria-multiline': 'true', 'aria-label': placeholder } },
    // A text isn't typed in signs that turn into something else.
    enableInputRules: false,
    enablePasteRules: false,
    onUpdate: onChange,
    onTransaction: onMove,
  })

  function write(text: string) {
    const content = safeHtml(text).replace(/(<p[^>]*>)<br\s*\/?>(?=<\/p>)/g, '$1')
    // Undoing must not bring back what stood there before the text came.
    editor.chain().setMeta('addToHistory', false).setContent(content, { emitUpdate: false }).run()
  }
  write(html)

  return {
    editor,
    write,
    /** A step of its own, or undoing it would also undo what was typed just before. */
    clear: () => editor.chain().command(({ tr }) => Boolean(closeHistory(tr))).clearContent().run(),
    contents: () => ({
      // Elsewhere an empty paragraph needs a break to be seen.
      html: editor.isEmpty ? '' : editor.getHTML().replace(/(<p[^>]*>)(?=<\/p>)/g, '$1<br>'),
      text: editor.getText(),
    }),
  }
}

export type RichText = ReturnType<typeof openRichText>
