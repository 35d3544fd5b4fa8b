/** The page's own pictures and canvases, for web views that can't draw in a worker. */

export async function openPicture(file: Blob) {
  const picture = new Image()
  picture.src = URL.createObjectURL(file)
  try {
    await picture.decode()
    return picture
  } finally {
    URL.revokeObjectURL(picture.src)
  }
}

export function newCanvas({ width, height }: { width: number; height: number }) {
  const canvas = Object.assign(document.createElement('canvas'), { width, height })
  const toBlob = (type: string, quality: number) => new Promise<Blob>((resolve, reject) => {
    canvas.toBlob(blob => (blob ? resolve(blob) : reject(new Error('toBlob empty'))), type, quality)
  })
  return { pen: canvas.getContext('2d')!, toBlob }
}
