import { upload, type Call } from '../operation'
import { storeFile } from '../records/files'

async function keep(file: File, { state, origin }: Call) {
  const { id, url } = await storeFile(state, file)
  return { xfileid: id, url, domain_url: origin + url }
}

export const files = [
  upload('xfile/upload', keep),
  upload('workprocesslist/upload', keep),
  upload('worklog/imgaddpost', keep),
  upload('worklog/pictureaddpost', keep),
  upload('v1/upload', keep),
]
