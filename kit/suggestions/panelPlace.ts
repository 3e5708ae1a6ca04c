export interface PanelPlace {
  left: number
  width: number
  maxHeight: number
  /** from the top of the window when it hangs under the field, from its bottom when it appears over it */
  top?: number
  bottom?: number
}

type Box = Pick<DOMRect, 'left' | 'top' | 'right' | 'bottom'>

/** in px: a heading and a row */
const LEAST = 80

const hold = (value: number, least: number, most: number) => Math.min(Math.max(value, least), most)

/**
 * Under the field, or over it where there is more space. `foot` is where the buttons of the field's form begin: a press
 * meant for "Save" must never land on a suggestion, so without room above them there is no place.
 */
export function panelPlace(
  field: Box,
  window: { width: number; height: number },
  foot = window.height,
): PanelPlace | undefined {
  const width = Math.min(Math.max(field.right - field.left, 340), window.width - 16)
  const left = hold(field.left, 8, Math.max(8, window.width - width - 8))
  const below = Math.min(window.height, foot) - field.bottom - 8
  const over = below < 220 && field.top > below
  if (!over && below < LEAST && foot < window.height) return undefined
  const maxHeight = hold((over ? field.top : below) - 12, LEAST, 380)
  const edge = over ? { bottom: window.height - field.top + 4 } : { top: field.bottom + 4 }
  return { left, width, maxHeight, ...edge }
}
