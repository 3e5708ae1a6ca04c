/*
 * Puts an order together and sends it to the kitchen. Submitted search text, scanned codes and
 * taps in the grid lead to pickDish, which fills the shared orderCart, and useListCursor lets the
 * keyboard work on found dishes and cart lines. Wide screens show the cart beside the menu, phones
 * show a bar that opens it as a sheet. Both send through useSending, which hands the cart to
 * sendToKitchen and then either closes the page or keeps a note about the last order.
 */
import { useMemo, useRef, useState } from 'react'
import { dotted, withBarcode } from '#core/formats/texts.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useNumberPlace } from '#core/shop/useNumberPlace.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { requestSync } from '#core/sync/runs/sync.ts'
import { missesOthers } from '#core/sync/runs/syncStatus.ts'
import { useSettings } from '#editions/shared/settings/useSettings.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import { SearchField } from '#kit/fields/SearchField.tsx'
import { cameraScan } from '#kit/files/cameraScan.tsx'
import { rowMarked } from '#kit/formats/matchesSearch.ts'
import { money } from '#kit/formats/money.ts'
import { Page } from '#kit/frame/Page.tsx'
import { useLeaveQuestion, usePage } from '#kit/frame/PageStack.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { Glyph } from '#kit/icons/Glyph.tsx'
import { focusField, hasKeyboard } from '#kit/keyboard/focus.ts'
import { useListCursor } from '#kit/keyboard/useListCursor.ts'
import { useScans } from '#kit/keyboard/useScans.ts'
import { useTypeAnywhere } from '#kit/keyboard/useTypeAnywhere.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirmDiscard } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { openSheet } from '#kit/overlays/openSheet.tsx'
import { useShared } from '#kit/sharedValue.ts'
import { useShortcuts } from '#kit/shortcuts/useShortcuts.ts'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { Slip } from '#kit/surfaces/Slip.tsx'
import { DishGrid, EmptyMenu, useDishFilter } from '../dishes/DishGrid.tsx'
import { menuItems } from '../dishes/menuItem.ts'
import { dishTexts } from '../dishes/searchDishes.ts'
import type { KitchenTicket } from '../kitchen/ticket.ts'
import { orderShortcuts } from '../menu.ts'
import { itemQuantity, orderSubtotal, restaurantOrders } from '../orders/order.ts'
import { openBill } from '../orders/orderViews.tsx'
import { printKot } from '../papers/slipChoosers.tsx'
import { restaurantSettings } from '../settings/settings.ts'
import { CartFoot, CartPanel, setQuantity, useCartHeading } from './CartPanel.tsx'
import { orderCart } from './cart.ts'
import { addCustomItem, editCartLine, pickDish } from './cartDialogs.tsx'
import css from './NewOrderScreen.module.css'
import { pickCartTable } from './pickCartTable.tsx'
import { missedText, noticeSent, type Sent, sendToKitchen } from './sendToKitchen.ts'

interface Props {
  /** what is not sent from here goes, because another order comes back in its place */
  othersWait?: boolean
}

export function NewOrderScreen({ othersWait = false }: Props) {
  const shop = useShopController()
  useNumberPlace()
  const isPhone = useIsPhone()
  const cart = useShared(orderCart)
  const menu = useDocs(menuItems)
  const { cats } = useSettings(restaurantSettings)
  // Inactive dishes are dropped once here, so the grid, the search and the barcodes all pass them
  // over. The memo keeps the same array until `menu` changes.
  const offered = useMemo(() => menu.rows.filter(({ active }) => active), [menu])
  const [text, setText] = useState('')
  // Categories keep the order of the settings, and one without an active dish is left out.
  const { found, chips } = useDishFilter(
    offered,
    cats.filter((name) => offered.some(({ cat }) => cat === name)),
    text,
  )
  // Index in `found` of the dish that submitting takes when the cursor has not chosen another.
  const marked = rowMarked(found, text, dishTexts)
  const { send, sentNote } = useSending()
  const search = useRef<HTMLInputElement & HTMLTextAreaElement>(null)
  const heading = useCartHeading()
  // Lines are lost on leaving only when another order waits, because addToBill then puts the
  // earlier cart back over this one. Otherwise orderCart outlives the screen, and no question is
  // needed.
  useLeaveQuestion(() => !othersWait || cart.lines.length === 0 || confirmDiscard())

  // Tells whether the code belonged to a dish: submit then goes no further, and scan gives no
  // notice. If several dishes share a barcode, the first one counts. A dish with sizes counts as
  // taken once its dialog opens, even if that is dismissed.
  const takeCode = (code: string) => {
    const [item] = withBarcode(code, (stored) => offered.filter(({ barcode }) => barcode === stored))
    if (item) pickDish(item)
    return !!item
  }
  // Blank text counts as zero results even while the grid shows dishes. `latest` is -1 when the
  // line added last has left the cart, since findIndex reports a missing match that way.
  const cursor = useListCursor({
    query: text,
    results: text.trim() ? found.length : 0,
    marked,
    lines: cart.lines.length,
    latest: cart.lines.findIndex(({ id }) => id === cart.latest),
    // A step of -1 on a quantity of 1 asks for 0, so it goes through the same confirmation as
    // `remove`.
    step: (at, by) => setQuantity(shop, cart.lines[at], cart.lines[at].q + by),
    remove: (at) => setQuantity(shop, cart.lines[at], 0),
    open: (at) => editCartLine(cart.lines[at]),
  })
  const notFound = (typed: string) => notice(`"${typed}" menu mein nahi mila`, true)
  // A barcode comes first, then the dish chosen with the cursor, then the marked one. The field is
  // emptied even when nothing matched, ready for the next entry; the notice still names what was
  // typed.
  const submit = (typed: string) => {
    if (!typed.trim()) return
    if (takeCode(typed)) return setText('')
    // `??` and not `||`, because 0 is a real choice: with `chosen` 0 and `marked` 2 the first dish
    // is taken, not the third.
    const item = found[cursor.chosen ?? marked]
    setText('')
    if (item) pickDish(item)
    else notFound(typed.trim())
  }
  // A scan that brings no code ends silently; the notice is for a code that no offered dish has.
  const scan = async () => {
    const code = await cameraScan()
    if (code && !takeCode(code)) notFound(code)
  }
  useScans(takeCode, { searchField: search })
  useTypeAnywhere(() => focusField(search.current))
  // The table shortcut works under the same condition as the table button in the cart: a dine
  // order with no bill attached. Otherwise its handler is undefined.
  useShortcuts(orderShortcuts, {
    'qd.search': () => focusField(search.current),
    'qd.custom': () => addCustomItem(shop),
    'qd.table': cart.type === 'dine' && !cart.attached ? pickCartTable : undefined,
    'qd.send': () => send(false),
    'qd.kot': () => send(true),
  })

  const wideTitle = cart.attached ? 'Bill mein items add karein' : 'POS — New Order'
  // On a phone the note about the last order stands above the cart bar; on wide screens it goes
  // into CartPanel as its child. The count on a dish matches lines by `m` alone, so lines of
  // different sizes belong to the same tile.
  return (
    <Page
      title={isPhone ? heading.short : wideTitle}
      fills
      noticesAtTitle
      bottom={
        isPhone && (
          <Stack gap={8}>
            {sentNote}
            <CartBar send={send} />
          </Stack>
        )
      }
    >
      <div className={css.counter}>
        <section className={css.menu} aria-label="Menu">
          <Stack row gap={8}>
            <div className={css.menu} {...cursor.area}>
              <SearchField
                ref={search}
                label="Item ka naam ya barcode"
                hint="Item ka naam ya barcode…"
                autoFocus={!isPhone && hasKeyboard()}
                value={text}
                onChange={setText}
                onSubmit={submit}
              />
            </div>
            <Button label="Camera scan" icon="scan" iconOnly onPress={scan} />
            <Button label="Custom item" icon="add" iconOnly={isPhone} onPress={() => addCustomItem(shop)} />
          </Stack>
          {chips}
          <div className={css.dishes}>
            {offered.length === 0 && (
              <EmptyMenu title="Menu khali hai. Menu mein items add karein ya demo menu load karein." />
            )}
            {offered.length > 0 && found.length === 0 && <EmptyState icon="search" title="Koi item nahi mila" />}
            <DishGrid
              items={found}
              highlighted={cursor.result}
              onPick={pickDish}
              countOf={({ uid }) => itemQuantity({ lines: cart.lines.filter(({ m }) => m === uid) })}
            />
          </div>
        </section>
        {!isPhone && (
          <section className={css.cart} aria-label="Order">
            <Slip foot={<CartFoot send={send} />}>
              <CartPanel cursor={cursor}>{sentNote}</CartPanel>
            </Slip>
          </section>
        )}
      </div>
    </Page>
  )
}

/** After a new order the way to its bill is offered until it is paid or the next order begins. */
function useSending() {
  const shop = useShopController()
  const page = usePage()
  // The order that the note is about. It stays unset on a pushed page, which closes after sending.
  const [last, setLast] = useState<Sent>()
  const isIdle = useShared(orderCart).lines.length === 0
  // Needs both halves: this order still waits for a sync, and missesOthers holds for the shop.
  // kitchenKnows ends the first half for good.
  const isMissed = useShop((shop) => !!last?.needsSync && missesOthers(shop))
  // The hook must run before anything was sent too, so an empty id stands in for the order then.
  const isUnpaid = useShop(({ docs }) => docs.get(restaurantOrders, last?.order.uid ?? '')?.status === 'open')
  // Resolves to false when nothing was sent, which keeps the phone's sheet open. A pushed page
  // closes, any other stays and shows the note. The exchange is deliberately not awaited, so the
  // next order can begin while the sync still runs.
  async function send(printsTicket: boolean): Promise<boolean> {
    const sent = await sendToKitchen(shop, printsTicket)
    if (!sent) return false
    if (page.pushed) page.close()
    else setLast(sent)
    void followExchange(sent)
    return true
  }
  // A page that has closed cannot show sentNote, so noticeSent reports for it. Otherwise the order
  // counts as known at once if it needs no sync, and else only after shop.until has seen
  // missesOthers turn false.
  async function followExchange(sent: Sent) {
    if (page.pushed) return noticeSent(shop, sent)
    if (sent.needsSync) {
      await requestSync(shop, { pull: true })
      await shop.until(() => !missesOthers(shop))
    }
    kitchenKnows(sent)
  }
  // Compared by identity: if a second order was sent while the first still waited, the late answer
  // for the first must not alter the second's note. The updated copy is a new object, so a
  // repeated call with the old one changes nothing.
  const kitchenKnows = (sent: Sent) => setLast((last) => (last === sent ? { ...sent, needsSync: false } : last))
  // A printed ticket informs the kitchen as well, so the warning ends without waiting for the
  // sync.
  const printTicket = (sent: Sent, ticket: KitchenTicket) => {
    void printKot(shop, ticket)
    kitchenKnows(sent)
  }
  // What the kitchen has not heard of is said until it has, also beside the next order.
  const sentNote = last && (isMissed || (isIdle && isUnpaid)) && (
    <div role="status">
      <InfoBox
        tone={isMissed ? 'danger' : 'success'}
        icon={isMissed ? 'warning' : 'done'}
        action={
          isMissed && last.ticket ? (
            <Button label="KOT print" size="small" onPress={() => printTicket(last, last.ticket!)} />
          ) : (
            <Button label="Bill / Payment" size="small" onPress={() => void openBill(last.order.uid)} />
          )
        }
      >
        {isMissed ? missedText(last) : last.needsSync ? last.saved : last.text}
      </InfoBox>
    </div>
  )
  return { send, sentNote }
}

function CartBar({ send }: { send: (printsTicket: boolean) => Promise<boolean> }) {
  const cart = useShared(orderCart)
  if (cart.lines.length === 0) return null
  const open = () =>
    void openSheet({
      title: 'Cart',
      // No cart is handed over: CartPanel reads orderCart itself, so the sheet follows changes
      // made while it is open.
      content: () => <CartPanel />,
      // Closes only after `send` answered true, so a cart that was not sent stays in view.
      foot: (close) => (
        <Stack grow>
          <CartFoot autoFocus send={async (printsTicket) => (await send(printsTicket)) && close()} />
        </Stack>
      ),
    })
  const label = dotted(
    `Cart (${itemQuantity(cart)})`,
    `${cart.lines.length} items`,
    cart.type === 'dine' && cart.tableName,
    money(orderSubtotal(cart)),
  )
  return <Button label={label} kind="primary" size="main" wide fits end={<Glyph name="chevron" />} onPress={open} />
}
