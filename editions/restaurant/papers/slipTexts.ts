/*
 * Composes the restaurant's plain-text slips: bills, kitchen tickets, rider slips, vouchers, stock
 * and menu lists and a test print. Each function describes its slip as a list of SlipLine values,
 * and slipWriter turns that list into text wrapped to the columns of the chosen paper. Entries
 * that do not apply are left in the list as false or '' and vanish in write, which is why
 * conditions stand inline. Most slips go through titled for the shop's head and footer; the
 * kitchen ticket and the test print call write directly.
 */
import type { Expense } from '#core/closing/expense.ts'
import { amountText, quantityText, rateText } from '#core/formats/numberText.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { amountLine, centredLines, slipPaper, wrapLines } from '#documents/print/slipText.ts'
import { money } from '#kit/formats/money.ts'
import { dealContents, hasSizes, type MenuItem, menuItems } from '../dishes/menuItem.ts'
import type { KitchenTicket } from '../kitchen/ticket.ts'
import {
  isCollectedInCash,
  isPaidBack,
  itemQuantity,
  lateTotal,
  lineName,
  type OrderLine,
  orderChange,
  orderSubtotal,
  orderTax,
  orderTotal,
  orderTypes,
  paidTotal,
  type RestaurantOrder,
} from '../orders/order.ts'
import { paperClass, restaurantHead, restaurantSettingsOf, withOthers } from '../settings/settings.ts'
import {
  type InventoryItem,
  isLowStock,
  purchaseDue,
  purchasePaid,
  purchaseTotal,
  type RestaurantPurchase,
} from '../stock/stock.ts'
import { dayText, timeText } from '../times.ts'

/** Breaks a text between words; a word longer than the line is cut into pieces. Blanks at its start are kept. */
function wrapSlipText(text: string, width: number): string[] {
  // The indent is taken off the width and put back before each piece: with 3 blanks on 32 columns
  // the text wraps at 29, so continuation lines align and still fit. The width never falls below
  // 1, even if the indent fills the line. A paragraph without words still yields one line, so the
  // result is never empty.
  return text.split('\n').flatMap((paragraph) => {
    const indent = /^ */.exec(paragraph)![0]
    const lines = wrapLines(paragraph, Math.max(width - indent.length, 1))
    return lines.length > 0 ? lines.map((line) => indent + line) : ['']
  })
}

/** One line of a slip: a text that is wrapped, or a left and a right text. A condition may leave `false` or '' in its place. */
type SlipLine = string | false | readonly [left: string, right: string | number]

/**
 * Leaves an empty line on the slip. It must hold a space, since write drops ''.
 */
const blank = ' '

/** Writes text slips at the width of the restaurant's paper. */
function slipWriter(shop: ShopController) {
  const settings = restaurantSettingsOf(shop)
  const { columns: width } = slipPaper(paperClass(settings))
  const rule = (sign = '-') => sign.repeat(width)
  const middle = (text: string) => centredLines(text, width)
  // The left text wraps in what the value and one space leave over: on 32 columns a value of 5
  // characters leaves 26. Only the last piece shares its line with the value, so a long dish name
  // runs above its amount. Numbers are formatted as amounts; strings are printed as they are.
  function pair(left: string, right: string | number): string[] {
    const value = typeof right === 'number' ? amountText(right) : right
    const lines = wrapSlipText(left, Math.max(width - value.length - 1, 1))
    return [...lines.slice(0, -1), amountLine(lines.at(-1)!, value, width)]
  }
  // Drops the falsy entries, wraps strings, lays out pairs, and ends each resulting line with a
  // newline, the last one included.
  const write = (lines: SlipLine[]) =>
    lines
      .flatMap((line) => (!line ? [] : typeof line === 'string' ? wrapSlipText(line, width) : pair(...line)))
      .map((line) => `${line}\n`)
      .join('')
  // Head and title are already centred when they pass through write; they keep their place because
  // wrapSlipText preserves leading blanks.
  function titled(title: string, lines: SlipLine[], footer = ''): string {
    const { shopName, address, phone } = restaurantHead(shop)
    const head = [shopName, address, phone, settings.ntn && `NTN ${settings.ntn}`].flatMap(middle)
    return write([...head, rule('='), ...middle(title), rule('='), ...lines, rule(), ...middle(footer), blank])
  }
  return { settings, width, rule, middle, write, titled }
}

/** Lines that are equal in these keys become one, in the order of their first appearance. */
export function mergedLines(lines: readonly OrderLine[], keys: readonly (keyof OrderLine)[]): OrderLine[] {
  // The key is the JSON of the values as an array, so neighbouring values cannot run together:
  // "a","bc" and "ab","c" stay apart.
  const groups = Map.groupBy(lines, (line) => JSON.stringify(keys.map((key) => line[key])))
  // Fields outside the keys come from the first line of the group, so a note or id that differs in
  // later lines is lost. Name as a key whatever must stay distinct.
  return [...groups.values()].map((group) => ({ ...group[0], q: itemQuantity({ lines: group }) }))
}

export const taxLabel = ({ taxPct }: RestaurantOrder): string => `Tax ${quantityText(taxPct)}%`

/**
 * A zero or negative amount gives false, and the whole row disappears from the slip.
 */
const ifAny = (label: string, amount: number): SlipLine => amount > 0 && [label, amount]

/** What leads from the dishes to the total, beside the delivery. */
const discountAndTax = (order: RestaurantOrder): SlipLine[] => [
  order.discount > 0 && ['Discount', `-${amountText(order.discount)}`],
  ifAny(taxLabel(order), orderTax(order)),
]

const itemLine = (line: OrderLine): SlipLine => [`${line.q} x ${lineName(line)}`, line.p * line.q]
/**
 * An empty value gives '', so no label is printed with nothing behind it.
 */
const labelled = (label: string, value: string) => value && `${label}: ${value}`

export const cancelledTitle = 'BILL (CANCELLED)'

/** Why a bill was cancelled, and by whom. */
export const cancelLines = ({ status, cancelReason, cancelledBy }: RestaurantOrder): string[] =>
  status === 'cancelled' ? [labelled('Wajah', cancelReason), labelled('Cancel kiya', cancelledBy)].filter(Boolean) : []

export function billSlipText(shop: ShopController, order: RestaurantOrder, unpaid = false): string {
  const { titled, rule, width, settings } = slipWriter(shop)
  const isPaid = order.status === 'paid'
  // A paid bill carries the time of payment; while paidAt is 0 the time of ordering stands in.
  const at = order.paidAt || order.createdAt
  const total = orderTotal(order)
  // The price is among the keys, so p times the merged quantity stays right: 2 and 3 of a dish at
  // 100 become 5 for 500, while the same dish at 120 keeps its own line.
  const items = mergedLines(order.lines, ['m', 'n', 's', 'p'])
  // The unit price gets its own line only on paper of 40 columns or more. Paid shows what was
  // received, or the total where received is 0, and change appears for cash only.
  const lines: SlipLine[] = [
    [`Bill #${order.no}`, orderTypes[order.type].label],
    [dayText(at), timeText(at)],
    order.type === 'dine' && labelled('Table', order.tableName),
    labelled('Customer', order.customer),
    labelled('Phone', order.phone),
    labelled('Address', order.address),
    labelled('Cashier', order.by),
    rule(),
    ['Item', 'Amount'],
    rule(),
    ...items.flatMap((line): SlipLine[] => [itemLine(line), width >= 40 && `    @ ${rateText(line.p)}`]),
    rule(),
    [`Subtotal (${itemQuantity(order)} items)`, orderSubtotal(order)],
    ...discountAndTax(order),
    ifAny('Delivery charges', order.delivery),
    rule('='),
    ['TOTAL', money(total)],
    rule('='),
    isPaid && [`Paid (${order.payMethod})`, order.received || total],
    isPaid && order.payMethod === 'Cash' && ifAny('Change (wapsi)', orderChange(order)),
    isPaid && ifAny('Baqi', lateTotal(order)),
    isPaidBack(order) && [`Wapas diye (${order.payMethod})`, paidTotal(order)],
  ]
  // Must come before the other titles: a cancelled order is not paid, so it would otherwise be
  // headed as an ordinary bill. It also goes without the footer.
  if (order.status === 'cancelled') return titled(cancelledTitle, [...lines, ...cancelLines(order)])
  return titled(isPaid ? 'BILL / RECEIPT' : unpaid ? 'BILL (UNPAID)' : 'BILL', lines, settings.billFooter)
}

/**
 * Carries no prices and no shop head. Lines are not merged, so each note stays under its own dish,
 * and the two blanks at the end leave empty paper below the last rule.
 */
export function kotSlipText(shop: ShopController, ticket: KitchenTicket): string {
  const { write, rule, middle } = slipWriter(shop)
  // Stations appear in the order of their first line on the ticket, each with its dishes under one
  // heading.
  const stations = [...Map.groupBy(ticket.lines, ({ st }) => st)]
  return write([
    ...middle('KITCHEN ORDER TICKET'),
    rule('='),
    [`KOT #${ticket.no}${ticket.round > 1 ? ` (R${ticket.round})` : ''}`, timeText(ticket.createdAt)],
    [orderTypes[ticket.type].label, ticket.place.slice(0, 20)],
    rule(),
    ...stations.flatMap(([station, lines]) => [
      `[${station.toUpperCase()}]`,
      ...lines.flatMap((line) => {
        const contents = dealContents(shop, line)
        return [`${line.q} x ${lineName(line)}`, contents && `   (${contents})`, line.note && `   * ${line.note}`]
      }),
    ]),
    ticket.note && rule(),
    labelled('Note', ticket.note),
    rule(),
    blank,
    blank,
  ])
}

/**
 * Customer, phone and address are printed even when empty, unlike on the bill. The last row gives
 * the full order total in both cases; its label tells the rider whether to collect it or that it
 * is paid.
 */
export function riderSlipText(shop: ShopController, order: RestaurantOrder): string {
  const { titled, rule } = slipWriter(shop)
  return titled('DELIVERY / RIDER SLIP', [
    [`Order #${order.no}`, timeText(order.createdAt)],
    `Rider: ${order.riderName || '-'}`,
    rule(),
    `Customer: ${order.customer}`,
    `Phone: ${order.phone}`,
    `Address: ${order.address}`,
    rule(),
    ...order.lines.map(itemLine),
    rule(),
    ...discountAndTax(order),
    ifAny('Delivery', order.delivery),
    [isCollectedInCash(order) ? 'CASH COLLECT' : `PAID (${order.payMethod})`, money(orderTotal(order))],
  ])
}

/**
 * Each row multiplies quantity by rate, so 2.5 at 200 shows 500. The due row appears only while
 * something is owed.
 */
export function purchaseVoucherText(shop: ShopController, purchase: RestaurantPurchase): string {
  const { titled, rule } = slipWriter(shop)
  return titled('PURCHASE VOUCHER', [
    [dayText(purchase.createdAt), timeText(purchase.createdAt)],
    `Supplier: ${purchase.supplier}`,
    rule(),
    ...purchase.lines.map(({ n, q, u, r }): SlipLine => [`${n} ${amountText(q, 2)}${u} x ${rateText(r)}`, q * r]),
    rule(),
    ['Total', purchaseTotal(purchase)],
    ['Paid', purchasePaid(purchase)],
    ifAny('Baqi (due)', purchaseDue(purchase)),
  ])
}

export function expenseVoucherText(shop: ShopController, expense: Expense): string {
  const { titled, rule } = slipWriter(shop)
  return titled('EXPENSE VOUCHER', [
    [dayText(expense.dateTimestamp), timeText(expense.dateTimestamp)],
    `Category: ${expense.category}`,
    `Detail: ${expense.title}`,
    labelled('Note', expense.note),
    rule(),
    ['AMOUNT', money(expense.amount)],
    blank,
    'Sign: ____________',
  ])
}

export function stockListText(
  shop: ShopController,
  items: readonly InventoryItem[],
  balances: ReadonlyMap<string, number>,
): string {
  const lines = items.map((item): SlipLine => {
    // An item without a balance counts as 0 and is still listed. Low stock is judged on the exact
    // balance; rounding affects only the printed figure.
    const balance = balances.get(item.uid) ?? 0
    return [`${item.name}${isLowStock(item, balance) ? ' (KAM)' : ''}`, quantityText(roundMoney(balance), item.unit)]
  })
  return slipWriter(shop).titled('STOCK', [[dayText(Date.now()), timeText(Date.now())], ...lines])
}

export function menuSlipText(shop: ShopController): string {
  const { titled, settings } = slipWriter(shop)
  const offered = Map.groupBy(
    shop.docs.of(menuItems).rows.filter(({ active }) => active),
    ({ cat }) => cat,
  )
  // An item with sizes is a heading with one priced row per size, and its own price is not shown.
  // Otherwise name and price share a row, with the deal's contents below if there are any.
  const itemLines = (item: MenuItem): SlipLine[] =>
    hasSizes(item)
      ? [item.name, ...item.sizes.map(({ n, p }): SlipLine => [`   ${n}`, p])]
      : [[item.name, item.price], item.deal.length > 0 && `   (${item.deal.join(', ')})`]
  // Items without a category come first and get no heading. Categories with no active item are
  // filtered out, which is what lets the lookup below assume a list.
  const categories = ['', ...withOthers(settings.cats, [...offered.keys()])].filter((category) => offered.has(category))
  return titled(
    'MENU',
    categories.flatMap((category) => [
      blank,
      category && `== ${category.toUpperCase()} ==`,
      ...offered.get(category)!.flatMap(itemLines),
    ]),
  )
}

/**
 * The digits serve as a ruler cut to the paper's columns: at 32 columns the row ends on 2, at 48
 * on 8. If the set width is too large for the paper, that row does not come out whole.
 */
export function testPrintText(shop: ShopController): string {
  const { write, middle, rule, width, settings } = slipWriter(shop)
  return write([
    ...middle(restaurantHead(shop).shopName),
    ...middle(`TEST PRINT ${settings.paperMm} mm`),
    rule(),
    '1234567890'.repeat(5).slice(0, width),
    'Agar upar wali line poori aaye to',
    'paper width sahi hai.',
    rule(),
  ])
}
