/*
 * Lists the items it is given in their order, with rank, photo, quantity and margin. The caller
 * chooses the period and cuts the list; only the photos are looked up here, in the current menu.
 */
import { amountText } from '#core/formats/numberText.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { RowsCard } from '#editions/shared/dashboard/dashboardCards.tsx'
import { ProgressBar } from '#kit/charts/ProgressBar.tsx'
import { Cell } from '#kit/data/ListRow.tsx'
import { money } from '#kit/formats/money.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { signTone } from '#kit/theme/styling.ts'
import { Text } from '#kit/typography/Text.tsx'
import { DishPhoto } from '../dishes/DishPhoto.tsx'
import { menuItems } from '../dishes/menuItem.ts'
import type { TopItem } from './figures.ts'

/** The best sellers with their pictures, how many were sold and what they earned. */
export function TopItemsCard({ items }: { items: readonly TopItem[] }) {
  // The key of a custom item is its name, so the lookup finds no menu item for it and DishPhoto
  // gets just the name.
  const menu = useDocs(menuItems)
  // The bars are measured against the first row, so the list must come sorted by quantity, largest
  // first: with 8 and 2 sold they fill 1 and 0.25. A plus is put before margins from 0 up.
  return (
    <RowsCard
      title="Top items"
      empty="Abhi koi paid bill nahi"
      rows={items}
      row={({ key, name, quantity, margin }, at) => (
        <>
          <Text size="name" tone={at < 3 ? 'kind' : 'muted'}>
            {at + 1}
          </Text>
          <DishPhoto name={name} photo={menu.get(key)?.photo} size={36} />
          <Stack gap={4} grow>
            <Text oneLine>{name}</Text>
            <ProgressBar label={name} tone="kind" part={quantity / items[0].quantity} />
          </Stack>
          <Cell width={92}>
            <Text as="div" size="label">
              {amountText(quantity)} sold
            </Text>
            <Text as="div" size="small" tone={signTone(margin)}>
              {margin < 0 ? '' : '+'}
              {money(margin)}
            </Text>
          </Cell>
        </>
      )}
    />
  )
}
