/*
 * Draws a kitchen ticket as a strip of HTML that is `width` printer dots wide. `KotPicture` picks
 * a scale for the paper, hands it to the styles as `--k`, and takes number, time, stations and
 * place from the ticket. The round decides the wording: after the first one the ticket is headed
 * as an add-on and its quantities are inverted. `kotNumber` is also used for the customer's bill,
 * so both papers name a ticket alike.
 */
import type { CSSProperties } from 'react'
import { Barcode } from '#documents/codes/Code.tsx'
import { classes } from '#kit/theme/styling.ts'
import type { KitchenTicket } from '../kitchen/ticket.ts'
import { itemQuantity, type OrderLine, type OrderType, orderTypes } from '../orders/order.ts'
import { type restaurantHead, withOthers } from '../settings/settings.ts'
import { dayText, minute, timeText } from '../times.ts'
import css from './KotPicture.module.css'

interface Props {
  ticket: KitchenTicket
  head: ReturnType<typeof restaurantHead>
  /** what a deal on it consists of */
  contentsOf: (line: OrderLine) => string
  /** in dots of the printer */
  width: number
  /**
   * Raises `--heavier` from 0 to 100 for the styles; left out, it counts as false.
   */
  printing?: boolean
}

/**
 * Bill 12 gives `#12` for its first round and `#12-R2` for the second.
 */
export const kotNumber = ({ no, round }: Pick<KitchenTicket, 'no' | 'round'>): string =>
  round > 1 ? `#${no}-R${round}` : `#${no}`

/** A font size at which a short text stays on one line of a box that holds `letters` at the full size. */
const fitted = (text: string, size: number, letters: number): CSSProperties => ({
  fontSize: `calc(${size * Math.min(1, letters / text.length)} * var(--k))`,
  whiteSpace: 'nowrap',
})

const Row = ({ label, value }: { label: string; value: string }) => (
  <div className={css.row}>
    <span>{label}</span>
    <b>{value}</b>
  </div>
)

/**
 * `k` scales the logo, the barcode's height and, through `--k`, the fitted font sizes; `side`
 * reaches the styles as `--side`.
 */
const [wide, narrow] = [
  { k: 1.6, side: '22px' },
  { k: 1.25, side: '14px' },
]

/** A later round is marked, so the kitchen sees that only new items follow. */
const wordsOf = (round: number) =>
  round > 1
    ? { title: 'KOT • ADD-ON', about: `Round ${round} • sirf naye items`, items: '+ NAYE ITEMS' }
    : { title: 'KITCHEN ORDER TICKET', about: 'KOT • Naya order', items: 'ITEMS' }

/**
 * Keyed by `OrderType`, so a new type does not compile until it has a cell. The short words have
 * at most 5 letters and so keep the full size in a cell made for 5.5, and a dine order without a
 * table shows a dash.
 */
const placeCells: Record<OrderType, (place: string) => [label: string, value: string]> = {
  dine: (place) => ['TABLE', place || '-'],
  take: () => ['ORDER', 'TAKE'],
  delivery: () => ['ORDER', 'DLVRY'],
}

/**
 * Without a logo of its own the shop gets the food icon, drawn a little smaller: 40 × 1.6 = 64
 * dots on wide paper instead of 76.8. The icon's path is resolved against the page's base address.
 */
function Letterhead({ head, k }: Pick<Props, 'head'> & { k: number }) {
  const logoSide = (head.logo ? 48 : 40) * k
  return (
    <div className={css.centred}>
      <img
        alt=""
        src={head.logo || new URL('assets/icons/food.png', document.baseURI).href}
        width={logoSide}
        height={logoSide}
      />
      <span className={css.shop}>{head.shopName}</span>
      <span className={css.tagline}>{head.tagline}</span>
      <span>{head.address}</span>
      {head.phone && <b>Ph: {head.phone}</b>}
    </div>
  )
}

/** A kitchen ticket for thermal paper. */
export function KotPicture({ ticket, head, contentsOf, width, printing }: Props) {
  const { no, round, type, lines, note, prep } = ticket
  // Paper of 500 dots or more gets the wide scale; 499 is already narrow.
  const { k, side } = width >= 500 ? wide : narrow
  const words = wordsOf(round)
  // A ticket without a creation time is dated now. The date, the time and the target all start
  // from this one value, so they agree with each other: with a `prep` of 15, an order at 8:10 has
  // its target at 8:25.
  const at = ticket.createdAt || Date.now()
  // Used twice: as chips below the strip and, if there is more than one, as the reason for each
  // row to name its station.
  const stations = withOthers(
    [],
    lines.map(({ st }) => st),
  )
  // Trimmed so that a place of mere spaces counts as empty and shows the dash.
  const place = ticket.place.trim()
  // The barcode names the round even when it is the first, `KOT-12-1`, unlike the printed number
  // `#12`.
  const code = `KOT-${no}-${round}`
  const cells = [['KOT NO', kotNumber(ticket)], placeCells[type](place), ['QTY', String(itemQuantity(ticket))]]
  return (
    <div
      className={css.ticket}
      style={{ width, '--k': `${k}px`, '--side': side, '--heavier': printing ? 100 : 0 } as CSSProperties}
    >
      <Letterhead head={head} k={k} />
      <div className={classes(css.banner, css.inverted)}>
        <span className={css.title}>{words.title}</span>
        {words.about}
      </div>
      <div className={css.strip}>
        {cells.map(([label, value], place) => (
          <div key={label} className={classes(css.cell, place === 0 && css.inverted)}>
            {label}
            <span style={fitted(value, 22, 5.5)}>{value}</span>
          </div>
        ))}
      </div>
      <div className={css.chips}>
        <span className={css.inverted}>{orderTypes[type].label}</span>
        {withOthers(stations, type === 'dine' || place === orderTypes[type].label ? [] : [place]).map((chip) => (
          <span key={chip}>{chip}</span>
        ))}
      </div>
      <div>
        <Row label="Order No" value={`#${no}`} />
        <Row label="Tareekh" value={dayText(at)} />
        <Row label="Waqt" value={timeText(at)} />
      </div>
      <div className={css.heading}>{words.items}</div>
      <div>
        {lines.map((line) => (
          <ItemRow
            key={line.id}
            line={line}
            contents={contentsOf(line)}
            isAddOn={round > 1}
            namesStation={stations.length > 1}
          />
        ))}
      </div>
      <div className={css.dashes} />
      <Row label="Kul items" value={`${lines.length} (${itemQuantity(ticket)} qty)`} />
      {note && (
        <div className={css.box}>
          <div className={css.loud}>ORDER NOTE</div>
          {note}
        </div>
      )}
      <div className={classes(css.box, css.row)}>
        <b>Order: {timeText(at)}</b>
        <b>
          Target: {prep} min - {timeText(at + prep * minute)}
        </b>
      </div>
      <div className={css.centred}>
        <Barcode text={code} width={width - 44} height={36 * k} wholeDots />
        <b className={css.code}>{code}</b>
      </div>
      <div className={css.dashes} />
    </div>
  )
}

interface RowProps {
  line: OrderLine
  contents: string
  isAddOn: boolean
  namesStation: boolean
}

/**
 * The line's own `s` takes precedence, and the deal's contents show only where it is empty. The
 * quantity is fitted to 3 letters: `12x` keeps size 18, while `100x` shrinks to 18 × 3 / 4 = 13.5.
 */
function ItemRow({ line, contents, isAddOn, namesStation }: RowProps) {
  return (
    <div className={css.item} data-keep>
      <span className={classes(css.quantity, isAddOn && css.inverted)} style={fitted(`${line.q}x`, 18, 3)}>
        {line.q}x
      </span>
      <span className={css.texts}>
        <span className={css.name}>{line.n}</span>
        {line.s || contents}
        {line.note && <b className={classes(css.note, css.inverted)}>* {line.note}</b>}
      </span>
      {namesStation && <b className={css.station}>{line.st}</b>}
    </div>
  )
}
