import { Editor } from '@tiptap/core'
import { TextAlign } from '@tiptap/extension-text-align'
import { Placeholder } from '@tiptap/extensions'
import { closeHistory } from '@tiptap/pm/history'
import { StarterKit } from '@tiptap/starter-kit'
import { harmlessPage } from '@/common/safeHtml'
import './findLast'
import { storedText } from './storedText'
import { writtenElsewhere } from './writtenElsewhere'

interface RichTextOptions {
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
      // First, so that what the buttons say about a text goes before what it has brought along.
      ...writtenElsewhere,
      StarterKit.configure({ code: false, codeBlock: false, trailingNode: false, link: false, paragraph: false }),
      TextAlign.configure({ types: ['heading', 'paragraph'] }),
      Placeholder.configure({ placeholder }),
    ],
    editorProps: {
      attributes: { 'class': 'rich-text', 'role': 'textbox', 'aria-multiline': 'true', 'aria-label': placeholder },
      transformPastedHTML: pasted => harmlessPage(pasted).innerHTML,
    },
    // A text isn't typed in signs that turn into something else.
    enableInputRules: false,
    enablePasteRules: false,
    onUpdate: onChange,
    onTransaction: onMove,
  })
  const stored = storedText(editor.schema)

  function write(text: string) {
    // Undoing must not bring back what stood there before the text came.
    editor.chain().setMeta('addToHistory', false).setContent(stored.read(text), { emitUpdate: false }).run()
  }
  write(html)

  return {
    editor,
    write,
    /** A step of its own, or undoing it would also undo what was typed just before. */
    clear: () => editor.chain().command(({ tr }) => Boolean(closeHistory(tr))).clearContent().run(),
    contents: () => ({ html: stored.write(editor.state.doc), text: editor.getText() }),
  }
}

export type RichText = ReturnType<typeof openRichText>
