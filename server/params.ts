import { Refusal } from './refusal'

export type Fields = Record<string, unknown>

/**
 * The parameters of a request. Numbers come as texts in a query, and forms send empty texts for what they lack:
 * a missing value takes the default, and without one the request is refused.
 */
export class Params {
  constructor(private readonly fields: Fields) {}

  text(name: string, otherwise?: string) {
    return String(this.value(name, otherwise))
  }

  number(name: string, otherwise?: number) {
    const number = Number(this.value(name, otherwise))
    if (Number.isNaN(number)) throw new Refusal(`参数 ${name} 应为数字`)
    return number
  }

  list<Item>(name: string, otherwise?: Item[]) {
    const list = this.value(name, otherwise)
    if (!Array.isArray(list)) throw new Refusal(`参数 ${name} 应为列表`)
    return list as Item[]
  }

  /** Ids and other numbers come as texts here too. */
  numbers(name: string, otherwise?: number[]) {
    const numbers = this.list(name, otherwise).map(Number)
    if (numbers.some(Number.isNaN)) throw new Refusal(`参数 ${name} 应为数字列表`)
    return numbers
  }

  /** Nothing where the request has none, or an empty list in its place. */
  record<Fields extends object>(name: string) {
    const value = this.fields[name]
    return typeof value === 'object' && value !== null && !Array.isArray(value) ? value as Fields : undefined
  }

  file(name: string) {
    const file = this.fields[name]
    if (!(file instanceof File)) throw new Refusal('请选择文件')
    return file
  }

  /** Whether it was sent, if only as an empty text: forms clear a value so. */
  isSent(name: string) {
    return this.fields[name] !== undefined
  }

  has(name: string) {
    const value = this.fields[name]
    return value !== undefined && value !== null && value !== ''
  }

  private value(name: string, otherwise: unknown) {
    if (this.has(name)) return this.fields[name]
    if (otherwise === undefined) throw new Refusal(`缺少参数 ${name}`)
    return otherwise
  }
}
