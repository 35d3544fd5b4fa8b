import { drawPhoto, type CanvasTools, type PhotoOrder } from './drawPhoto'

/* eslint-disable compat/compat -- started only where these exist */
const offScreen: CanvasTools = {
  openPicture: file => createImageBitmap(file),
  newCanvas({ width, height }) {
    const canvas = new OffscreenCanvas(width, height)
    return { pen: canvas.getContext('2d')!, toBlob: (type, quality) => canvas.convertToBlob({ type, quality }) }
  },
}

/** Answers with the new photo, or with nothing when it can't be drawn here. */
onmessage = ({ data }: MessageEvent<PhotoOrder>) => drawPhoto(data, offScreen).catch(() => undefined).then(photo => postMessage(photo))
