/*
 * Works out what state a table is in from its open order and kitchen tickets, and draws tables as
 * tiles placed by fractions of the plan's free space. Normally a tile opens its table; in edit
 * mode it is swapped for one that can be moved. A move lives in component state until release,
 * then goes to the database through changeTable, after which the tile falls back to the stored
 * place. The states and section names are also used by the tables screen and dialogs, so labels
 * and counts agree with the tiles.
 */
import { type ComponentProps, type CSSProperties, type KeyboardEvent, type PointerEvent, useRef, useState } from 'react'
import { accepted } from '#core/database/refusal.ts'
import { roundTo3Decimals } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { money } from '#kit/formats/money.ts'
import { classes, toneStyle } from '#kit/theme/styling.ts'
import { restaurantCalls } from '../calls.ts'
import { isActiveTicket, isOnlyPrinted } from '../kitchen/ticket.ts'
import { orderAtTable, orderTotal } from '../orders/order.ts'
import { openOrders, ticketsOfOrder } from '../orders/orderLists.ts'
import { restaurantSettingsOf, withOthers } from '../settings/settings.ts'
import css from './FloorPlan.module.css'
import { type DiningTable, diningTables } from './table.ts'

/**
 * The order of the keys is also the order in which TablesScreen draws its counting pills.
 */
export const tableStates = {
  free: { label: 'Khali', tone: 'neutral' },
  occupied: { label: 'Occupied', tone: 'warning' },
  ready: { label: 'Khana ready', tone: 'success' },
  bill: { label: 'Bill baqi', tone: 'info' },
} as const

type TableState = keyof typeof tableStates

/** A table waits for its food, has food to be served, or has had everything and only the bill is left. */
export function tableState(shop: ShopController, table: DiningTable): TableState {
  const order = orderAtTable(openOrders(shop), table.uid)
  if (!order) return 'free'
  // Tickets that are only printed are left out, so an order with nothing but such tickets counts
  // as having none and stays 'occupied'.
  const tickets = ticketsOfOrder(shop, order).filter((ticket) => !isOnlyPrinted(ticket))
  if (tickets.some(({ status }) => status === 'ready')) return 'ready'
  // The length check matters because some() is false on an empty list: an order without tickets
  // would otherwise show 'bill' at once. With two tickets, one active and none ready, the result
  // is 'occupied'; when neither is active or ready any more it is 'bill'.
  return tickets.length > 0 && !tickets.some(isActiveTicket) ? 'bill' : 'occupied'
}

export function tableSections(shop: ShopController): string[] {
  const all = withOthers(
    restaurantSettingsOf(shop).sections,
    shop.docs.of(diningTables).rows.map(({ section }) => section),
  )
  // At least one name comes back, which TablesScreen relies on when it falls back to names[0].
  // 'Indoor' is also the default section of a table.
  return all.length > 0 ? all : ['Indoor']
}

interface TileProps extends ComponentProps<'button'> {
  table: DiningTable
  isChosen?: boolean
  onOpen?: () => unknown
}

/**
 * The remaining button props are spread after onClick, so an onClick passed by a caller would
 * replace onOpen. The caller's style likewise comes after the tone and wins over it.
 */
export function TableTile({ table, isChosen, onOpen, style, ...button }: TileProps) {
  // A table can have several open orders, and the tile shows their sum: two bills of 500 and 300
  // read as 800. With none, it shows the seats and no state label.
  const orders = useShop(openOrders).filter((order) => order.table === table.uid)
  const { label, tone } = tableStates[useShop((shop) => tableState(shop, table))]
  return (
    <button
      type="button"
      className={classes(css.tile, css[table.shape], orders.length === 0 && css.free, isChosen && css.chosen)}
      style={{ ...toneStyle(tone), ...style }}
      onClick={onOpen}
      {...button}
    >
      <b>{table.name}</b>
      <span>{orders.length > 0 ? money(sumOf(orders, orderTotal)) : `${table.seats} seats`}</span>
      {orders.length > 0 && <small>{label}</small>}
    </button>
  )
}

interface PlanProps {
  tables: readonly DiningTable[]
  isEditing: boolean
  onOpen: (table: DiningTable) => unknown
}

/**
 * In edit mode the tiles get no onOpen, so letting go of a dragged table does not also open its
 * sheet.
 */
export const FloorPlan = ({ tables, isEditing, onOpen }: PlanProps) => (
  <div className={classes(css.scroller, isEditing && css.editing)}>
    <div className={css.plan}>
      {tables.map((table) =>
        isEditing ? (
          <MovableTile key={table.uid} table={table} />
        ) : (
          <TableTile key={table.uid} table={table} style={placed(table)} onOpen={() => onOpen(table)} />
        ),
      )}
    </div>
  </div>
)

type Point = Pick<DiningTable, 'x' | 'y'>

/**
 * The stylesheet gets the place as custom properties. The cast is needed because CSSProperties
 * does not know such names.
 */
const placed = ({ x, y }: Point) => ({ '--x': x, '--y': y }) as CSSProperties
/**
 * Keeps a part inside the range of the x and y fields: 1.2 becomes 1, -0.1 becomes 0 and 0.12345
 * becomes 0.123.
 */
const onPlan = (part: number) => roundTo3Decimals(Math.min(Math.max(part, 0), 1))
const arrows: Record<string, [number, number]> = {
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
  ArrowUp: [0, -1],
  ArrowDown: [0, 1],
}

/** Follows the pointer, or the arrow keys, and stores its place when it is let go. */
function MovableTile({ table }: { table: DiningTable }) {
  const calls = restaurantCalls(useShopController())
  // Where the pointer was pressed, in client pixels, or undefined when nothing is held. A ref is
  // enough since it does not change what is drawn.
  const grabbed = useRef<Point>(undefined)
  // The unsaved place during a drag; while undefined, the tile is drawn at its stored place.
  const [dragged, setDragged] = useState<Point>()
  // The dragged place is cleared whether the call succeeds or fails, so after a failure the tile
  // goes back to where the database has it.
  const store = async (place: Point) =>
    accepted(await calls.changeTable(table.uid, place).finally(() => setDragged(undefined)))

  function onPointerDown({ currentTarget, pointerId, clientX, clientY }: PointerEvent<HTMLElement>): void {
    // With the capture, moves keep arriving when the pointer slips off the tile, and the end of
    // the capture is what triggers the saving.
    currentTarget.setPointerCapture(pointerId)
    grabbed.current = { x: clientX, y: clientY }
  }
  function onPointerMove({ currentTarget: tile, clientX, clientY }: PointerEvent<HTMLElement>): void {
    // Moves also arrive when a mouse merely passes over the tile, with nothing pressed.
    if (!grabbed.current) return
    // The parent must be the plan itself; an extra element around the tile would change the
    // measure.
    const { clientWidth, clientHeight } = tile.parentElement!
    // The distance is measured from the press and added to the stored place, not to the last
    // dragged one. The tile's own size is taken off the plan's: with a plan of 900 and a tile of
    // 100 pixels, moving 80 to the right adds 80 / 800 = 0.1.
    const x = table.x + (clientX - grabbed.current.x) / (clientWidth - tile.offsetWidth)
    const y = table.y + (clientY - grabbed.current.y) / (clientHeight - tile.offsetHeight)
    setDragged({ x: onPlan(x), y: onPlan(y) })
  }
  // Runs after a normal release and after a cancelled pointer alike. A press without a move leaves
  // dragged undefined, so nothing is written.
  function onLostPointerCapture(): void {
    grabbed.current = undefined
    if (dragged) void store(dragged)
  }
  function onKeyDown(event: KeyboardEvent): void {
    const arrow = arrows[event.key]
    if (!arrow) return
    // Keeps the browser from scrolling the plan as well. Other keys returned above and keep their
    // usual effect.
    event.preventDefault()
    // One press moves the table by 1/40 of the free space and is stored at once, without a dragged
    // state: 0.5 becomes 0.525.
    void store({ x: onPlan(table.x + arrow[0] / 40), y: onPlan(table.y + arrow[1] / 40) })
  }
  return (
    <TableTile
      table={table}
      style={placed(dragged ?? table)}
      data-own-arrows
      {...{ onPointerDown, onPointerMove, onLostPointerCapture, onKeyDown }}
    />
  )
}
