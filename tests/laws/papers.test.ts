import { createElement, isValidElement, type ReactElement, type ReactNode } from 'react'
import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test } from 'vitest'
import { accepted } from '#core/database/refusal.ts'
import { customerKhata } from '#core/khata/shopKhata.ts'
import type { ReceiptData, ReceiptStyle } from '#core/receipts/receipt.ts'
import { buildEstimateSlip, buildSaleReceipt } from '#core/receipts/saleReceipt.ts'
import { addToCart } from '#core/sales/cart/cart.ts'
import { saveEstimate } from '#core/sales/estimates/cartEstimates.ts'
import { ShopContext } from '#core/shop/useShop.ts'
import { receiptWidgetFor } from '#documents/receipt/receiptWidgetFor.tsx'
import { billLayout as partsLayout } from '#editions/autoparts/billLayout.ts'
import { autoPartsData } from '#editions/autoparts/data.ts'
import { autoParts } from '#editions/autoparts/kind.ts'
import { khataLines } from '#editions/generalStore/khata/khataLines.ts'
import { statementOf } from '#editions/generalStore/khata/statement.ts'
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
import { statementDocument } from '#editions/ticketAgency/papers/statement.ts'
import { ticketInvoiceReceipt } from '#editions/ticketAgency/papers/ticketDocuments.ts'
import { parties as agencyParties } from '#editions/ticketAgency/parties/party.ts'
import { tickets as agencyTickets } from '#editions/ticketAgency/tickets/ticket.ts'
import { agencyCalls } from '#editions/tourOperator/access/agency.ts'
import { buildPartyStatement, partyRefFor } from '#editions/tourOperator/khata/partyStatement.ts'
import { statementPaper } from '#editions/tourOperator/khata/statementPaper.tsx'
import { parties as tourParties } from '#editions/tourOperator/parties/party.ts'
import { invoices } from '#editions/tourOperator/travel/lineDocuments/documentFamilies.ts'
import { Invoice } from '#editions/tourOperator/travel/lineDocuments/printLineDocument.tsx'
import { walletBook } from '#editions/wallet/book/shopWallet.ts'
import { walletKhataReceipt } from '#editions/wallet/customers/WalletCustomerScreen.tsx'
import { customerByKey } from '#editions/wallet/customers/walletCustomer.ts'
import { openDevice } from '../openDevice.ts'
import { kinds } from './kinds.ts'
import { openShop } from './openShop.ts'

/** The tour operator draws its papers itself. */
type Paper = ReceiptData | ReactElement

/** The words of a paper, of a receipt as the narrow roll shows them. */
const wordsOf = (paper: Paper, style: ReceiptStyle = 'thermal58') =>
  renderToStaticMarkup(isValidElement(paper) ? paper : receiptWidgetFor(paper, style)).replace(/<[^>]*>/g, '|')

interface Papers {
  /** each with what it has to say: whose it is, what he took and paid in sum, and his entries */
  statements?: readonly [paper: Paper, ...words: string[]][]
  quotation?: Paper
  /** whose they are */
  party: string
  cancelled?: Paper
  /** what the cancelled one says of itself */
  mark?: string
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
  return { statements, party: 'Akram', cancelled: billPaper(books, books.bills.get('bill_1')!, layout).receipt }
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
    party: 'Ali',
    statements: [[statement, '|Ali|', 'Rs 3,000', 'Rs 1,000', 'Rs 2,000', 'Wusool 1,000']],
    cancelled: printShopBill(khata, cancelled).receipt,
  }
}

async function restaurantPapers(): Promise<Papers> {
  const restaurant = testRestaurant()
  const { order } = restaurant.order([restaurant.line('Zinger')], { customer: 'Akram' })
  restaurant.do.cancelOrder(order.uid, 'Ghalat table')
  const shop = await openDevice(restaurant.store, '')
  const cancelled = restaurantBillReceipt(shop, restaurant.stored(order.uid), [])
  return { party: 'Akram', cancelled, mark: 'Ghalat table' }
}

/** Ali takes three pieces for 3,000 and pays 1,000; another bill of his is cancelled or taken back. */
async function traded(kind: keyof typeof kinds) {
  const { shop, device } = await openShop(kinds[kind])
  await shop.sell(3, 'udhaar')
  await shop.receive(1_000, 'cash')
  return { shop, device }
}

async function mainShellPapers(): Promise<Papers> {
  const { shop, device } = await traded('general store')
  const ali = device.customers.rows.find(({ name }) => name === 'Ali')!
  const rows = khataLines(customerKhata(device, ali))
  const part = { rows, carried: 0, balance: ali.balanceToGet, debit: 3_000, credit: 1_000, period: '' }
  const statement = statementOf(device, { name: ali.name, phone: '', secondLine: '' }, part)
  addToCart(device, device.products.rows[0], 1)
  const quotation = buildEstimateSlip(device, (await saveEstimate(device, 'Ali', ''))!)
  const bill = await shop.sell(1, 'cash')
  await shop.takeBack(bill)
  const cancelled = buildSaleReceipt(device, device.sales.byUid(bill)!)
  const words = ['|Ali|', 'PKR 3,000', 'PKR 1,000', 'PKR 2,000', 'Wasool 1,000']
  return { party: 'Ali', statements: [[statement, ...words]], quotation, cancelled, mark: 'RETURNED' }
}

async function walletPapers(): Promise<Papers> {
  const { device } = await traded('wallet')
  const statement = walletKhataReceipt(device, customerByKey(walletBook(device), 'ali')!)
  return { party: 'Ali', statements: [[statement, '|Ali|', 'Rs 3,000', 'Rs 1,000', 'Rs 2,000', 'Udhaar 3,000']] }
}

async function ticketAgencyPapers(): Promise<Papers> {
  const { shop, device } = await traded('air tickets')
  const { receipt } = statementDocument(device, agencyParties.keyOf('ali'), '')
  const ticket = await shop.sell(1, 'cash')
  await shop.cancel(ticket)
  return {
    party: 'Ali',
    statements: [[receipt!, '|Ali (Customer)|', 'Rs 3,000', 'Rs 1,000', 'Rs 2,000']],
    cancelled: ticketInvoiceReceipt(device, device.docs.get(agencyTickets, ticket)!),
    mark: 'Void',
  }
}

async function tourOperatorPapers(): Promise<Papers> {
  const { shop, device } = await traded('tour operator, vouchers')
  const party = partyRefFor(device, tourParties.keyOf('ali'))!
  const statement = statementPaper(device, party, buildPartyStatement(device, party))
  const bill = await shop.sell(1, 'udhaar')
  accepted(await agencyCalls(device).saveDocument({ prefix: 'inv_', values: { status: 'Cancelled' } }, bill))
  const inShop = (page: ReactNode) => createElement(ShopContext, { value: device }, page)
  return {
    party: 'Ali',
    statements: [[inShop(statement.page), '|Ali', '3,000', '1,000', 'Rs 2,000']],
    cancelled: inShop(createElement(Invoice, { shop: device, document: device.docs.get(invoices, bill)! })),
  }
}

test.each<[string, () => Promise<Papers>]>([
  ['autoparts', async () => tradePapers((await testBooks(autoParts, autoPartsData)).books, partsLayout)],
  ['hardware', async () => tradePapers((await testBooks(hardware, hardwareData)).books, hardwareLayout)],
  ['pharmacy', async () => booksPapers((await testBooks(pharmacy, pharmacyData)).books, pharmacyLayout)],
  ['print shop', printShopPapers],
  ['restaurant', restaurantPapers],
  ['main shell', mainShellPapers],
  ['wallet', walletPapers],
  ['ticket agency', ticketAgencyPapers],
  ['tour operator', tourOperatorPapers],
])('every paper of the %s says whose it is, and a cancelled bill that it is cancelled', async (_, make) => {
  const { statements = [], quotation, party, cancelled, mark = 'CANCEL' } = await make()
  for (const [paper, ...words] of statements) for (const word of words) expect(wordsOf(paper)).toContain(word)
  for (const [paper] of statements)
    if (!isValidElement(paper)) for (const cell of paper.tableRows.at(-1)!) expect(wordsOf(paper, 'a4')).toContain(cell)
  if (quotation) expect(wordsOf(quotation)).toContain(`|${party}|`)
  if (!cancelled) return
  expect(wordsOf(cancelled)).toContain(mark)
  expect(wordsOf(cancelled)).toContain(`|${party}|`)
})
