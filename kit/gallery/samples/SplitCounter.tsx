/*
 * Fills each slot of the split counter with a small stand-alone element, to show the layout of a
 * counter before anything is on the bill. The totals are zero and the main area holds the empty
 * state. Nothing can be edited, and the only live part is the list cursor.
 */
import { Button } from '../../buttons/Button.tsx'
import { BillTotal } from '../../counter/BillTotal.tsx'
import { SplitCounter } from '../../counter/SplitCounter.tsx'
import { ListRow } from '../../data/ListRow.tsx'
import { useListCursor } from '../../keyboard/useListCursor.ts'
import { Swatch } from '../../pictures/Swatch.tsx'
import { EmptyState } from '../../surfaces/EmptyState.tsx'
import { KeyValueRow } from '../../typography/KeyValueRow.tsx'
import { Text } from '../../typography/Text.tsx'
import { TwoLineText } from '../../typography/TwoLineText.tsx'

export const title = 'SplitCounter, Swatch'
export const group = 'Counter'

export function Sample() {
  // The cursor's area goes to the counter as its keys. The result count is 1 because the found
  // slot holds a single row; the two should change together.
  const cursor = useListCursor({ query: '', results: 1 })
  return (
    <div style={{ display: 'flex', height: 400 }}>
      <SplitCounter
        keys={cursor.area}
        search={<Text size="heading">Paint</Text>}
        found={
          <ListRow>
            <Swatch colour="D9C9A0" />
            <TwoLineText title="Emulsion" sub="Ash White" />
          </ListRow>
        }
        party={<Button size="small" icon="user" label="Walk-in customer" />}
        totals={<BillTotal label="TOTAL" amount={0} />}
        payment={<KeyValueRow label="Wapas" value="0" />}
        buttons={<Button kind="primary" wide label="Save + Print" />}
      >
        <EmptyState icon="sale" title="Bill khali hai" />
      </SplitCounter>
    </div>
  )
}
