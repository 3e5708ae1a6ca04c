/*
 * Shows BillLines with lines sold in different units. The state keeps the price of one piece, the
 * unit and the quantity; viewOf works out rate, note and amount from them at each render, so that
 * a change of unit or quantity needs no other update.
 */
import { useState } from 'react'
import { textChoices } from '../../buttons/Chips.tsx'
import { BillLines, type BillLineView } from '../../counter/BillLines.tsx'
import { useListCursor } from '../../keyboard/useListCursor.ts'
import { EmptyState } from '../../surfaces/EmptyState.tsx'

export const title = 'BillLines with units and rates'
export const group = 'Counter'

/**
 * Each unit used in start needs an entry here, or its rate and amount become NaN.
 */
const piecesIn: Record<string, number> = { Pc: 1, Set: 4, Carton: 24 }
const start = [
  { key: 1, name: 'Spark Plug', detail: 'SP-1044 • Rack A2', units: ['Pc', 'Set', 'Carton'], unit: 'Set', price: 450 },
  { key: 2, name: 'Brake Pad (front)', detail: 'BP-2210 • Rack C1', units: ['Pc'], unit: 'Pc', price: 3200 },
  { key: 3, name: 'Oil Filter', detail: 'OF-090 • Rack B4', units: ['Pc', 'Carton'], unit: 'Carton', price: 780 },
].map((line) => ({ ...line, quantity: 2 }))
const nothing = () => {}

/**
 * Spark Plug, 2 sets at 450 a piece: 4 pieces in a set give the rate 1800, the note "= 8 pc" and
 * the amount 3600. A unit of one piece gets no note. The price of a piece is taken out and does
 * not reach the view.
 */
function viewOf({ price, units, ...line }: (typeof start)[number]): BillLineView {
  const pieces = piecesIn[line.unit]
  return {
    ...line,
    step: 1,
    units: textChoices(units),
    quantityNote: pieces > 1 ? `= ${line.quantity * pieces} pc` : undefined,
    rate: price * pieces,
    isOwnRate: line.key === 2,
    amount: price * pieces * line.quantity,
  }
}

export function Sample() {
  const [lines, setLines] = useState(start)
  // Merges the change into the line with this key, then drops lines without a quantity. Removing a
  // line is therefore the same as setting its quantity to 0.
  const change = (key: number, changed: object) =>
    setLines(
      lines.map((line) => (line.key === key ? { ...line, ...changed } : line)).filter((line) => line.quantity > 0),
    )
  const cursor = useListCursor({ query: '', results: 0, lines: lines.length })
  return (
    <div style={{ display: 'flex', flexDirection: 'column', height: 400 }}>
      <BillLines
        label="Parts"
        lines={lines.map(viewOf)}
        highlighted={cursor.line}
        row={cursor.row}
        onChange={(key, quantity) => change(key, { quantity })}
        onUnit={(key, unit) => change(key, { unit })}
        onQuantity={nothing}
        onOpen={nothing}
        onRemove={(key) => change(key, { quantity: 0 })}
        empty={<EmptyState icon="sale" title="Cart khali hai" />}
      />
    </div>
  )
}
