import { memo, useLayoutEffect, useRef, useState } from 'react'
import { Glyph } from '../icons/Glyph.tsx'
import { ItemPicture } from '../pictures/ItemPicture.tsx'
import { classes } from '../theme/styling.ts'
import { Price } from '../typography/Money.tsx'
import { ItemDetail } from './ItemDetail.tsx'
import css from './ItemStrip.module.css'
import { useLongPress } from './useLongPress.ts'

export interface StripItem {
  key: string | number
  name: string
  photo: string
  rate: number
  /** what is in stock */
  detail: string
  isOut: boolean
  /** how much of it is on the bill; empty for none */
  onBill: string
  /** sells well */
  isTop: boolean
}

interface Props {
  label: string
  items: readonly StripItem[]
  /** place of the card that Enter would take; -1 for none */
  highlighted: number
  onPick: (key: StripItem['key']) => void
  /** a long press, or the right button of the mouse */
  onHold?: (key: StripItem['key']) => void
}

/** Cards rendered at first: more than fit into any window. The rest are added as the user scrolls. */
const AT_ONCE = 12

/** Items side by side to be put on a bill with one press. */
export const ItemStrip = memo(function ItemStrip({ label, items, highlighted, onPick, onHold }: Props) {
  const strip = useRef<HTMLFieldSetElement>(null)
  const first = items[0]?.key
  const [scrolled, setScrolled] = useState({ first, cards: AT_ONCE })
  const cards = scrolled.first === first ? scrolled.cards : AT_ONCE
  const isAway = useRef(false)
  useLayoutEffect(() => {
    // the first card is highlighted again after every letter, and measuring its position would force a layout each time
    if (highlighted > 0) strip.current?.children[highlighted].scrollIntoView({ block: 'nearest' })
    else if (isAway.current && first !== undefined) strip.current?.scrollTo({ left: 0 })
  }, [first, highlighted])
  return (
    <fieldset
      ref={strip}
      className={css.strip}
      aria-label={label}
      onWheel={({ currentTarget, deltaX, deltaY }) => {
        if (!deltaX) currentTarget.scrollLeft += deltaY
      }}
      onScroll={({ currentTarget: { scrollLeft, scrollWidth, clientWidth } }) => {
        isAway.current = scrollLeft > 0
        if (scrollLeft + 2 * clientWidth > scrollWidth && cards < items.length)
          setScrolled({ first, cards: cards + AT_ONCE })
      }}
    >
      {items.slice(0, Math.max(cards, highlighted + 2)).map((item, place) => (
        <ItemCard key={item.key} item={item} marked={place === highlighted} onPick={onPick} onHold={onHold} />
      ))}
    </fieldset>
  )
})

interface CardProps extends Pick<Props, 'onPick' | 'onHold'> {
  item: StripItem
  marked: boolean
}

function ItemCard({ item, marked, onPick, onHold }: CardProps) {
  const { key, name, photo, rate, detail, isOut, onBill, isTop } = item
  const press = useLongPress(() => onPick(key), onHold && (() => onHold(key)))
  return (
    <button
      type="button"
      className={classes(css.card, onBill && css.chosen)}
      data-highlighted={marked || undefined}
      {...press}
    >
      <span className={css.head}>
        <ItemPicture name={name} photo={photo} />
        {onBill ? (
          <b className={css.onBill}>{onBill}</b>
        ) : (
          isTop && <Glyph name="star" size={16} filled className={css.top} />
        )}
      </span>
      <span className={css.name}>{name}</span>
      <span className={css.rate}>
        <Price amount={rate} />
      </span>
      <ItemDetail text={detail} isOut={isOut} />
    </button>
  )
}
