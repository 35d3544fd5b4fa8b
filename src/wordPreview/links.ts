/** Leads to places within the document, and out of it to web addresses only. */
export function followLinks(paper: HTMLElement, open: (address: string) => void) {
  paper.addEventListener('click', event => {
    const address = (event.target as Element).closest('a')?.getAttribute('href')
    if (address === undefined) return
    // The frame going anywhere by itself would also add a step to the app's way back.
    event.preventDefault()
    if (address?.startsWith('#')) document.getElementById(address.slice(1))?.scrollIntoView()
    else if (address && /^https?:\/\//i.test(address)) open(address)
  })
}
