import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test } from 'vitest'
import { accepted } from '#core/database/refusal.ts'
import type { ReceiptData } from '#core/receipts/receipt.ts'
import { receiptWidgetFor } from '#documents/receipt/receiptWidgetFor.tsx'
import { billLayout as partsLayout } from '#editions/autoparts/billLayout.ts'
import { autoPartsData } from '#editions/autoparts/data.ts'
import { autoParts } from '#editions/autoparts/kind.ts'
import { billLayout as hardwareLayout } from '#editions/hardware/billLayout.ts'
import { hardwareData } from '#editions/hardware/data.ts'
import { hardware } from '#editions/hardware/kind.ts'
import { billLayout as pharmacyLayout } from '#editions/pharmacy/counter/billLayout.ts'
import { pharmacyData } from '#editions/pharmacy/data.ts'
import { pharmacy } from '#editions/pharmacy/kind.ts'
import { billPaper as printShopBill } from '#editions/printShop/bills/billPaper.ts'
import { customers } from '#editions/printShop/khata/customer.ts'
import { customerStatementReceipt } from '#editions/printShop/khata/khataPapers.ts'
import { testPrintShop } from '#editions/printShop/testPrintShop.ts'
import { restaurantBillReceipt } from '#editions/restaurant/papers/billReceipt.ts'
import { testRestaurant } from '#editions/restaurant/testRestaurant.ts'
import type { BooksStore, TradeStore } from '#editions/shopTemplate/BooksStore.ts'
import { type BillLayout, billPaper } from '#editions/shopTemplate/papers/billPaper.ts'
import { booksQuotationReceipt } from '#editions/shopTemplate/papers/quotationPaper.ts'
import { customerStatement, supplierStatement } from '#editions/shopTemplate/parties/khataPapers.ts'
import { testBooks } from '#editions/shopTemplate/testBooks.ts'
import { openDevice } from '../openDevice.ts'

/** The words of a paper as the narrow roll shows them. */
const slipOf = (receipt: ReceiptData) =>
  renderToStaticMarkup(receiptWidgetFor(receipt, 'thermal58')).replace(/<[^>]*>/g, '|')

interface Papers {
  /** each with what it has to say: whose it is, what he took and paid in sum, and his entries */
  statements?: readonly [ReceiptData, ...string[]][]
  quotation?: ReceiptData
  cancelled: ReceiptData
}

const line = { item: 'item_a', name: 'Maal', unit: 'pc', f: 1, qty: 2, price: 1_500, cost: 0 }

/** A shop in which Akram took goods for 3,000 and paid 1,000, and Madni was owed 700 from before. */
async function booksPapers(books: BooksStore, layout: BillLayout): Promise<Papers> {
  const { db, customers, suppliers, kind } = books
  const supplier = kind.families.suppliers.newId()
  accepted(await db.addCustomer('cust_a', { name: 'Akram' }))
  accepted(await db.addSupplier(supplier, { name: 'Madni', opening: 700 }))
  const bill = { no: 7, date: Date.now(), cust: 'cust_a', method: 'udhaar', lines: [line] }
  await books.shop.db.upsertDoc(kind.families.bills.write(bill, 'bill_1'))
  accepted(await db.addPayment('pay_1', { kind: 'cust', party: 'cust_a', amount: 1_000, method: 'cash' }))
  const statements: Papers['statements'] = [
    [customerStatement(books, customers.get('cust_a')!), '|Akram|', 'Rs 3,000', 'Rs 1,000', 'Rs 2,000', 'Wusool 1,000'],
    [supplierStatement(books, suppliers.get(supplier)!), '|Madni|', 'Maal 700'],
  ]
  await books.shop.db.upsertDoc(kind.families.bills.write({ cancelled: true }, 'bill_1'))
  return { statements, cancelled: billPaper(books, books.bills.get('bill_1')!, layout).receipt }
}

async function tradePapers(books: TradeStore, layout: BillLayout): Promise<Papers> {
  const papers = await booksPapers(books, layout)
  accepted(await books.db.addItem(line.item, { name: line.name }))
  const quotation = accepted(await books.db.addQuotation('quo_1', { cust: 'cust_a', rate: 'retail', lines: [line] }))
  return { ...papers, quotation: booksQuotationReceipt(books, quotation, layout) }
}

async function printShopPapers(): Promise<Papers> {
  const { khata, order, pay, cust } = await testPrintShop()
  const { uid } = await order(3_000, {})
  await pay(1_000)
  const statement = customerStatementReceipt(khata, khata.get(customers, cust)!)
  const cancelled = accepted(await khata.db.changeOrder(uid, { cancelled: true }))
  return {
    statements: [[statement, '|Ali|', 'Rs 3,000', 'Rs 1,000', 'Rs 2,000', 'Wusool 1,000']],
    cancelled: printShopBill(khata, cancelled).receipt,
  }
}

async function restaurantPapers(): Promise<Papers> {
  const restaurant = testRestaurant()
  const { order } = restaurant.order([restaurant.line('Zinger')], { customer: 'Akram' })
  restaurant.do.cancelOrder(order.uid, 'Ghalat table')
  const shop = await openDevice(restaurant.store, '')
  return { cancelled: restaurantBillReceipt(shop, restaurant.stored(order.uid), [1]) }
}

test.each<[string, () => Promise<Papers>]>([
  ['autoparts', async () => tradePapers((await testBooks(autoParts, autoPartsData)).books, partsLayout)],
  ['hardware', async () => tradePapers((await testBooks(hardware, hardwareData)).books, hardwareLayout)],
  ['pharmacy', async () => booksPapers((await testBooks(pharmacy, pharmacyData)).books, pharmacyLayout)],
  ['print shop', printShopPapers],
  ['restaurant', restaurantPapers],
])('every slip of the %s says whose it is, and a cancelled bill that it is cancelled', async (kind, make) => {
  const { statements = [], quotation, cancelled } = await make()
  for (const [receipt, ...words] of statements) for (const word of words) expect(slipOf(receipt)).toContain(word)
  if (quotation) expect(slipOf(quotation)).toContain('|Akram|')
  const words = slipOf(cancelled)
  expect(words).toContain('CANCELLED')
  expect(words).toContain(kind === 'print shop' ? '|Ali|' : '|Akram|')
  if (kind === 'restaurant') expect(words).toContain('Ghalat table')
})
