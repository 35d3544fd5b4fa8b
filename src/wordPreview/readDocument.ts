import { withTimeout } from '../common/timing'

const HANDOVER_MS = 10_000

/** The app hands over the document, and a port that takes the addresses of links. */
const handover = new Promise<MessageEvent<ArrayBuffer>>(resolve => {
  // The zip reader sends messages to itself.
  addEventListener('message', event => { if (event.source === parent) resolve(event) })
})

export async function readDocument(params: URLSearchParams) {
  const file = params.get('file')
  if (!file) throw new Error('文件地址为空')
  if (params.get('reader') === 'native') {
    const { data, ports: [app] } = await withTimeout(handover, HANDOVER_MS, '本地文件读取初始化超时，请重新打开预览')
    return { content: data, openLink: (address: string) => app!.postMessage(address) }
  }
  const answer = await fetch(file).catch(() => { throw new Error('文件读取失败') })
  if (!answer.ok) throw new Error(`文件读取失败: ${answer.statusText}`)
  return { content: await answer.arrayBuffer(), openLink: (address: string) => void open(address, '_blank', 'noopener') }
}
