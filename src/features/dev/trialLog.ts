import { shallowRef } from 'vue'
import { m } from '@/common/m'

export type Level = 'ok' | 'error' | ''

interface LogEntry {
  id: number
  time: string
  step: string
  text: string
  level: Level
}

export type WriteLog = (step: string, value: unknown, level?: Level) => void

/** What a test has done so far, the newest first. */
export function useTrialLog() {
  const entries = shallowRef<LogEntry[]>([])

  const write: WriteLog = (step, value, level = '') => {
    const entry = { id: entries.value.length + 1, time: m().format('HH:mm:ss.SSS'), step, text: logText(value), level }
    entries.value = [entry, ...entries.value]
  }
  const clear = () => { entries.value = [] }
  /** For copying: in the order in which it was written. */
  const wholeText = () => [...entries.value].reverse().map(({ time, step, text }) => `[${time}] ${step}\n${text}`).join('\n\n')

  return { entries, write, clear, wholeText }
}

export function logText(value: unknown): string {
  if (typeof value === 'string') return value
  const seen = new WeakSet()
  const readable = (_: string, part: unknown) => {
    if (part === undefined) return '[undefined]'
    if (typeof part === 'function') return `[function ${part.name || 'anonymous'}]`
    if (part instanceof Error) return { ...part, message: part.message }
    if (typeof part !== 'object' || part === null) return part
    if (seen.has(part)) return '[Circular]'
    seen.add(part)
    return part
  }
  try {
    return JSON.stringify(value, readable, 2)
  } catch {
    return String(value)
  }
}
