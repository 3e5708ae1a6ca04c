/*
 * Turns an order into the data from which the receipt designs draw a customer's bill or a rider's
 * slip. `restaurantBillReceipt` gathers settings, letterhead and merged lines, and the helpers
 * below it choose title, payment rows, extra blocks and QR code. Two things steer those choices:
 * the order's status, where cancelled outranks the rest, and whether the paper leaves the shop
 * with a delivery. Amounts come from the order functions, so the paper does not work out its own
 * tax or total.
 */
import { formatDate } from '#core/formats/dates.ts'
import { amountText, rateText } from '#core/formats/numberText.ts'
import { roundRupees } from '#core/formats/rounding.ts'
import { dotted } from '#core/formats/texts.ts'
import {
  cancelledStamp,
  filledRows,
  linesBlock,
  type ReceiptBlock,
  type ReceiptData,
  receiptData,
  usualThanks,
} from '#core/receipts/receipt.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { money } from '#kit/formats/money.ts'
import type { KitchenTicket } from '../kitchen/ticket.ts'
import {
  isCollectedInCash,
  isPaidBack,
  itemQuantity,
  lateTotal,
  lineName,
  orderChange,
  orderSubtotal,
  orderTax,
  orderTotal,
  orderTypes,
  paidTotal,
  type RestaurantOrder,
} from '../orders/order.ts'
import { type RestaurantSettings, restaurantHead, restaurantSettingsOf } from '../settings/settings.ts'
import { guestsReachServer, tableMenuLink } from '../tables/menuLink.ts'
import { dayText, timeText } from '../times.ts'
import { kotNumber } from './KotPicture.tsx'
import { cancelLines, cancelledTitle, mergedLines, taxLabel } from './slipTexts.ts'

/**
 * The customer's bill, or the rider's slip, for the receipt designs. Its kitchen `tickets` may have come from a bill that was
 * merged into it.
 */
export function restaurantBillReceipt(
  shop: ShopController,
  order: RestaurantOrder,
  tickets: readonly Pick<KitchenTicket, 'no' | 'round'>[],
  forRider = false,
): ReceiptData {
  const settings = restaurantSettingsOf(shop)
  const head = restaurantHead(shop)
  // A paid bill carries the time of its payment, an open one that of its creation. The QR text
  // gets the same value, so both name the same day.
  const date = order.paidAt || order.createdAt || Date.now()
  // Moves the customer from the rows at the top into a block with the address, and leaves out the
  // WiFi, which is for guests in the shop.
  const goesOut = forRider || order.type === 'delivery'
  // Lines are joined only if all these fields agree. Price and note are among them because a
  // joined row prints one rate and one note. Two equal pizzas make one row, and `Kul items` then
  // reads `1 (2 qty)`.
  const items = mergedLines(order.lines, ['m', 'n', 's', 'p', 'note'])
  // The order of the spreads matters: the `address` below has to come after `head`, whose plain
  // address it replaces with one that can also carry the NTN.
  return receiptData({
    ...head,
    ...billQr(shop, order, date),
    kind: 'invoice',
    address: [head.address.trim(), settings.ntn && `NTN ${settings.ntn}`].filter(Boolean).join('\n'),
    title: billTitle(order, forRider),
    subtitle: goesOut
      ? `Home Delivery • ${order.status === 'paid' ? order.payMethod : 'Cash on Delivery'}`
      : `${orderTypes[order.type].label} • Sales Invoice`,
    billNo: `QD-${order.no}`,
    barcodeText: String(order.no),
    date,
    customerName: order.customer,
    customerPhone: order.phone,
    paymentMethod: order.payMethod,
    metaRows: [
      ['Bill No', `#${order.no}`],
      ['Tareekh', `${dayText(date)}, ${timeText(date)}`],
      order.type === 'dine' ? ['Table', order.tableName] : ['Order', orderTypes[order.type].label],
      ['Customer', goesOut ? '' : order.customer, 'offPage'],
      ['Cashier', order.by, 'offPage'],
      ['Rider', order.riderName, 'offPage'],
      ['KOT', [...new Set(tickets.map(kotNumber))].join(', '), 'offPage'],
      ['Payment', order.status === 'paid' ? order.payMethod : '', 'offPage'],
    ],
    itemHeader: 'Item',
    items: items.map((line) => ({
      name: lineName(line),
      qtyText: String(line.q),
      rateText: rateText(line.p),
      amountText: amountText(line.p * line.q),
      tags: [line.note].filter(Boolean),
      subText: '',
    })),
    summaryRows: filledRows([
      ['Kul items', `${items.length} (${itemQuantity(order)} qty)`],
      ['Sub Total', money(orderSubtotal(order))],
      ['Discount', ifAny(order.discount, '- ')],
      [taxLabel(order), ifAny(orderTax(order))],
      ['Delivery charges', ifAny(order.delivery)],
    ]),
    totalLabel: riderCollects(order, forRider) ? 'RIDER KO DEIN' : 'GRAND TOTAL',
    total: orderTotal(order),
    paidRows: paidRows(order),
    blocks: billBlocks(order, settings, goesOut),
    stamp: stamps[order.status] ?? stamps.open,
    returned: order.status === 'cancelled',
    settled: order.status === 'paid',
    thanks: settings.billFooter.trim() || usualThanks,
    urduThanks: 'شکریہ! دوبارہ تشریف لائیں',
  })
}

/**
 * A status that is not listed here is stamped as open, UNPAID.
 */
const stamps: Record<string, string> = { open: 'UNPAID', paid: 'PAID', cancelled: cancelledStamp }

/**
 * Zero and negative amounts give an empty text instead of `Rs 0`, so a bill without discount, tax
 * or delivery has no amount in those rows.
 */
const ifAny = (amount: number, sign = '') => (amount > 0 ? sign + money(amount) : '')

/**
 * The order of the checks is the rule: a cancelled bill says so even on the rider's copy, and a
 * delivery keeps its title after it is paid.
 */
function billTitle({ status, type }: RestaurantOrder, forRider: boolean): string {
  if (status === 'cancelled') return cancelledTitle
  if (forRider) return 'RIDER SLIP'
  if (type === 'delivery') return 'DELIVERY BILL'
  return status === 'paid' ? 'CUSTOMER BILL' : 'BILL (UNPAID)'
}

/**
 * Chooses the label of the total. The customer's copy asks to pay the rider for any delivery not
 * yet paid, while the rider's slip goes by `isCollectedInCash`. A cancelled order asks for nothing
 * on either.
 */
function riderCollects(order: RestaurantOrder, forRider: boolean): boolean {
  if (order.status === 'cancelled') return false
  return forRider ? isCollectedInCash(order) : order.type === 'delivery' && order.status !== 'paid'
}

/** The money that was taken, and what of it went back. */
const paidRows = (order: RestaurantOrder) =>
  order.status === 'paid'
    ? filledRows([
        [`Mila (${order.payMethod || 'Cash'})`, money(order.received || orderTotal(order))],
        ['Wapsi (Change)', ifAny(orderChange(order))],
        ['Baqi', ifAny(lateTotal(order))],
      ])
    : filledRows([[`Wapas diye (${order.payMethod})`, isPaidBack(order) ? money(paidTotal(order)) : '']])

/**
 * Customer and WiFi exclude each other through `goesOut`. The WiFi block also needs a network
 * name; a password alone prints nothing.
 */
function billBlocks(
  order: RestaurantOrder,
  { wifiName, wifiPass }: RestaurantSettings,
  goesOut: boolean,
): ReceiptBlock[] {
  const customer = goesOut ? [dotted(order.customer, order.phone), order.address].filter(Boolean) : []
  const wifi =
    !goesOut && wifiName
      ? filledRows([
          ['Naam', wifiName],
          ['Password', wifiPass],
        ])
      : []
  const blocks = [
    linesBlock('Cancel', ...cancelLines(order)),
    linesBlock('Customer / Pata', ...customer),
    linesBlock('Note', ...[order.note].filter(Boolean)),
    { title: 'WiFi', lines: [], pairs: wifi },
  ]
  // Drops blocks with neither lines nor pairs, so that no title stands over an empty space.
  return blocks.filter(({ lines, pairs }) => lines.length + pairs.length > 0)
}

/** The menu's link where guests can open it, else a text that names the bill. */
function billQr(shop: ShopController, order: RestaurantOrder, date: number) {
  const { qrKey, social } = restaurantSettingsOf(shop)
  // The outer trim removes the space that would be left behind when `social` is empty.
  const caption = (text: string) => `${text} ${social.trim()}`.trim()
  // Both are needed: with a key but no server in the guests' reach, the code would open nothing.
  if (qrKey && guestsReachServer(shop))
    return {
      qrData: tableMenuLink(shop),
      qrTitle: 'Menu + feedback',
      qrCaption: caption('QR scan karein, poora menu dekhein.'),
    }
  // Bill 12 over 1,838 gives `QDBILL|12|1838|` and the day as eight digits. The total is rounded
  // to whole rupees.
  return {
    qrData: `QDBILL|${order.no}|${roundRupees(orderTotal(order))}|${formatDate(date, 'yyyyMMdd')}`,
    qrTitle: 'Bill check karein',
    qrCaption: caption(`Counter par bill #${order.no} batayein.`),
  }
}
