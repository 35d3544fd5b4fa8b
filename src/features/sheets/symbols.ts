import { api } from '@/common/api'
import { listOf, type Id } from '@/common/answers'
import { decodeText } from '@/kit/address'
import { storage } from '@/kit/storage'

/** A special sign, which keyboards don't have. */
export interface SheetSymbol {
  id: Id
  value: string
}

interface SymbolGroup {
  name: string
  children?: SheetSymbol[] | null
}

const RECENT = 'RECENT_SYMBOL_LIST'
const MOST_RECENT = 10

/** The server writes signs as percent codes, as `\uXXXX`, or both. */
const decodeSign = (text?: string) =>
  decodeText(text ?? '').replace(/\\u([\da-f]{4})/gi, (_, code: string) => String.fromCharCode(parseInt(code, 16)))

export const readSymbols = async () => listOf(await api.v2AppSymbol<SymbolGroup[]>()).map(({ name, children }) => ({
  name: decodeSign(name),
  symbols: (children ?? []).filter(({ id }) => id).map(symbol => ({ ...symbol, value: decodeSign(symbol.value) })),
}))

export const recentSymbols = () => storage.get<SheetSymbol[] | ''>(RECENT) || []

export function noteRecent(symbol: SheetSymbol) {
  const recent = [symbol, ...recentSymbols().filter(({ id }) => id !== symbol.id)].slice(0, MOST_RECENT)
  storage.set(RECENT, recent)
  return recent
}
