import { useState } from 'react'
import { customerName } from '#editions/shopTemplate/parties/balances.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { ListRow } from '#kit/data/ListRow.tsx'
import { VirtualList } from '#kit/data/VirtualList.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { matchesSearch } from '#kit/formats/matchesSearch.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { openSheet } from '#kit/overlays/openSheet.tsx'
import { Swatch } from '#kit/pictures/Swatch.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import type { HardwareStore } from '../kind.ts'
import { shadeDisplayName } from './shade.ts'

/** Asks for the shade of a paint line: a saved one, the customer's own first, or any typed text. Empty takes it off. */
export const pickShade = (books: HardwareStore, cust: string, shade: string): Promise<string | undefined> =>
  openSheet<string>({
    title: 'Paint shade',
    icon: 'paint_shade',
    width: 480,
    content: (close) => <ShadeChoice books={books} cust={cust} shade={shade} onPick={close} />,
  })

interface Props {
  books: HardwareStore
  cust: string
  shade: string
  onPick: (shade: string) => void
}

function ShadeChoice({ books, cust, shade, onPick }: Props) {
  const [text, setText] = useState(shade)
  const matches = matchesSearch(text === shade ? '' : text)
  const found = books.shades.rows.filter((saved) => matches(shadeDisplayName(saved)))
  const { own = [], others = [] } = Object.groupBy(found, (saved) => (cust && saved.cust === cust ? 'own' : 'others'))
  return (
    <Stack>
      <TextField
        label="Shade code / naam"
        value={text}
        onChange={setText}
        onSubmit={() => onPick(text.trim())}
        isPrivate
      />
      <Panes stackBelow={0}>
        <Button wide label="Hatayein" onPress={() => onPick('')} />
        <Button wide kind="primary" label="Lagayein" onPress={() => onPick(text.trim())} />
      </Panes>
      <VirtualList
        label="Saved shades"
        rows={[...own, ...others].slice(0, 20)}
        rowKey={({ uid }) => uid}
        rowHeight={52}
        onOpen={(saved) => onPick(shadeDisplayName(saved))}
      >
        {(saved) => (
          <ListRow>
            <Swatch colour={saved.color} />
            <TwoLineText
              title={shadeDisplayName(saved)}
              sub={saved.cust ? customerName(books, saved.cust) : saved.product}
            />
          </ListRow>
        )}
      </VirtualList>
    </Stack>
  )
}
