/*
 * Draws the shared cart of the counter: heading, order type, destination, lines and note, and a
 * foot with the subtotal and two send buttons. The panel and the foot read orderCart themselves,
 * so the wide screen and a phone's sheet show the same cart without handing it around. Changes go
 * back through the functions of cart.ts, and quantities set in a row pass through setQuantity
 * first, which guards removal. Sending is left to the `send` function that the foot is given.
 */
import type { ReactNode } from 'react'
import { dotted } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Segmented } from '#kit/buttons/Segmented.tsx'
import { Stepper } from '#kit/buttons/Stepper.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { money } from '#kit/formats/money.ts'
import { hasKeyboard } from '#kit/keyboard/focus.ts'
import type { ListCursor } from '#kit/keyboard/useListCursor.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { useShared } from '#kit/sharedValue.ts'
import { KeyCap } from '#kit/shortcuts/KeyCap.tsx'
import { useShortcutLabels } from '#kit/shortcuts/shortcuts.ts'
import { Card } from '#kit/surfaces/Card.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { DishPhoto } from '../dishes/DishPhoto.tsx'
import { menuItems } from '../dishes/menuItem.ts'
import { orderShortcuts } from '../menu.ts'
import {
  itemQuantity,
  lineName,
  type OrderLine,
  type OrderType,
  orderSubtotal,
  orderTypes,
  restaurantOrders,
} from '../orders/order.ts'
import { nextOrderNumber } from '../orders/orderLists.ts'
import { confirmItemDelete, usePermission } from '../staff/access.ts'
import { changeCart, changeCartLine, detachCart, type OrderCart, orderCart } from './cart.ts'
import { askDeliveryDetails, editCartLine, mostQuantity } from './cartDialogs.tsx'
import css from './NewOrderScreen.module.css'
import { pickCartTable } from './pickCartTable.tsx'

/**
 * Object.entries gives its keys as plain strings, hence the cast back to OrderType. The choices
 * follow the key order of orderTypes.
 */
const typeChoices = Object.entries(orderTypes).map(([value, { label }]) => ({ value: value as OrderType, label }))

/**
 * An attached cart is headed by its bill and the round that its lines will make: with `rounds` at
 * 2 the full form ends in "Round 3". If no bill is found for `attached`, both forms show the
 * number from nextOrderNumber.
 */
export function useCartHeading(): { short: string; full: string } {
  const { attached } = useShared(orderCart)
  const bill = useShop(({ docs }) => docs.get(restaurantOrders, attached))
  const next = `Order #${useShop(nextOrderNumber)}`
  return bill
    ? { short: `Bill #${bill.no} +`, full: `Bill #${bill.no} • Round ${bill.rounds + 1}` }
    : { short: next, full: next }
}

/**
 * Used by the stepper, the delete button and the screen's list cursor. A positive quantity is
 * capped, so 1000 becomes 999. Zero or less waits for confirmItemDelete first: a refusal leaves
 * the line as it was, and consent passes the value to changeCartLine, which drops lines that are
 * not above 0.
 */
export async function setQuantity(shop: ShopController, line: OrderLine, quantity: number): Promise<void> {
  if (quantity > 0 || (await confirmItemDelete(shop))) changeCartLine(line.id, { q: Math.min(quantity, mostQuantity) })
}

/**
 * Without a `cursor` no row gets a mark, as in the phone's sheet. The `children` stand between the
 * destination and the lines, where the wide screen puts its note about the last order.
 */
export function CartPanel({ cursor, children }: { cursor?: ListCursor; children?: ReactNode }) {
  const cart = useShared(orderCart)
  // Decides wording and icons only. The question itself is asked by setQuantity, whatever this
  // value is.
  const mayDelete = usePermission('delete_item')
  // Detaching keeps the lines and the type for a new order, but empties the table, the customer
  // details and the note.
  const detach = (
    <Button label="Bill se alag karein" icon="close" iconOnly size="small" kind="quiet" onPress={detachCart} />
  )
  // The type can be switched only while no bill is attached, because attachCart takes the type
  // from the bill. The order note appears once there is a line it can belong to.
  return (
    <Stack gap={8}>
      <SectionTitle trailing={cart.attached && detach}>{useCartHeading().full}</SectionTitle>
      {!cart.attached && (
        <Segmented
          label="Order ki qism"
          wide
          choices={typeChoices}
          value={cart.type}
          onChange={(type) => changeCart({ type })}
        />
      )}
      <Destination cart={cart} />
      {children}
      {cart.lines.length === 0 && <EmptyState icon="food" title="Cart khali hai" text="Menu se item chunein" />}
      <div>
        {cart.lines.map((line, at) => (
          <CartLineRow key={line.id} line={line} mayDelete={mayDelete} mark={cursor?.row(at === cursor.line)} />
        ))}
      </div>
      {cart.lines.length > 0 && (
        <TextField
          label="Order note"
          hideLabel
          hint="Kitchen ke liye note"
          size="small"
          icon="note"
          value={cart.note}
          onChange={(note) => changeCart({ note })}
        />
      )}
      {cart.lines.length > 0 && !mayDelete && <Text size="label">Item delete ke liye Admin PIN chahiye</Text>}
    </Stack>
  )
}

/**
 * A 'take' order has no destination, 'dine' needs a table, and the remaining case shows the
 * customer card. With a bill attached neither the table nor the details can be changed here, since
 * they were copied from that bill.
 */
function Destination({ cart }: { cart: OrderCart }) {
  // Stays above the early returns: the type can change between renders, and React needs the same
  // hooks in the same order each time.
  const keyOf = useShortcutLabels(orderShortcuts)
  const { type, attached, tableName, customer, phone, address } = cart
  if (type === 'take') return null
  if (type === 'dine') {
    const label = tableName ? `Table ${tableName}` : 'Table chunein'
    return (
      <Button
        label={label}
        icon="table"
        wide
        disabled={!!attached}
        end={hasKeyboard() && <KeyCap keys={keyOf('qd.table')} />}
        onPress={() => void pickCartTable()}
      />
    )
  }
  return (
    <Card flat space="small" onOpen={attached ? undefined : askDeliveryDetails}>
      <TwoLineText title={dotted(customer, phone) || 'Customer / address likhein'} sub={address} />
    </Card>
  )
}

interface LineProps {
  line: OrderLine
  mayDelete: boolean
  /**
   * What the cursor's row() returns, spread on the outermost element of the line.
   */
  mark?: ReturnType<ListCursor['row']>
}

/**
 * A line with an empty `m` is a custom item: it gets no photo and says "Custom" in place of a
 * size. The lock button does the same as Delete, which is to ask setQuantity for 0.
 */
function CartLineRow({ line, mayDelete, mark }: LineProps) {
  const shop = useShopController()
  // The photo comes from the menu item as it is now, while name, size and price are those stored
  // in the line.
  const photo = useShop(({ docs }) => docs.get(menuItems, line.m)?.photo)
  return (
    <div className={css.line} {...mark}>
      {line.m && <DishPhoto name={line.n} photo={photo} size={34} />}
      <button type="button" className={css.texts} onClick={() => void editCartLine(line)}>
        <b>{line.n}</b>
        <small>{dotted(line.m ? line.s : 'Custom', money(line.p))}</small>
        {line.note && <small>{line.note}</small>}
      </button>
      <Stepper
        label={lineName(line)}
        value={line.q}
        onChange={(quantity) => setQuantity(shop, line, quantity)}
        onOpen={() => void editCartLine(line, true)}
      />
      <b className={css.amount}>
        <Money amount={line.p * line.q} />
      </b>
      <Button
        label={mayDelete ? 'Delete' : 'Admin PIN'}
        icon={mayDelete ? 'delete' : 'lock'}
        iconOnly
        size="small"
        kind="quiet"
        onPress={() => setQuantity(shop, line, 0)}
      />
    </div>
  )
}

interface FootProps {
  /**
   * Gets true from the print button and false from the main one. The result is not used here, so a
   * caller can wrap the function, as the phone's sheet does to close itself afterwards.
   */
  send: (printsTicket: boolean) => unknown
  /** for a sheet: else its first field has the focus, and a phone covers half the cart with its keys */
  autoFocus?: boolean
}

export function CartFoot({ send, autoFocus }: FootProps) {
  const cart = useShared(orderCart)
  const keyOf = useShortcutLabels(orderShortcuts)
  // Shared by both buttons, so an empty cart can be sent by neither. `as const` keeps `size` a
  // literal type instead of widening it to string.
  const button = { size: 'main', disabled: cart.lines.length === 0 } as const
  return (
    <Stack gap={8}>
      <KeyValueRow
        total
        label={`Subtotal (${itemQuantity(cart)} items)`}
        value={<Money amount={orderSubtotal(cart)} />}
      />
      <Stack row gap={8}>
        <Button {...button} label="KOT print" onPress={() => send(true)} />
        <Stack grow>
          <Button
            {...button}
            wide
            kind="primary"
            autoFocus={autoFocus}
            label={cart.attached ? 'Bill mein add' : 'Send to Kitchen'}
            end={hasKeyboard() && <KeyCap keys={keyOf('qd.send')} />}
            onPress={() => send(false)}
          />
        </Stack>
      </Stack>
    </Stack>
  )
}
