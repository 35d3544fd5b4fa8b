/*
 * Stores uploads for journals and answers questions about them without analysing any image or
 * sound. The number of people is the length of the file's bytes modulo 9, plus 1, so it lies
 * between 1 and 9: 1000 bytes give 2. Speech always yields the same sentence.
 */
import { get, post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one } from '../../state'
import { storeFile, upload, type StoredFile } from '../account/files'

/** What the server makes of the photos and recordings of journals. */
export const journalFiles: Feature = {
  operations: [
    upload('worklog/pictureaddpost', async (file, { state, params, origin }) => {
      const stored = await storeFile(state, file)
      const { id, url } = stored
      // Counts only on request and only pictures. Otherwise false is spread into the answer, which
      // leaves person_count out altogether.
      const counted = params.number('with_person_count', 0) === 1 && isPicture(stored)
      return { xfileid: id, url, domain_url: origin + url, ...(counted && { person_count: peopleOn(stored) }) }
    }),
    get('worklog/countperson', call => {
      const file = sentFile(call)
      if (!isPicture(file)) throw new Refusal('只能识别照片中的人数')
      return { count: peopleOn(file) }
    }),
    post('worklog/speechtotext', call => {
      if (!sentFile(call).type.startsWith('audio/')) throw new Refusal('未识别到语音内容')
      return { text: '今天绑扎二层梁板钢筋，大家系好安全带，临边洞口盖板不许掀开，传料时上下呼应。' }
    }),
  ],
}

const sentFile = ({ state, params }: MemberCall) => one(state.files, params.number('xfileid'))

const isPicture = ({ type }: StoredFile) => type.startsWith('image/')

/** Always the same for the same photo. */
export const peopleOn = ({ bytes }: StoredFile) => bytes.length % 9 + 1
