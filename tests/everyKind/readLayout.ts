export interface Layout {
  /** how many amounts and main buttons were looked at */
  amounts: number
  buttons: number
  faults: string[]
}

/** Runs in the page: the names, amounts and main buttons that cannot be read or reached in a window of this size. */
export function readLayout(): Layout {
  const layout: Layout = { amounts: 0, buttons: 0, faults: [] }
  // what only a screen reader says is clipped away
  const isSeen = (one: Element) =>
    one.checkVisibility() && !one.closest('[inert], [aria-hidden="true"]') && getComputedStyle(one).clipPath === 'none'
  const seen = (selector: string) => [...document.querySelectorAll(selector)].filter(isSeen)
  const screen = seen('[role="dialog"]').at(-1) ?? seen('main')[0] ?? document.body
  /** the nearest place around it of which this holds */
  const around = (one: Element, isPlace: (place: Element) => boolean): Element => {
    let place = one
    while (place !== screen && !isPlace(place)) place = place.parentElement!
    return place
  }

  const range = document.createRange()
  const texts = document.createTreeWalker(screen, NodeFilter.SHOW_TEXT)
  for (let text = texts.nextNode(); text; text = texts.nextNode()) {
    const whole = text.textContent!.trim()
    if (!whole || !isSeen(text.parentElement!)) continue
    const cuts = (place: Element) => place.matches('td, th') || getComputedStyle(place).overflowX !== 'visible'
    const place = around(text.parentElement!, cuts)
    const end = /auto|scroll/.test(getComputedStyle(place).overflowX)
      ? Infinity
      : place.getBoundingClientRect().right + 1
    for (const { 0: word, index } of text.textContent!.matchAll(/\S+/g)) {
      range.setStart(text, index)
      range.setEnd(text, index + word.length)
      const lines = new Set([...range.getClientRects()].map(({ bottom }) => Math.round(bottom))).size
      const isCut = range.getBoundingClientRect().right > end
      const isAmount = /^[−+-]?\d[\d,]*(\.\d+)?$/.test(word)
      if (isAmount) layout.amounts++
      if (isAmount && lines > 1) layout.faults.push(`the amount ${word} is broken`)
      // a sentence may end with an ellipsis
      else if (isAmount && isCut && word === whole) layout.faults.push(`the amount ${word} is cut`)
      else if (lines > 2 || (isCut && index === 0 && place.clientWidth < 32))
        layout.faults.push(`"${word}" has a width of ${place.clientWidth}`)
    }
  }

  const scrolls = (place: Element) => {
    const { overflowX, overflowY } = getComputedStyle(place)
    const isLonger = place.scrollHeight > place.clientHeight && /auto|scroll/.test(overflowY)
    return isLonger || (place.scrollWidth > place.clientWidth && /auto|scroll/.test(overflowX))
  }
  for (const button of screen.querySelectorAll('button[class*="_primary_"]')) {
    // what stands at the end of a long page or a wide table is scrolled to
    const isFixed = button.matches('footer *, [class*="_checkout_"]') || around(button, scrolls) === screen
    if (!isFixed || !isSeen(button)) continue
    layout.buttons++
    const { left, right, top, bottom } = button.getBoundingClientRect()
    const isInside = left >= 0 && top >= 0 && right <= innerWidth && bottom <= innerHeight
    const front = document.elementFromPoint((left + right) / 2, (top + bottom) / 2)
    // a notice goes by itself
    const isCovered = !button.contains(front) && !front?.closest('[aria-live]')
    if (!isInside || isCovered) layout.faults.push(`the button "${button.textContent}" is out of sight`)
  }
  return layout
}
