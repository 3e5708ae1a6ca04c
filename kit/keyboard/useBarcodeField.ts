import { type RefObject, useRef } from 'react'
import { useScans } from './useScans.ts'

type Field = HTMLInputElement & HTMLTextAreaElement

/** The number under the bars of packed goods. */
const goodsNumber = /^\d{8,14}$/

/**
 * For a form that asks for a barcode. Most people scan as soon as it opens, while the name has the focus; the code still
 * lands in the field that gets this `ref`.
 */
export function useBarcodeField(set: (barcode: string) => void): RefObject<Field | null> {
  const field = useRef<Field>(null)
  useScans((code, isCertain) => {
    const isStray = isCertain && goodsNumber.test(code) && document.activeElement !== field.current
    if (isStray) set(code)
    return isStray
  })
  return field
}
