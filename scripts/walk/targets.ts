/** Something to tap: what stands on it, and where it lies. */
export interface Target {
  name: string
  place: [x: number, y: number]
}

/** Runs in the page, before the app: whatever listens to taps can be found later. */
export function markTargets() {
  const listen = EventTarget.prototype.addEventListener
  EventTarget.prototype.addEventListener = function (type: string, ...rest: [EventListenerOrEventListenerObject | null]) {
    if (type === 'click' && this instanceof Element) this.setAttribute('data-taps', '')
    listen.call(this, type, ...rest)
  }
}

/** Runs in the page: fills and ticks what is empty, and finds everything that a tap reaches, or what bears a name. */
export function findTargets(wanted?: string): Target[] {
  const samples = {
    '验证码': '123456', '密码': 'tandrel02', '身份证': '11010519491231002X', '手机|电话|账号': '13800000002',
    '邮箱': 'a@b.cn', '搜索': '', '': '测试',
  }
  const textFields = (element: ParentNode) => [...element.querySelectorAll<HTMLInputElement>('input, textarea')]
    .filter(({ readOnly, disabled, type }) => !readOnly && !disabled && !/checkbox|radio|file|search/.test(type))

  for (const field of textFields(document)) {
    if (field.value || !field.checkVisibility()) continue
    const label = field.placeholder + (field.closest<HTMLElement>('.van-field')?.innerText ?? '')
    field.value = Object.entries(samples).find(([words]) => label.match(words))![1]
    for (const event of ['input', 'blur']) field.dispatchEvent(new Event(event, { bubbles: true }))
  }
  for (const box of document.querySelectorAll<HTMLElement>('[role=checkbox][aria-checked=false]')) box.click()

  const selector = '[data-taps]:not(input, textarea, label), button, a[href]'
  const others = ':disabled, .van-overlay, .van-picker-column__item, .back, [role=checkbox]'
  return [...document.querySelectorAll<HTMLElement>(selector)].flatMap(element => {
    const text = element.innerText?.trim() || element.ariaLabel || element.className
    const name = text.replace(/\d+/g, '#').replace(/\s+/g, ' ').slice(0, 30)
    if (wanted !== undefined && name !== wanted) return []
    if (element.matches(others) || textFields(element).length || /^(返回|取消|关闭|不同意)$/.test(name)) return []
    element.scrollIntoView({ block: 'center' })
    const { x, y, width, height } = element.getBoundingClientRect()
    const place: Target['place'] = [x + width / 2, y + height / 2]
    return document.elementFromPoint(...place)?.closest(selector) === element ? [{ name, place }] : []
  })
}
