export interface PanelPlace {
  left: number
  width: number
  maxHeight: number
  /** from the top of the window when it hangs under the field, from its bottom when it appears over it */
  top?: number
  bottom?: number
}

type Box = Pick<DOMRect, 'left' | 'top' | 'right' | 'bottom'>

/** in px: a heading and a row, one more row, and what shows a good part of a list */
const LEAST = 80
const TWO_ROWS = 108
const GOOD = 220
const MOST = 380
/** a list farther away is not seen to belong to the field */
const NEAR = 120
const WIDTH = 340
const GAP = 8

const hold = (value: number, least: number, most: number) => Math.min(Math.max(value, least), most)

/**
 * Where the list covers no other field or button of the form, since a press meant for one of those would change the text:
 * under or over the field, beside it, or under what follows it closely. Where a window is too full for that, as a phone's is,
 * a shorter list has the larger gap between the field and its neighbours. Without one it hangs over what stands above, which
 * is filled in already, and under the field only at the top of the window. The buttons at the `foot` it never covers, nor
 * the way back, over the end of a page's `head`.
 */
export function panelPlace(
  field: Box,
  window: { width: number; height: number },
  others: readonly Box[],
  foot = window.height,
  head = 0,
  needed = false,
): PanelPlace | undefined {
  const width = Math.min(Math.max(field.right - field.left, WIDTH), window.width - 2 * GAP)
  const left = hold(field.left, GAP, Math.max(GAP, window.width - width - GAP))
  const end = Math.min(window.height, foot)
  const isFree = ([from, top, size]: number[], height = GOOD) =>
    top >= GAP &&
    top + height <= end - GAP &&
    from >= GAP &&
    from + size <= window.width - GAP &&
    others.every(
      (other) => other.right <= from || other.left >= from + size || other.bottom <= top || other.top >= top + height,
    )
  const aside = hold(field.top, GAP, window.height - GOOD - GAP)
  const follow = others
    .map(({ bottom }) => bottom + GAP)
    .filter((top) => top > field.bottom && top < field.bottom + NEAR)
  const spots = [
    [left, field.bottom + GAP / 2, width],
    [left, field.top - GAP / 2 - GOOD, width],
    [field.right + 2 * GAP, aside, WIDTH],
    [field.left - 2 * GAP - WIDTH, aside, WIDTH],
    ...follow.sort((a, b) => a - b).map((top) => [left, top, width]),
  ]
  const spot = spots.find((spot) => isFree(spot))
  if (spot) {
    const edge = spot === spots[1] ? { bottom: window.height - field.top + GAP / 2 } : { top: spot[1] }
    return { left: spot[0], width: spot[2], maxHeight: spot !== spots[1] && isFree(spot, MOST) ? MOST : GOOD, ...edge }
  }
  const near = others.filter((other) => other.right > left && other.left < left + width)
  const gapOver = field.top - Math.max(0, ...near.map(({ bottom }) => bottom).filter((bottom) => bottom <= field.top))
  const gapUnder = Math.min(end, ...near.map(({ top }) => top).filter((top) => top >= field.bottom)) - field.bottom
  const gap = Math.max(gapOver, gapUnder)
  const isGap = gap >= LEAST + 12
  const below = end - field.bottom
  const room = field.top - head
  const over = isGap ? gapOver === gap : room >= (head > 0 ? LEAST : TWO_ROWS) + 12
  if (!over && !isGap && (!needed || (below < LEAST + 12 && foot < window.height))) return undefined
  const maxHeight = hold((isGap ? gap : over ? room : below) - 12, LEAST, isGap ? MOST : GOOD)
  const edge = over ? { bottom: window.height - field.top + GAP / 2 } : { top: field.bottom + GAP / 2 }
  return { left, width, maxHeight, ...edge }
}
