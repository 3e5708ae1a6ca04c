/*
 * Builds the shareable documents for payments, for bought or sold items and for expenses. Each
 * builder reads the record, asks the ledger for what the record doesn't hold, such as names,
 * balances and open amounts, and returns one AgencyDocument with voucher, message, table, summary
 * and slip. The texts of an amount are made once and used in several of these forms, so they
 * agree. A record without a number or reference gets its bill number from the end of its id.
 */
import { present } from '#core/formats/present.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { say } from '#core/formats/say.ts'
import { isPositive, isSettled } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { companyOf } from '../agency.ts'
import type { AgencyExpense, ItemBuy } from '../expenses/expense.ts'
import { ledgerOf } from '../ledger/AgencyLedger.ts'
import { balanceAfter } from '../ledger/ledgerRows.ts'
import type { AgencyPayment } from '../payments/payment.ts'
import { agencyBalanceText, momentText } from '../texts.ts'
import { agencyReceiptData, pairs, slipBlocks } from './agencyReceipt.ts'
import { paymentReceiptPdf } from './pdf/paymentReceiptPdf.ts'
import type { AgencyDocument } from './shareMenu.ts'

/** For a record without a number: the end of its id, short enough for a barcode. */
const numberFromId = (uid: string) =>
  uid
    .slice(uid.indexOf('_') + 1)
    .slice(-10)
    .toUpperCase()

/**
 * Joins the lines as they are, so an empty one leaves a blank line; callers must drop what they
 * don't want.
 */
const message = (shop: ShopController, title: string, ...lines: string[]) =>
  [`*${companyOf(shop).shopName}*`, `*${title}*`, ...lines].join('\n')

/**
 * The direction decides the wording throughout: 'in' makes a receipt with the stamp RECEIVED,
 * anything else a voucher with PAID. Money that has changed hands leaves nothing open on its own
 * paper, so settled is always true.
 */
export function paymentDocument(shop: ShopController, payment: AgencyPayment): AgencyDocument {
  const ledger = ledgerOf(shop)
  const { party, balance: balanceToday } = ledger.accountOf(payment.party)
  const isIn = payment.dir === 'in'
  const title = isIn ? 'Payment Receipt' : 'Payment Voucher'
  // The number can be empty. The bill number then falls back to the reference and at last to the
  // id: 'x_0123456789ab' gives '23456789AB', the last ten characters after the underscore. An id
  // without an underscore is used from its start.
  const [number, name, date, amount] = [
    ledger.voucherNo(payment),
    ledger.partyName(payment.party),
    dateText(payment.date),
    money(payment.amount),
  ]
  // This balance goes on the voucher, the summary and the slip. It is a different figure from
  // balanceToday, so the two must not be swapped.
  const [newBalance, balance] = [say('New balance', 'Ab balance'), agencyBalanceText(balanceAfter(ledger, payment))]
  const headers = [say('Applied to', 'Kahan lagi'), 'Amount']
  // One row for each due that the payment was set against, with the part of the money that went to
  // it.
  const rows = ledger.allocationsOf(payment).map(({ due, amount }) => [due.label, money(amount)])
  // Without allocations the spread adds nothing, so the voucher draws no table, and slipBlocks
  // falls back to its empty defaults and prints the party alone.
  const table = rows.length > 0 ? { tableHeader: headers, tableRows: rows } : {}
  return {
    title: `${title} ${number} - ${name}`,
    subtitle: date,
    receipt: agencyReceiptData(shop, {
      title,
      subtitle: isIn ? say('Amount received', 'Raqam wasool hui') : say('Amount paid', 'Raqam ada ki gayi'),
      billNo: number || payment.ref || numberFromId(payment.uid),
      customerName: name,
      customerPhone: party.phone,
      metaRows: pairs(
        [isIn ? 'Receipt #' : 'Voucher #', number],
        ['Date', momentText(payment)],
        ['Mode', payment.mode],
        ['Ref', payment.ref],
        ['Note', payment.note],
      ),
      ...table,
      unitBlocks: slipBlocks(name, table),
      summaryRows: [[newBalance, balance]],
      totalLabel: isIn ? 'Received' : 'Paid',
      total: payment.amount,
      settled: true,
      stamp: isIn ? 'RECEIVED' : 'PAID',
    }),
    // A function, so the PDF is built only when it is asked for.
    pdf: () => paymentReceiptPdf(shop, payment),
    text: message(
      shop,
      title,
      `${name} - ${date}`,
      `*${amount}* (${payment.mode})`,
      // a paper keeps the balance that the payment left, a message tells today's
      `${newBalance}: ${agencyBalanceText(balanceToday)}`,
    ),
    sections: [{ title: say('Applied to (FIFO)', 'Kahan lagi (FIFO)'), headers, rows, right: [1] }],
    summary: [
      ['Amount', amount],
      ['Mode', payment.mode],
      ['Balance', balance],
    ],
    slip: {
      title: title.toUpperCase(),
      rows: [
        ['Party', name],
        ['Date', date],
        ['Mode', payment.mode],
        ['Amount', amount],
        ['Balance', balance],
      ],
    },
  }
}

/** The buyer's receipt of an item, or the supplier's voucher. */
export function itemDocument(shop: ShopController, buy: ItemBuy, isSale: boolean): AgencyDocument {
  // One item record can have two sides, a supplier and a buyer, and isSale picks which of them
  // this document is for. Party, total, labels and open amount must all come from the same side.
  const ledger = ledgerOf(shop)
  const party = ledger.records.parties.get(isSale ? buy.soldTo : buy.supplier)
  const { title, subtitle, total, paidLabel } = isSale
    ? {
        title: 'Sale Receipt',
        subtitle: say('Item / service sale', 'Saman / service sale'),
        total: buy.sale,
        paidLabel: 'Received',
      }
    : {
        title: 'Purchase Voucher',
        subtitle: say('Item purchase', 'Saman khareed'),
        total: buy.buy,
        paidLabel: 'Paid',
      }
  // The party may not be found. A sale then goes to a cash customer; a purchase gets an empty
  // name, and the voucher shows the title in its place unless there is a phone.
  const name = party?.name ?? (isSale ? 'Cash customer' : '')
  // The ledger gives what is still open, and the paid part is derived from it: a total of 10,000
  // with 4,000 left means 6,000 paid and the stamp PARTIAL. Settled is tested first, so an item
  // with nothing left is PAID even if its total was zero.
  const left = ledger.itemOutstanding(buy, isSale)
  const paid = roundMoney(total - left)
  const settled = isSettled(left)
  const [headers, rows] = [['Item', 'Detail', 'Amount'], [[buy.item, buy.detail, money(total)]]]
  // On thermal paper slipBlocks makes this one line under 'Detail', the last heading but one.
  const table = { tableHeader: headers, tableRows: rows }
  // Only the message uses this form; the table has a column for the detail.
  const item = buy.detail ? `${buy.item} (${buy.detail})` : buy.item
  return {
    title: `${title} - ${buy.item}`,
    subtitle: momentText(buy),
    receipt: agencyReceiptData(shop, {
      ...{ title, subtitle, total, settled },
      billNo: buy.ref || numberFromId(buy.uid),
      customerName: name,
      customerPhone: party?.phone ?? '',
      metaRows: pairs(
        ['Date', momentText(buy)],
        ['Mode', buy.mode],
        ['Ref', buy.ref],
        !isSale && [say('Sold to', 'Becha'), buy.soldTo && ledger.partyName(buy.soldTo)],
      ),
      ...table,
      unitBlocks: slipBlocks(name, table),
      summaryRows: [
        [paidLabel, money(paid)],
        [say('Balance', 'Baqi'), money(left)],
      ],
      totalLabel: 'Total',
      stamp: settled ? 'PAID' : isPositive(paid) ? 'PARTIAL' : 'UNPAID',
    }),
    text: message(
      shop,
      title,
      `${name} - ${dateText(buy.date)}`,
      item,
      `*${money(total)}*`,
      ...present(isPositive(paid) && `${paidLabel}: ${money(paid)}`),
    ),
    sections: [{ title, headers, rows, right: [2] }],
    summary: [
      ['Party', name],
      ['Amount', money(total)],
      [paidLabel, money(paid)],
      ['Mode', buy.mode],
    ],
    slip: {
      title: title.toUpperCase(),
      rows: [
        ['Party', name],
        ['Date', dateText(buy.date)],
        ['Item', buy.item],
        ['Amount', money(total)],
      ],
    },
  }
}

/**
 * An expense has no party, so no customer is set and slipBlocks gets an empty name, which leaves
 * out its party block. The paid flag alone decides both the stamp and whether the total is marked
 * as due.
 */
export function expenseDocument(shop: ShopController, expense: AgencyExpense): AgencyDocument {
  const { category, desc, paidFrom, paid } = expense
  const [title, amount, date] = ['Expense Voucher', money(expense.amount), dateText(expense.date)]
  // The category stands in for a missing description, so the amount never has an empty cell beside
  // it.
  const table = { tableHeader: ['Detail', 'Amount'], tableRows: [[desc || category, amount]] }
  return {
    title: `${title} - ${category}`,
    subtitle: momentText(expense),
    receipt: agencyReceiptData(shop, {
      title,
      subtitle: category,
      billNo: numberFromId(expense.uid),
      metaRows: pairs(
        ['Date', momentText(expense)],
        ['Category', category],
        ['Paid from', paidFrom],
        ['By', expense.by],
      ),
      ...table,
      unitBlocks: slipBlocks('', table),
      totalLabel: 'Amount',
      total: expense.amount,
      settled: paid,
      stamp: paid ? 'PAID' : 'UNPAID',
    }),
    text: message(shop, title, `${category} - ${date}`, desc, `*${amount}* (${paidFrom})`),
    sections: [{ title, headers: ['Category', 'Detail', 'Amount'], rows: [[category, desc, amount]], right: [2] }],
    summary: [
      ['Amount', amount],
      ['Paid from', paidFrom],
    ],
    slip: {
      title: title.toUpperCase(),
      rows: [
        ['Date', date],
        ['Category', category],
        ['Amount', amount],
      ],
    },
  }
}
