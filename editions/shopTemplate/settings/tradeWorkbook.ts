/*
 * Describes the workbook sheets of a trade shop, from bills and quotations to purchases, parties
 * and payments. `tradeSheets` reads the store's rows at the time of the call and passes them with
 * column maps to `sheetOf`; some headings come from the kind's wording. A kind adds its own
 * columns through `OwnColumns`, while the items' sheet is left to the caller, for which
 * `rateAndStockColumns` gives the closing columns.
 */
import { quantityText } from '#core/formats/numberText.ts'
import type { WorksheetSpec } from '#documents/workbook/writeWorksheetXml.ts'
import { dateText, dateTimeText } from '#kit/formats/dateText.ts'
import type { TradeStore } from '../BooksStore.ts'
import { type BooksBill, billNet } from '../bills/bill.ts'
import type { StockItem } from '../items/item.ts'
import { partyKindOf } from '../items/rates.ts'
import { billPartyName, customerBalance, customerName, supplierBalance, supplierName } from '../parties/balances.ts'
import type { TradeCustomer } from '../parties/party.ts'
import { methodLabel } from '../parties/payment.ts'
import { lineValue } from '../purchases/purchase.ts'
import { quotationNumberText } from '../quotations/quotation.ts'
import { lineNames } from '../records.ts'
import { godamQty, shopFloorQty } from '../stock/stock.ts'
import { billHeadColumns, billMoneyColumns, type Columns, sheetOf } from './booksWorkbook.ts'

/** The last columns of the items' sheet: cost, the rate of each party kind, stock and barcode. */
export const rateAndStockColumns = (books: TradeStore): Columns<StockItem> => ({
  Unit: ({ base }) => base,
  // After the cost comes one column for each party kind, headed by its label. The kind's key is
  // also the name of the item's field, and an item without that rate gives 0.
  Laagat: ({ cost }) => cost,
  ...Object.fromEntries(books.kind.partyKinds.map(({ key, label }) => [label, (item: StockItem) => item[key] ?? 0])),
  // Stock goes out as text in the item's base unit, not as a bare number.
  Godam: ({ uid, base }) => quantityText(godamQty(books, uid), base),
  Dukaan: ({ uid, base }) => quantityText(shopFloorQty(books, uid), base),
  'Kam se kam': ({ min, base }) => quantityText(min, base),
  Rack: ({ rack }) => rack,
  Barcode: ({ barcode }) => barcode,
})

/**
 * Only 'sup' leads to the suppliers; any other kind is looked up among the customers.
 */
export const sidePartyName = (books: TradeStore, { kind, party }: { kind: string; party: string }): string =>
  (kind === 'sup' ? supplierName : customerName)(books, party)

/**
 * Each group is spread in at a fixed spot, and a group left out adds no column. A heading that
 * repeats an earlier one would replace that column's function instead of adding a second column.
 */
interface OwnColumns {
  /** after the vehicle or site of a bill, and after its goods */
  salesman?: Columns<BooksBill>
  tax?: Columns<BooksBill>
  /** after the kind of a customer */
  customer?: Columns<TradeCustomer>
}

/** The sheets from the bills to the payments, which auto parts and hardware have in common. */
export function tradeSheets(books: TradeStore, own: OwnColumns = {}): WorksheetSpec[] {
  const { kind } = books
  const { site, item, items } = kind.words
  // One row for each line of a purchase: three lines give three rows and a purchase without lines
  // gives none. The purchase's own fields, such as truck, kiraya and mazdoori, repeat on each of
  // its rows.
  const purchaseLines = books.purchases.rows.flatMap((purchase) =>
    purchase.lines.map((line) => ({ ...purchase, line })),
  )
  return [
    sheetOf('Bills', books.bills.rows, {
      ...billHeadColumns(books),
      [site]: (bill) => bill.site,
      ...own.salesman,
      // Shows the label of the party kind whose rates the bill used, not an amount.
      Rate: ({ rate }) => partyKindOf(kind, rate).label,
      [items]: lineNames,
      ...own.tax,
      ...billMoneyColumns(books),
    }),
    sheetOf('Quotations', books.quotations.rows, {
      'Q #': quotationNumberText,
      Tareekh: ({ date }) => dateText(date),
      Customer: (quotation) => billPartyName(books, quotation),
      [site]: (quotation) => quotation.site,
      // How many lines the quotation has, not the pieces in them.
      Items: ({ lines }) => lines.length,
      Total: billNet,
      Bill: ({ bill }) => (bill ? 'Haan' : ''),
    }),
    sheetOf('Purchase', purchaseLines, {
      Tareekh: ({ date }) => dateText(date),
      'Bill #': ({ billNo }) => billNo,
      Supplier: ({ sup }) => supplierName(books, sup),
      'Truck / bilty': ({ truck }) => truck,
      [item]: ({ line }) => line.name,
      Miqdar: ({ line }) => quantityText(line.qty, line.unit),
      Rate: ({ line }) => line.rate,
      Raqam: ({ line }) => lineValue(line),
      'Kiraya + mazdoori': ({ kiraya, mazdoori }) => kiraya + mazdoori,
    }),
    ...partySheets(books, own),
  ]
}

const partySheets = (books: TradeStore, own: OwnColumns) => [
  sheetOf('Customers', books.customers.rows, {
    Naam: ({ name }) => name,
    Phone: ({ phone }) => phone,
    Qisam: ({ kind }) => partyKindOf(books.kind, kind).customerLabel,
    ...own.customer,
    Limit: ({ limit }) => limit,
    [books.kind.words.site]: ({ sites }) => sites.join(', '),
    // Worked out from the books for each customer, as Dena is for suppliers, and not read from a
    // field of the record.
    Baqi: ({ uid }) => customerBalance(books, uid),
  }),
  sheetOf('Suppliers', books.suppliers.rows, {
    Naam: ({ name }) => name,
    Phone: ({ phone }) => phone,
    Company: ({ company }) => company,
    Dena: ({ uid }) => supplierBalance(books, uid),
  }),
  sheetOf('Payments', books.payments.rows, {
    Tareekh: ({ date }) => dateTimeText(date),
    // The same test as in `sidePartyName`, so the side and the name in a row agree.
    Qisam: ({ kind }) => (kind === 'sup' ? 'Supplier' : 'Customer'),
    Naam: (payment) => sidePartyName(books, payment),
    [books.kind.words.site]: ({ site }) => site,
    Tareeqa: ({ method }) => methodLabel(method),
    Ref: ({ ref }) => ref,
    Raqam: ({ amount }) => amount,
  }),
]
