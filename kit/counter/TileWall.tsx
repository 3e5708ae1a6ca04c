import { memo, type ReactNode, useState } from 'react'
import { Glyph } from '../icons/Glyph.tsx'
import type { IconKey } from '../icons/IconKey.ts'
import { keepInSight } from '../keyboard/useListCursor.ts'
import { Photo } from '../pictures/Photo.tsx'
import { classes } from '../theme/styling.ts'
import { ItemDetail } from './ItemDetail.tsx'
import css from './TileWall.module.css'

export interface TileView {
  name: string
  photo: string
  /** stands in place of a missing photo */
  icon: IconKey
  detail: string
  price: ReactNode
  /** in the picture's corner */
  badge: string
  /** cannot be sold just now */
  isOff: boolean
}

interface Props<Item> {
  items: readonly Item[]
  /** this and `onPick` are functions that stay the same, so that the tiles need not be drawn again */
  viewOf: (item: Item) => TileView
  onPick: (item: Item) => void
  /** how many of an item are in the cart */
  countOf?: (item: Item) => number
  /** place of the tile that Enter would take */
  highlighted?: number
}

const tilesAtOnce = 30

/** What a counter sells, as pictures to press. More tiles are added as the user scrolls, so that typing stays quick. */
export function TileWall<Item extends { uid: string }>({ items, countOf, highlighted = -1, ...shared }: Props<Item>) {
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
        <Tile key={item.uid} item={item} count={countOf?.(item) ?? 0} isHighlighted={at === highlighted} {...shared} />
      ))}
      {drawn.length < items.length && <span ref={watchEnd} />}
    </div>
  )
}

interface TileProps<Item> extends Pick<Props<Item>, 'viewOf' | 'onPick'> {
  item: Item
  count: number
  isHighlighted: boolean
}

function PlainTile<Item>({ item, count, isHighlighted, viewOf, onPick }: TileProps<Item>) {
  const { name, photo, icon, detail, price, badge, isOff } = viewOf(item)
  return (
    <button
      type="button"
      ref={isHighlighted ? keepInSight : undefined}
      className={classes(css.tile, count > 0 && css.inCart, isOff && css.off)}
      data-highlighted={isHighlighted || undefined}
      onClick={() => onPick(item)}
    >
      <span className={css.photo}>
        <Photo source={photo} fallback={<Glyph name={icon} size={34} />} />
      </span>
      <span className={css.name}>{name}</span>
      <ItemDetail text={detail} className={css.detail} />
      <span className={css.price}>{price}</span>
      {badge && <span className={css.badge}>{badge}</span>}
      {count > 0 && <span className={css.count}>{count}</span>}
    </button>
  )
}

const Tile = memo(PlainTile) as typeof PlainTile
