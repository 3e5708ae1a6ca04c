import { accepted, refusalOf } from '#core/database/refusal.ts'
import { dayKey } from '#core/formats/dates.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { Stepper } from '#kit/buttons/Stepper.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { money } from '#kit/formats/money.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { chooseOption } from '#kit/overlays/chooseOption.tsx'
import { confirm, confirmDelete } from '#kit/overlays/confirm.tsx'
import { inform, notice } from '#kit/overlays/notice.ts'
import { openForm } from '#kit/overlays/openForm.tsx'
import { pickRecord } from '#kit/pickers/pickRecord.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { restaurantCalls } from '../calls.ts'
import {
  itemQuantity,
  lineName,
  lineText,
  type OrderLine,
  orderAtTable,
  orderSearchTexts,
  orderSubtotal,
  orderTotal,
  orderTypes,
  paidTotal,
  placeLabel,
  type RestaurantOrder,
  restaurantOrders,
} from '../orders/order.ts'
import { openOrders } from '../orders/orderLists.ts'
import { Amount } from '../orders/orderViews.tsx'
import { showBillPrintChooser } from '../papers/slipChoosers.tsx'
import { permit, requireAdminPin } from '../staff/access.ts'
import { type DiningTable, diningTables } from '../tables/table.ts'
import { type BillTerms, withTypedTerms } from './billTerms.ts'
import { paymentMethods } from './quickCash.ts'

export async function printUnpaid(shop: ShopController, terms: BillTerms): Promise<void> {
  const order = await withTypedTerms(shop, terms)
  if (order) await showBillPrintChooser(shop, order, { unpaid: true })
}

export async function reprintBill(shop: ShopController, order: RestaurantOrder): Promise<void> {
  if (await permit(shop, 'reprint', 'Bill dobara print – Admin PIN')) await showBillPrintChooser(shop, order)
}

export async function removeLine(shop: ShopController, order: RestaurantOrder, line: OrderLine): Promise<void> {
  const allowed = await permit(shop, 'delete_item', 'Bill se item delete – Admin PIN')
  if (allowed && (await confirmDelete({ title: 'Item hatayein?', text: lineText(line) })))
    accepted(await restaurantCalls(shop).removeOrderLine(order.uid, line.id, allowed.hasAdminPin))
}

interface Closing {
  title: string
  subtitle?: string
  saveLabel: string
  save: (reason: string) => Promise<unknown>
  /** a way in which the bill stays open */
  otherSave?: { label: string; save: () => Promise<unknown> }
}

/** Whether the user has confirmed it, with or without a reason, and it was done. */
async function closeWithReason({ save, otherSave, ...form }: Closing): Promise<boolean> {
  const answer = await openForm({
    ...form,
    width: 420,
    danger: true,
    values: { reason: '' },
    fields: ({ values, set }) => (
      <TextField
        label="Wajah"
        hint="Customer chala gaya…"
        value={values.reason}
        onChange={(reason) => set({ reason })}
      />
    ),
    save: async ({ reason }) => refusalOf((await save(reason.trim())) as object),
    otherSave: otherSave && { ...otherSave, save: async () => refusalOf((await otherSave.save()) as object) },
  })
  return answer !== undefined
}

/** True when it was cancelled. */
export async function cancelBill(shop: ShopController, order: RestaurantOrder): Promise<boolean> {
  const allowed = await permit(shop, 'cancel_order', 'Order cancel – Admin PIN')
  if (!allowed) return false
  return closeWithReason({
    title: `Order #${order.no} cancel?`,
    saveLabel: 'Haan, cancel karein',
    save: (reason) => restaurantCalls(shop).cancelOrder(order.uid, reason, allowed.hasAdminPin),
  })
}

export async function payBackBill(shop: ShopController, order: RestaurantOrder): Promise<void> {
  if (!(await requireAdminPin(shop, 'Paid bill wapas – Admin PIN'))) return
  const sum = money(paidTotal(order))
  const calls = restaurantCalls(shop)
  const isOfToday = dayKey(order.paidAt) === dayKey(Date.now())
  const isPaidBack = await closeWithReason({
    title: `Bill #${order.no}: ${sum} ${order.payMethod} wapas?`,
    subtitle: 'Order khatam ho to kitchen bhi ruk jaye gi',
    saveLabel: 'Order khatam karein',
    save: (reason) => calls.payBackOrder(order.uid, reason, true),
    otherSave: isOfToday ? { label: 'Bill khula rahe', save: () => calls.reopenOrder(order.uid, true) } : undefined,
  })
  if (isPaidBack) notice(`Bill #${order.no} ke ${sum} wapas likh diye`)
}

export async function choosePayMethod(shop: ShopController, order: RestaurantOrder): Promise<void> {
  if (!(await requireAdminPin(shop, 'Payment ka tareeqa badalna – Admin PIN'))) return
  const options = paymentMethods.filter(({ value }) => value !== order.payMethod)
  const method = await chooseOption({
    title: `Bill #${order.no}: payment ka tareeqa`,
    options: options.map(({ value, label, icon }) => ({ key: value, label, icon })),
  })
  if (method) accepted(await restaurantCalls(shop).changePayMethod(order.uid, method, true))
}

/** At a table with an open bill the two are merged, and `show` gets that bill. */
export async function moveBill(
  shop: ShopController,
  order: RestaurantOrder,
  show: (orderId: string) => void,
): Promise<void> {
  const tables = shop.docs.of(diningTables).rows.filter(({ uid }) => uid !== order.table)
  if (tables.length === 0) return inform('Pehle Tables & QR mein tables banayein')
  const billAt = (table: DiningTable) => orderAtTable(openOrders(shop), table.uid)
  const table = await pickRecord({
    title: `Bill #${order.no} kis table par?`,
    hint: 'Table ka naam…',
    records: tables,
    recordKey: ({ uid }) => uid,
    texts: ({ name, section }) => [name, [section]],
    row: (table) => {
      const bill = billAt(table)
      return (
        <>
          <IconBadge icon="table" tone={bill ? 'warning' : 'success'} size={36} />
          <TwoLineText
            title={table.name}
            sub={
              bill
                ? `Bhari: Bill #${bill.no} • ${money(orderTotal(bill))}`
                : `Khali • ${table.section} • ${table.seats} seats`
            }
          />
          <Pill>{bill ? 'Bill milayein' : 'Yahan le jayein'}</Pill>
        </>
      )
    },
  })
  if (!table) return
  const target = billAt(table)
  if (target) return (await mergeBills(shop, target, order, true)) ? show(target.uid) : undefined
  accepted(await restaurantCalls(shop).moveOrderToTable(order.uid, table.uid))
  notice(`Bill #${order.no} ab ${table.name} par`)
}

export async function mergeIntoBill(shop: ShopController, order: RestaurantOrder): Promise<void> {
  const others = openOrders(shop).filter(({ uid }) => uid !== order.uid)
  if (others.length === 0) return inform('Koi aur chalta bill nahi')
  const source = await pickRecord({
    title: `Kaunsa bill Bill #${order.no} mein milayein?`,
    hint: 'Bill #, table…',
    records: others,
    recordKey: ({ uid }) => uid,
    texts: orderSearchTexts,
    row: (other) => (
      <>
        <TwoLineText
          title={`Bill #${other.no} • ${placeLabel(other)}`}
          sub={`${itemQuantity(other)} items • ${orderTypes[other.type].label}`}
        />
        <Amount value={orderTotal(other)} />
      </>
    ),
  })
  if (source) await mergeBills(shop, order, source)
}

async function mergeBills(
  shop: ShopController,
  target: RestaurantOrder,
  source: RestaurantOrder,
  guestsMove = false,
): Promise<boolean> {
  const text = `Bill #${source.no} (${placeLabel(source)}, ${money(orderTotal(source))}) ka saman Bill #${target.no} (${placeLabel(target)}) mein aa jaye ga. Bill #${source.no} band ho jaye ga.`
  if (!(await confirm({ title: 'Bill milayein?', text, no: 'Cancel', yes: 'Milayein' }))) return false
  accepted(await restaurantCalls(shop).mergeOrders(target.uid, source.uid, guestsMove))
  notice(`Bill #${source.no} ab Bill #${target.no} mein`)
  return true
}

export async function splitBill(shop: ShopController, order: RestaurantOrder): Promise<void> {
  if (itemQuantity(order) < 2) return inform('Alag karne ke liye kam az kam 2 items chahiye')
  const newId = restaurantOrders.newId()
  const moving = (quantities: Record<string, number>) => ({
    lines: order.lines.map(({ id, p }) => ({ p, q: quantities[id] ?? 0 })),
  })
  await openForm<Record<string, number>>({
    title: `Bill #${order.no} alag karein`,
    subtitle: 'Jo items naye bill mein jayen ge un ki ginti chunein',
    width: 420,
    saveLabel: 'Alag karein',
    values: {},
    fields: ({ values, set }) => (
      <>
        {order.lines.map((line) => (
          <Stack key={line.id} row gap={8} align="center">
            <TwoLineText title={lineName(line)} sub={`${line.q} x ${money(line.p)}`} />
            <Stepper
              whole
              label={lineName(line)}
              max={line.q}
              value={values[line.id] ?? 0}
              onChange={(q) => set({ [line.id]: q })}
            />
          </Stack>
        ))}
        <KeyValueRow
          total
          label={`Naya bill: ${itemQuantity(moving(values))} items`}
          value={<Money amount={orderSubtotal(moving(values))} />}
        />
      </>
    ),
    canSave: (values) => itemQuantity(moving(values)) > 0 && itemQuantity(moving(values)) < itemQuantity(order),
    save: async (values) => {
      const split = accepted(await restaurantCalls(shop).splitOrder(order.uid, values, newId))
      return split
        ? void inform(`Naya Bill #${split.no} ban gaya - Billing list mein hai`)
        : 'Bill abhi badla hai. Dobara kholein.'
    },
  })
}
