/*
 * Turns the pharmacy's books into seven worksheet specs: medicines, batches, bills, purchases,
 * distributors, customers and payments, in that order. A sheet is made by `sheetOf` from a title,
 * its rows and an object that maps a column heading to a function of the row. Nested data is
 * flattened first, so a purchase line or a batch has a row of its own and carries its parent
 * along. Records refer to one another by uid, and these are resolved to names through `books`
 * while the cells are read.
 */
import type { WorksheetSpec } from '#documents/workbook/writeWorksheetXml.ts'
import { customerBalance, supplierBalance } from '#editions/shopTemplate/parties/balances.ts'
import { methodLabel } from '#editions/shopTemplate/parties/payment.ts'
import { lineNames } from '#editions/shopTemplate/records.ts'
import { billHeadColumns, billMoneyColumns, sheetOf } from '#editions/shopTemplate/settings/booksWorkbook.ts'
import { dateText, dateTimeText } from '#kit/formats/dateText.ts'
import type { PharmacyStore } from '../kind.ts'
import { dosageFormLabel, packingText, stockText } from '../medicines/medicine.ts'
import { distributorName, duesTo } from '../parties/dues.ts'
import { boughtText } from '../purchases/PurchaseLines.tsx'
import { lineValue } from '../purchases/purchase.ts'
import { expiryText } from '../stock/expiry.ts'
import { batchesByExpiry, medicineStock } from '../stock/stock.ts'

/** The sheets of the workbook with all data. */
export const pharmacySheets = (books: PharmacyStore): WorksheetSpec[] => [
  ...stockSheets(books),
  sheetOf('Bills', books.bills.rows, { ...billHeadColumns(books), Dawaiyan: lineNames, ...billMoneyColumns(books) }),
  sheetOf(
    'Purchase',
    books.purchases.rows.flatMap((purchase) => purchase.lines.map((line) => ({ purchase, line }))),
    {
      // Date, bill number and distributor repeat on the rows of all lines of one purchase, so a
      // row can be filtered or sorted without its neighbours.
      Tareekh: ({ purchase }) => dateText(purchase.date),
      'Bill #': ({ purchase }) => purchase.billNo,
      Distributor: ({ purchase }) => distributorName(books, purchase.dist),
      Dawai: ({ line }) => line.name,
      Batch: ({ line }) => line.batch,
      Expiry: ({ line }) => expiryText(line.exp),
      Tadaad: ({ line }) => boughtText(books, line),
      Bonus: ({ line }) => line.bonus,
      Trade: ({ line }) => line.tpUnit,
      // The value of this line, not of the whole purchase, so the column can be summed although
      // the bill's head repeats.
      Raqam: ({ line }) => lineValue(line),
    },
  ),
  ...partySheets(books),
]

/**
 * Amounts of stock go through `stockText` with their medicine, because the packing decides how a
 * number of pieces reads.
 */
const stockSheets = (books: PharmacyStore) => [
  sheetOf('Dawaiyan', books.medicines.rows, {
    Dawai: ({ name }) => name,
    Formula: ({ formula }) => formula,
    Company: ({ company }) => company,
    Qisam: ({ form }) => dosageFormLabel(form),
    Rack: ({ rack }) => rack,
    Packing: packingText,
    Trade: ({ tp }) => tp,
    Retail: ({ rate }) => rate,
    // Stock is worked out from the books for this uid; it is not a field of the medicine's record.
    Stock: (one) => stockText(one, medicineStock(books, one.uid)),
    'Kam se kam': (one) => stockText(one, one.minStock),
    Barcode: ({ barcode }) => barcode,
  }),
  sheetOf(
    'Batches',
    books.medicines.rows.flatMap((medicine) =>
      batchesByExpiry(books, medicine.uid).map((batch) => ({ medicine, ...batch })),
    ),
    {
      // The medicine's name and packing come from the parent that was joined to the batch; the
      // remaining cells read the batch's own fields.
      Dawai: ({ medicine }) => medicine.name,
      Batch: ({ text }) => text,
      Expiry: ({ exp }) => expiryText(exp),
      Stock: ({ medicine, stock }) => stockText(medicine, stock),
      Distributor: ({ dist }) => distributorName(books, dist),
    },
  ),
]

/**
 * What is owed either way is calculated from the books when the sheet is made, while name, phone
 * and terms are read from the record.
 */
const partySheets = (books: PharmacyStore) => [
  sheetOf('Distributors', books.suppliers.rows, {
    Naam: ({ name }) => name,
    Phone: ({ phone }) => phone,
    'Terms (din)': ({ terms }) => terms,
    Dena: ({ uid }) => supplierBalance(books, uid),
    // `duesTo` needs the whole distributor, unlike the balance above, which is found by uid.
    Overdue: (one) => duesTo(books, one).overdue,
  }),
  sheetOf('Customers', books.customers.rows, {
    Naam: ({ name }) => name,
    Phone: ({ phone }) => phone,
    Note: ({ note }) => note,
    Udhaar: ({ uid }) => customerBalance(books, uid),
  }),
  sheetOf('Payments', books.payments.rows, {
    Tareekh: ({ date }) => dateTimeText(date),
    // Any kind other than 'dist' counts as a customer's payment, and the name below is looked up
    // by the same test.
    Qisam: ({ kind }) => (kind === 'dist' ? 'Distributor' : 'Customer'),
    // `party` is a uid in one of two collections, so `kind` has to choose between them before the
    // lookup. A party that is not found leaves the cell empty.
    Naam: ({ kind, party }) => (kind === 'dist' ? books.suppliers : books.customers).get(party)?.name ?? '',
    Tareeqa: ({ method }) => methodLabel(method),
    Ref: ({ ref }) => ref,
    Raqam: ({ amount }) => amount,
  }),
]
