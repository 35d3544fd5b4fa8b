export interface Seen {
  /** The page's route with all that it was told. */
  address: string
  /** What stands on the page, line by line, with its numbers made alike. */
  lines: string[]
  /** What the app says in passing. */
  message: string
  /** What the fields hold. */
  typed: string
  /** Something is still to come. */
  unfinished?: string
  troubles: string[]
}

/** Runs in the page: what it shows, and what is wrong with that. */
export async function look(): Promise<Seen> {
  // Whatever slides in has its place only then. News that runs past on a page below goes on for long.
  const motions = document.getAnimations().filter(({ effect }) => Number(effect?.getComputedTiming().endTime) < 2000)
  await Promise.allSettled(motions.map(({ finished }) => finished))

  const visible = <E extends Element = HTMLElement>(selector: string) =>
    [...document.querySelectorAll<E>(selector)].filter(element => element.checkVisibility({ visibilityProperty: true }))
  // What the browser keeps beside the address can be opened as a part of it.
  const records = Object.entries<string>(history.state?.records ?? {}).map(([name, text]) => `${name}=${encodeURIComponent(text)}`)
  const [route, ...query] = location.hash.slice(2).split('?')
  const params = [...query, ...records].filter(Boolean).join('&')
  const address = params ? `${route}?${params}` : route!
  if (!visible('.page').length) return { address, lines: [], message: '', typed: '', troubles: [] }

  const all = document.body.innerText
  const without = (text: string, parts: string) => visible(parts).reduce((rest, part) => rest.replace(part.innerText, ''), text)
  const text = without(all, 'header, .toasts')
  const typed = visible<HTMLInputElement>('input, textarea').map(({ value }) => value).join('\n').trim()

  const findUnfinished = () => {
    if (visible('.veil .spinner').length) return 'the overlay stays'
    if (visible('.van-loading').length || /(加载|生成)中/.test(text)) return 'it loads for ever'
    if (!text.trim() && !visible('.body :is(img, canvas, video, iframe, input)').length) return 'the page is blank'
  }
  const unfinished = findUnfinished()
  const raw = `${all}\n${typed}`.match(/.{0,20}(\b(undefined|null|NaN)\b|\[object \w+\]|Invalid Date).{0,20}/)
  const troubles = [
    unfinished,
    raw && `it shows “${raw[0].trim()}”`,
    'hacked' in window && 'a text ran as a script',
    visible('.body').some(({ scrollWidth, clientWidth }) => scrollWidth > clientWidth + 1) && 'it is wider than the screen',
  ]
  return {
    address,
    // A sheet may open by itself at the first visit only.
    lines: without(text, '.van-popup').replace(/\d+(\.\d+)?/g, '#').split('\n').map(line => line.trim()).filter(Boolean),
    message: visible('.toasts').map(({ innerText }) => innerText).join().trim(),
    typed,
    unfinished,
    troubles: troubles.filter(trouble => typeof trouble === 'string'),
  }
}
