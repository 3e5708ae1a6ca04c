/*
 * Puts the parts of a sale counter together: toolbar, item strip, bill lines, terms and the slip
 * with the total. One list cursor joins them: its area handles the keys of the work side, and its
 * result and line say what is highlighted in the strip and in the bill. Only the lines and the
 * wholesale switch are state. The total is a fixed figure, the sum of the two starting amounts:
 * 470 + 362.5 = 832.5.
 */
import { useState } from 'react'
import { Button } from '../../buttons/Button.tsx'
import { BillLines, type BillLineView } from '../../counter/BillLines.tsx'
import { BillTotal } from '../../counter/BillTotal.tsx'
import { ItemStrip, type StripItem } from '../../counter/ItemStrip.tsx'
import { Toolbar } from '../../counter/Toolbar.tsx'
import { CounterWork, WorkColumns, WorkPart } from '../../counter/WorkColumns.tsx'
import { useListCursor } from '../../keyboard/useListCursor.ts'
import { Fold } from '../../layout/Fold.tsx'
import { KeyList } from '../../shortcuts/KeyList.tsx'
import { EmptyState } from '../../surfaces/EmptyState.tsx'
import { Slip } from '../../surfaces/Slip.tsx'
import { Text } from '../../typography/Text.tsx'

export const title = 'Counter: items, lines, total'
export const group = 'Counter'

const goods: [name: string, rate: number, stock: string, onBill: string][] = [
  ['Chai Patti 190 g', 470, '34 Pcs', '1'],
  ['Chai Patti 430 g', 1040, '18 Pcs', ''],
  ['Sabz Chai', 260, '0 Pcs', ''],
  ['Cheeni', 145, '30 kg', '2.5'],
]
/**
 * The position in goods becomes the key, so the second item, with key 1, is the top one. An item
 * is out when its stock text begins with 0: "0 Pcs" is, "30 kg" is not.
 */
const items = goods.map(
  ([name, rate, detail, onBill], key): StripItem => ({
    key,
    name,
    photo: '',
    rate,
    detail,
    isOut: detail.startsWith('0'),
    onBill,
    isTop: key === 1,
  }),
)
/**
 * The same goods that the strip marks as on the bill, with equal quantities: 1 and 2.5. These keys
 * count the lines and are not the keys of the strip's items.
 */
const start: BillLineView[] = [
  { key: 1, name: 'Chai Patti 190 g', detail: '470.00 × 1 Pcs', quantity: 1, step: 1, amount: 470 },
  { key: 2, name: 'Cheeni', detail: '145.00 × 2.5 kg', quantity: 2.5, step: 0.5, amount: 362.5 },
]
const nothing = () => {}

export function Sample() {
  const [lines, setLines] = useState(start)
  const [wholesale, setWholesale] = useState(false)
  // Gives the line with this key its new quantity, or drops it when that is 0 or less: flatMap
  // keeps a returned line as it is and makes nothing of an empty list. Detail and amount stay as
  // they were.
  const change = (key: number, quantity: number) =>
    setLines(lines.flatMap((line) => (line.key !== key ? line : quantity > 0 ? { ...line, quantity } : [])))
  // Gets the present number of lines at each render, so the cursor knows of lines that were
  // removed or of an emptied bill.
  const cursor = useListCursor({ query: 'chai', results: items.length, lines: lines.length })
  return (
    <div style={{ display: 'flex', flexDirection: 'column', height: 480 }}>
      <WorkColumns>
        <CounterWork keys={cursor.area}>
          <Toolbar
            label="Bill"
            tools={[
              { label: 'Wholesale Mode', icon: 'rates', on: wholesale, run: () => setWholesale(!wholesale) },
              { label: 'Hold (bill rokein)', shortLabel: 'Hold', icon: 'hold', keys: 'F6', run: nothing },
              { label: 'Ruke hue bills', shortLabel: 'Ruke', icon: 'sheets', count: 2, run: nothing },
              { label: 'Cart khaali karein', icon: 'delete', iconOnly: true, danger: true, run: () => setLines([]) },
            ]}
          />
          <ItemStrip label="Items" items={items} highlighted={cursor.result} onPick={nothing} />
          <BillLines
            label="Lines"
            lines={lines}
            highlighted={cursor.line}
            row={cursor.row}
            latest={2}
            onChange={change}
            onQuantity={nothing}
            onOpen={nothing}
            onRemove={(key) => change(key, 0)}
            empty={<EmptyState icon="sale" title="Cart khali hai" />}
          />
        </CounterWork>
        <WorkPart label="Terms">
          <Text>Subtotal</Text>
          <Fold summary="Mazeed: charges • remarks" open>
            <Text>Delivery</Text>
          </Fold>
        </WorkPart>
        <Slip>
          <BillTotal stacked label="Grand Total" amount={832.5} decimals={2} />
          <Button kind="primary" size="checkout" wide fits label="Confirm Sale • Rs 832.50" />
          <KeyList
            hints={[
              ['F1', 'Keyboard shortcuts'],
              ['Ctrl+Del', 'Cart khaali karein'],
            ]}
          />
        </Slip>
      </WorkColumns>
    </div>
  )
}
