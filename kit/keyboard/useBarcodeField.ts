import { type RefObject, useRef } from 'react'
import { notice } from '../overlays/notice.ts'
import { useScans } from './useScans.ts'

type Field = HTMLInputElement & HTMLTextAreaElement

/** The number under the bars of packed goods. */
const goodsNumber = /^\d{8,14}$/

/**
 * For a form that asks for a barcode. Most people scan as soon as it opens, while the name has the focus; the code still
 * lands in the field that gets this `ref`. A code that stands there is the product's own: the next packet must not
 * replace it, unless it was marked to be replaced.
 */
export function useBarcodeField(set: (barcode: string) => void): RefObject<Field | null> {
  const field = useRef<Field>(null)
  useScans((code, isCertain) => {
    const own = field.current
    if (!own || !isCertain || !goodsNumber.test(code)) return false
    if (own.value === code) return document.activeElement !== own
    if (own.value === '') set(code)
    else notice('Is item ka barcode pehle se likha hai. Badalne ke liye pehle use mitayein.', true)
    return true
  })
  return field
}
