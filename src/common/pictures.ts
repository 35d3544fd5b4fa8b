import { BASE_URL } from '@/config'
import { askModal } from '@/kit/feedback'

/** The address of a picture or file: the server names its own by a path; whole addresses and files of the phone stay. */
export const getImg = (path: string) => (/^[a-z]+:/i.test(path) ? path : BASE_URL + path.replace(/^(\.?\/)?(?=.)/, '/'))

/** A picture's remark. */
export const seeRemark = (text: string) => askModal({ title: '图片说明', text, cancelText: null })
