import { readFile } from './files'
import { PhoneError } from './phoneError'
import { answer } from './testAnswers'

interface FileChoice {
  /** Kinds or extensions, as in `image/*,.docx`. */
  accept: string
  many?: boolean
  /** Goes straight to this camera on a phone. */
  camera?: 'back' | 'front'
}

/** A phone hands over many photos only a while after the page can be touched again. */
const HANDOVER_MS = 3000

/** The web view's own file chooser; leaving it without a choice fails with "cancel". */
export async function chooseFiles(choice: FileChoice): Promise<File[]> {
  const prepared = answer('files')
  const files = prepared ? await Promise.all(prepared.map(toFile)) : await ask(choice)
  if (!files.length) throw new PhoneError('chooseFile:fail cancel')
  return files
}

async function toFile(file: Blob | string) {
  if (typeof file === 'string') return readFile(file)
  return file instanceof File ? file : new File([file], 'file', { type: file.type })
}

function ask({ accept, many = false, camera }: FileChoice) {
  const input = Object.assign(document.createElement('input'), { type: 'file', accept, multiple: many, hidden: true })
  if (camera) input.setAttribute('capture', camera === 'front' ? 'user' : 'environment')
  document.body.append(input)
  return new Promise<File[]>(resolve => {
    const finishSoon = () => setTimeout(finish, HANDOVER_MS)
    const finish = () => {
      document.removeEventListener('pointerdown', finishSoon, true)
      input.remove()
      resolve([...input.files ?? []])
    }
    input.addEventListener('change', finish)
    input.addEventListener('cancel', finish)
    // Older web views don't tell of a cancel, but the page can only be touched again once the chooser is gone.
    document.addEventListener('pointerdown', finishSoon, true)
    input.click()
  })
}
