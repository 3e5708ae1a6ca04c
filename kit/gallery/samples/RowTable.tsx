/*
 * Shows an editable table of bill lines whose amounts are worked out from what is typed. The rows
 * live in state here and the table hands back changed ones. One helper computes the amount for
 * both the last column and the total, so the two can't disagree.
 */
import { useState } from 'react'
import { amountText } from '#core/formats/numberText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { RowTable } from '../../data/RowTable.tsx'
import { typedNumber } from '../../formats/typedNumber.ts'
import { Card } from '../../surfaces/Card.tsx'
import { Money } from '../../typography/Money.tsx'

export const title = 'RowTable'
export const group = 'Lists'

/**
 * Quantity and rate stay text, so the typed form is kept and is turned into a number only for the
 * sums.
 */
interface Line {
  name: string
  unit: string
  quantity: string
  rate: string
}
/**
 * A function rather than a shared object, so each new row is an object of its own.
 */
const blank = (): Line => ({ name: '', unit: 'piece', quantity: '1', rate: '' })
/**
 * Text that gives no number counts as 0, so an unfinished line adds nothing and the total doesn't
 * become NaN. The first row gives 10 × 1250 = 12,500.
 */
const amount = ({ quantity, rate }: Line) => (typedNumber(quantity) ?? 0) * (typedNumber(rate) ?? 0)
const units = ['piece', 'bori', 'kg'].map((value) => ({ value, label: value }))

export function Sample() {
  const [rows, setRows] = useState([{ name: 'Cement Grey 50 kg', unit: 'bori', quantity: '10', rate: '1250' }, blank()])
  return (
    <Card>
      <RowTable
        noun="Item"
        rows={rows}
        onChange={setRows}
        blank={blank}
        repeat={['unit']}
        fields={[
          { key: 'name', label: 'Item', flex: 3, hint: 'Naam likhein' },
          { key: 'unit', label: 'Unit', width: 110, kind: 'choice', choices: units },
          { key: 'quantity', label: 'Qty', width: 90, kind: 'number' },
          { key: 'rate', label: 'Rate', width: 120, kind: 'number' },
          { key: 'name', label: 'Raqam', width: 100, kind: 'number', draw: (row) => <b>{amountText(amount(row))}</b> },
        ]}
        totals={(lines) => <Money amount={sumOf(lines, (line) => amount(line))} />}
      />
    </Card>
  )
}
