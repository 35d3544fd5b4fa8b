import type { Fields } from './params'
import { signature } from './signing'

interface Body<Data> {
  status: number
  message: string
  data: Data
  count?: number
}

/** Calls operations as the app does. */
export function createCaller(fetch: (request: Request) => Response | Promise<Response>, token?: string) {
  async function call<Data>(request: Request): Promise<Body<Data>> {
    return (await fetch(request)).json()
  }

  function signed(params: Fields): Fields {
    const fields = { ...params, ...(token && { token }), timestamp: Math.floor(Date.now() / 1000), platform: 'app' }
    return { ...fields, sign: signature(fields) }
  }

  const text = (value: unknown) => typeof value === 'object' ? JSON.stringify(value) : String(value)

  return {
    token,
    get<Data>(path: string, params: Fields = {}) {
      const query = new URLSearchParams(Object.entries(signed(params)).map(([name, value]) => [name, text(value)]))
      return call<Data>(new Request(`http://localhost/api/${path}?${query}`))
    },
    post<Data>(path: string, params: Fields = {}) {
      const headers = { 'content-type': 'application/json' }
      return call<Data>(new Request(`http://localhost/api/${path}`, { method: 'POST', headers, body: JSON.stringify(signed(params)) }))
    },
  }
}
