/*
 * Feeds one list of commands to two menus, the function key grid with section headings and the
 * plain tile menu in four columns.
 */
import { Stack } from '../../layout/Stack.tsx'
import { FKeyMenuGrid } from '../../menus/FKeyMenuGrid.tsx'
import { TileMenu } from '../../menus/TileMenu.tsx'
import { Card } from '../../surfaces/Card.tsx'

export const title = 'TileMenu, FKeyMenuGrid'
export const group = 'Menus'

const tiles =
  'sale Sales,purchase Purchase Bill,product Product,return Return,closing Closing,suppliers Mangwana hai,warranty Expiry,due_list Udhaar Yaad,stocks Stock Ginti,rates Rate Badlein,customers Parties,expense Expense,ledger Ledger,profit Loss/Profit'
/**
 * The first word of each entry is the icon and id, and the rest is the label: "purchase Purchase
 * Bill" gives purchase and "Purchase Bill". A comma inside a label would split it in two. Every
 * third tile from the second on is marked new.
 */
const commands = tiles.split(',').map((tile, index) => {
  const [icon = '', ...label] = tile.split(' ')
  return { id: icon, icon, label: label.join(' '), isNew: index % 3 === 1, open: () => {} }
})
const sections = [
  { title: 'Bechna aur maal', count: 4 },
  { title: 'Rozana ka kaam', count: 5 },
  { title: 'Hisaab', count: 3 },
]

export function Sample() {
  return (
    <Stack>
      <FKeyMenuGrid commands={commands} sections={sections} />
      <Card>
        <TileMenu commands={commands} columns={4} />
      </Card>
    </Stack>
  )
}
