import { memo, useState } from 'react'
import { accepted } from '../../../core/database/refusal.ts'
import { useShopController } from '../../../core/shop/useShop.ts'
import { Button } from '../../../kit/buttons/Button.tsx'
import { Chips } from '../../../kit/buttons/Chips.tsx'
import { matchesSearch } from '../../../kit/formats/matchesSearch.ts'
import { Glyph } from '../../../kit/icons/Glyph.tsx'
import { WorkScene } from '../../../kit/icons/scenes/WorkScene.tsx'
import { EmptyState } from '../../../kit/surfaces/EmptyState.tsx'
import { Money } from '../../../kit/surfaces/Money.tsx'
import { Photo } from '../../../kit/surfaces/Photo.tsx'
import { classes } from '../../../kit/theme/styling.ts'
import { restaurantCalls } from '../calls.ts'
import { withOthers } from '../settings/settings.ts'
import { usePermission } from '../staff/access.ts'
import css from './DishGrid.module.css'
import { photoSource } from './DishPhoto.tsx'
import type { MenuItem } from './menuItem.ts'
import { hasSizes, menuItems, startingPrice } from './menuItem.ts'

/** The category chips and the search over a menu. A chosen category that is gone falls back to all. */
export function useDishFilter(items: readonly MenuItem[], listed: readonly string[], text: string) {
  const [chosen, choose] = useState('')
  const categories = withOthers(
    listed,
    items.map(({ cat }) => cat),
  )
  const category = categories.includes(chosen) ? chosen : ''
  const matches = matchesSearch(text)
  const inCategory = (wanted: string) => items.filter(({ cat }) => !wanted || cat === wanted)
  const choices = ['', ...categories].map((value) => ({
    value,
    label: value || 'Sab',
    count: inCategory(value).length,
  }))
  return {
    category,
    found: inCategory(category).filter(({ name, barcode }) => matches(name, barcode)),
    chips: <Chips label="Category" form="solid" oneLine choices={choices} value={category} onChange={choose} />,
  }
}

interface Props {
  items: readonly MenuItem[]
  /** a function that stays the same, so that the tiles need not be drawn again */
  onPick: (item: MenuItem) => void
  /** how many of an item are in the cart */
  countOf?: (item: MenuItem) => number
  /** place of the tile that Enter would take */
  highlighted?: number
}

const tilesAtOnce = 30

/** More tiles are added as the user scrolls, so a long menu does not slow down typing. */
export function DishGrid({ items, onPick, countOf, highlighted = -1 }: Props) {
  const [shown, setShown] = useState(tilesAtOnce)
  const drawn = items.slice(0, Math.max(shown, highlighted + 1))
  const watchEnd = (end: HTMLElement) => {
    const observer = new IntersectionObserver(([entry]) => entry.isIntersecting && setShown(drawn.length + tilesAtOnce))
    observer.observe(end)
    return () => observer.disconnect()
  }
  return (
    <div className={css.grid}>
      {drawn.map((item, at) => (
        <MenuItemTile
          key={item.uid}
          item={item}
          count={countOf?.(item) ?? 0}
          isHighlighted={at === highlighted}
          onPick={onPick}
        />
      ))}
      {drawn.length < items.length && <span ref={watchEnd} />}
    </div>
  )
}

function tileDetail(item: MenuItem): string {
  if (item.type === 'deal') return item.deal.length > 0 ? `Includes: ${item.deal.join(' + ')}` : 'Deal'
  return hasSizes(item) ? item.sizes.map(({ n }) => n).join(' · ') : `${item.station} station`
}

const keepInSight = (tile: HTMLElement | null) => tile?.scrollIntoView({ block: 'nearest' })

interface TileProps extends Pick<Props, 'onPick'> {
  item: MenuItem
  count: number
  isHighlighted: boolean
}

const MenuItemTile = memo(function MenuItemTile({ item, count, isHighlighted, onPick }: TileProps) {
  const badge = item.active ? { normal: '', sizes: 'Sizes', deal: 'Deal' }[item.type] : 'Band'
  return (
    <button
      type="button"
      ref={isHighlighted ? keepInSight : undefined}
      className={classes(css.tile, count > 0 && css.inCart, !item.active && css.off)}
      data-highlighted={isHighlighted || undefined}
      onClick={() => onPick(item)}
    >
      <span className={css.photo}>
        <Photo source={photoSource(item.photo)} fallback={<Glyph name="food" size={34} />} />
      </span>
      <span className={css.name}>{item.name}</span>
      <span className={css.detail}>{tileDetail(item)}</span>
      <span className={css.price}>
        {hasSizes(item) && <small>from </small>}
        <Money amount={startingPrice(item)} />
      </span>
      {badge && <span className={css.badge}>{badge}</span>}
      {count > 0 && <span className={css.count}>{count}</span>}
    </button>
  )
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
