/*
 * Turns an amount of money into a quantity: the typed text is kept here, and the parent gets the
 * rupees divided by the rate.
 */
import { useState } from 'react'
import { quantityText } from '../../core/records/quantityText.ts'
import { useShop } from '../../core/shop/useShop.ts'
import { NumberField } from '../../kit/fields/NumberField.tsx'
import { typedNumber } from '../../kit/formats/typedNumber.ts'

/** Loose goods are also asked for by money: the typed rupees give the quantity. */
export function AmountField({ rate, onChange }: { rate: number; onChange: (quantity: string) => void }) {
  const [typed, setTyped] = useState('')
  const currency = useShop((shop) => shop.prefs.currencySymbol)
  const change = (text: string) => {
    setTyped(text)
    const rupees = typedNumber(text)
    // At a rate of 200, a typed 50 gives 50 / 200 = 0.25. When there is no number or the rate is
    // 0, `onChange` is not called, so nothing is divided by zero.
    if (rupees !== undefined && rate > 0) onChange(quantityText(rupees / rate))
  }
  return <NumberField label={`Ya ${currency} likhein (e.g. 50 ki cheeni)`} value={typed} onChange={change} />
}
