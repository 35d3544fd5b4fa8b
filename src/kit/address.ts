/** A page's address: its route, and the parameters that it gets as texts. */
export interface PageAddress {
  route: string
  params: Record<string, string>
}

/** Decodes once; a text that was never encoded stays as it is. */
export function decodeText(text: string) {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

/**
 * Reads an address as pages, menus, messages and codes write it: from the root, or relative to the folder of the
 * page that opens it. Parameters given as a record arrive exactly; those in the text's query are decoded.
 */
export function readAddress(text: string, params: object = {}, openerRoute = ''): PageAddress {
  const [, path = '', query = ''] = text.match(/^([^?]*)\??(.*)$/s) ?? []
  return {
    route: resolveRoute(path, openerRoute),
    params: { ...readQuery(query), ...asTexts(params) },
  }
}

export function writeAddress({ route, params }: PageAddress) {
  const query = Object.entries(params).map(([name, value]) => `${encodeURIComponent(name)}=${encodeURIComponent(value)}`)
  return `/${route}${query.length ? `?${query.join('&')}` : ''}`
}

/** A parameter that was sent as a record or list. */
export function readRecord<T>(text = ''): T | undefined {
  try {
    return JSON.parse(text) as T
  } catch {
    return undefined
  }
}

function resolveRoute(path: string, openerRoute: string) {
  if (!path.startsWith('.')) return path.replace(/^\//, '')
  const folders = openerRoute.split('/').slice(0, -1)
  for (const step of path.split('/')) {
    if (step === '..') folders.pop()
    else if (step !== '.') folders.push(step)
  }
  return folders.join('/')
}

function readQuery(query: string) {
  const pairs = query.split('&').filter(Boolean).map(pair => {
    const [name = '', ...value] = pair.split('=')
    return [decodeText(name), decodeText(value.join('='))]
  })
  return Object.fromEntries(pairs) as Record<string, string>
}

/** Neither a query nor a form can say that a value is absent. */
export function asTexts(params: object): Record<string, string> {
  const present = Object.entries(params).filter(([, value]) => value !== undefined && value !== null)
  return Object.fromEntries(present.map(([name, value]) => [name, typeof value === 'object' ? JSON.stringify(value) : String(value)]))
}
