import { m } from '@/common/m'
import type { RichText } from './richText'

export interface TextTool {
  name: string
  /** Strokes on a field of 24 by 24. */
  icon: string
  run: (text: RichText) => unknown
  isOn?: (text: RichText) => boolean
}

const change = ({ editor }: RichText) => editor.chain().focus()

const align = (name: string, side: string, icon: string): TextTool => ({
  name,
  icon,
  run: text => change(text).setTextAlign(side).run(),
  isOn: ({ editor }) => editor.isActive({ textAlign: side }),
})

export const insertDate = (text: RichText) => change(text).insertContent(m().format('YYYY年M月D日')).run()
export const undo = ({ editor }: RichText) => editor.commands.undo()
export const redo = ({ editor }: RichText) => editor.commands.redo()
export const clear = (text: RichText) => text.clear()

const backArrow = 'M8 5 4 9l4 4M4 9h10a5 5 0 0 1 0 10H9'

export const shortTools: TextTool[] = [
  { name: '撤销', icon: backArrow, run: undo },
  { name: '重做', icon: backArrow, run: redo },
  { name: '清空', icon: 'M4 7h16M9 7V4h6v3M6 7l1 13h10l1-13M10 11v5M14 11v5', run: clear },
]

export const allTools: TextTool[] = [
  {
    name: '加粗',
    icon: 'M8 5h5a3.5 3.5 0 0 1 0 7H8zM8 12h6a3.5 3.5 0 0 1 0 7H8z',
    run: text => change(text).toggleBold().run(),
    isOn: ({ editor }) => editor.isActive('bold'),
  },
  {
    name: '下划线',
    icon: 'M7 4v7a5 5 0 0 0 10 0V4M6 20h12',
    run: text => change(text).toggleUnderline().run(),
    isOn: ({ editor }) => editor.isActive('underline'),
  },
  {
    name: '斜体',
    icon: 'M10 5h7M7 19h7M14 5l-4 14',
    run: text => change(text).toggleItalic().run(),
    isOn: ({ editor }) => editor.isActive('italic'),
  },
  align('左对齐', 'left', 'M4 6h16M4 10h10M4 14h16M4 18h10'),
  align('居中', 'center', 'M4 6h16M7 10h10M4 14h16M7 18h10'),
  align('右对齐', 'right', 'M4 6h16M10 10h10M4 14h16M10 18h10'),
  align('两端对齐', 'justify', 'M4 6h16M4 10h16M4 14h16M4 18h16'),
  {
    name: '编号列表',
    icon: 'M10 6h10M10 12h10M10 18h10M4 5l1.5-1v5M4 15.5a1.5 1.5 0 0 1 3 0c0 1-3 2.5-3 4h3',
    run: text => change(text).toggleOrderedList().run(),
    isOn: ({ editor }) => editor.isActive('orderedList'),
  },
  {
    name: '项目列表',
    icon: 'M10 6h10M10 12h10M10 18h10M5 6h.01M5 12h.01M5 18h.01',
    run: text => change(text).toggleBulletList().run(),
    isOn: ({ editor }) => editor.isActive('bulletList'),
  },
  { name: '插入日期', icon: 'M5 6h14v14H5zM5 10h14M9 4v4M15 4v4', run: insertDate },
  ...shortTools,
]
