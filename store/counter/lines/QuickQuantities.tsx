/*
 * Offers ready quantities as chips for goods sold loose, and draws nothing for other units.
 */
import { quantityText } from '../../../core/formats/numberText.ts'
import { isLooseUnit, quickQuantities } from '../../../core/products/looseUnit.ts'
import { Chips } from '../../../kit/buttons/Chips.tsx'

interface Props {
  unit: string
  value: string
  onChange: (quantity: string) => void
}

/**
 * The values are strings because they are compared with, and handed back as, the text of a
 * quantity field.
 */
const choices = quickQuantities.map((quantity) => ({ value: String(quantity), label: quantityText(quantity) }))

/** The usual weights and measures with one press; pieces are typed. */
export function QuickQuantities({ unit, value, onChange }: Props) {
  if (!isLooseUnit(unit)) return null
  return <Chips label={`Quantity (${unit})`} oneLine choices={choices} value={value} onChange={onChange} />
}
