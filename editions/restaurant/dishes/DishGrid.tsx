import { type ComponentProps, useState } from 'react'
import { accepted } from '#core/database/refusal.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Chips } from '#kit/buttons/Chips.tsx'
import { type TileView, TileWall } from '#kit/counter/TileWall.tsx'
import { WorkScene } from '#kit/icons/scenes/WorkScene.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { restaurantCalls } from '../calls.ts'
import { withOthers } from '../settings/settings.ts'
import { usePermission } from '../staff/access.ts'
import { photoSource } from './DishPhoto.tsx'
import { dealText, hasSizes, type MenuItem, menuItems, startingPrice } from './menuItem.ts'
import { searchDishes } from './searchDishes.ts'

/** The category chips and the search over a menu. A chosen category that is gone falls back to all. */
export function useDishFilter(items: readonly MenuItem[], listed: readonly string[], text: string) {
  const [chosen, choose] = useState('')
  const categories = withOthers(
    listed,
    items.map(({ cat }) => cat),
  )
  const category = categories.includes(chosen) ? chosen : ''
  const inCategory = (wanted: string) => items.filter(({ cat }) => !wanted || cat === wanted)
  const choices = ['', ...categories].map((value) => ({
    value,
    label: value || 'Sab',
    count: inCategory(value).length,
  }))
  return {
    category,
    found: searchDishes(inCategory(category), text),
    chips: <Chips label="Category" form="solid" oneLine choices={choices} value={category} onChange={choose} />,
  }
}

export const DishGrid = (props: Omit<ComponentProps<typeof TileWall<MenuItem>>, 'viewOf'>) => (
  <TileWall {...props} viewOf={tileOf} />
)

function tileDetail(item: MenuItem): string {
  if (item.type === 'deal') return item.deal.length > 0 ? `Includes: ${dealText(item)}` : 'Deal'
  return hasSizes(item) ? item.sizes.map(({ n }) => n).join(' · ') : `${item.station} station`
}

const tileOf = (item: MenuItem): TileView => ({
  name: item.name,
  photo: photoSource(item.photo),
  icon: 'food',
  detail: tileDetail(item),
  price: (
    <>
      {hasSizes(item) && <small>from </small>}
      <Money amount={startingPrice(item)} />
    </>
  ),
  badge: item.active ? { normal: '', sizes: 'Sizes', deal: 'Deal' }[item.type] : 'Band',
  isOff: !item.active,
})

export function EmptyMenu({ title }: { title: string }) {
  const shop = useShopController()
  const load = async () => accepted(await restaurantCalls(shop).seedDemoMenu())
  const mayLoad = usePermission('menu') && shop.docs.of(menuItems).rows.length === 0
  return (
    <EmptyState
      icon="food"
      picture={<WorkScene name="noDishes" width={180} />}
      title={title}
      action={mayLoad && <Button label="Demo menu load karein" kind="primary" onPress={load} />}
    />
  )
}
