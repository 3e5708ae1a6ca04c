import { expect, test } from 'vitest'
import { billPayment } from '#core/receipts/saleInvoiceReceipt.ts'
import type { Sale, SaleItem } from '#core/sales/sale.ts'
import type { ImeiRecord } from '#core/serials/imeiRecord.ts'
import { printerTestPageText } from './printTestPage.ts'
import { retailInvoiceText } from './retailInvoiceText.ts'
import { printerSafeText } from './slipText.ts'

const shop = { name: 'Madina', address: '', phone: '0300', currency: 'Rs', businessType: 'general' } as const
const sale = {
  billNumber: 'A1B-00012',
  timestamp: new Date(2026, 1, 14, 19, 5).getTime(),
  customerName: 'Ali',
  paymentMethod: 'Udhaar',
  totalAmount: 1170,
  discountAmount: 20,
  grandTotal: 1150,
  amountPaid: 500,
  cashReceived: 500,
  balanceDue: 650,
  isReturned: true,
} as Sale
const phone = { source: 'tradein', addedAt: sale.timestamp, model: 'Nova 2', imei: '35', paidCash: 900 } as ImeiRecord
const items = [
  { productName: 'Banaspati Ghee 1 kg', quantity: 1.5, salePrice: 520, totalPrice: 780 },
  { productName: 'Anday', quantity: 1, salePrice: 390, totalPrice: 390 },
] as SaleItem[]

test('a bill as text fits its paper to the letter', () => {
  const extraLines = [['(+) Delivery', 'Rs 0']] as const
  expect(retailInvoiceText({ shop, sale, items, extraLines, width: 32 })).toBe(
    `================================
             Madina
          PHONE : 0300

         Retail Invoice

Date : 14/02/2026, 07:05 PM
Customer : Ali
Bill No: A1B-00012
Payment Mode: Udhaar
--------------------------------
Item               Qty       Amt
--------------------------------
Banaspati Ghee     1.5    780.00
  1 kg
  1.5 x 520.00
Anday                1    390.00
--------------------------------
Sub Total          2.5   1170.00
(-) Discount               20.00
(+) Delivery                Rs 0
--------------------------------
TOTAL                 Rs 1150.00
--------------------------------
Paid :                 Rs 500.00
Cash tendered:         Rs 500.00
UDHAAR:                Rs 650.00
        *** RETURNED ***

                         E & O.E
================================
`,
  )
})

test('a long text goes on in the next line, and a long label takes the room that its amount leaves', () => {
  const address = 'Dukaan 14-B, Main Bazar, Chowk Yadgar, Kharian'
  const customerName = 'Chaudhry Muhammad Siddique'
  const text = retailInvoiceText({
    ...{ shop: { ...shop, address }, sale: { ...sale, customerName }, items, width: 32 },
    extraLines: [['KUL BAQI (udhaar)', 'PKR 1,800']],
  })
  expect(text).toContain('\nKUL BAQI (udhaar)      PKR 1,800\n')
  expect(text).toContain('\n Dukaan 14-B, Main Bazar, Chowk\n        Yadgar, Kharian\n')
  expect(text).toContain('\nCustomer : Chaudhry Muhammad\nSiddique\n')
})

test.each<[string, Parameters<typeof billPayment>[1], string]>([
  ['a credit note', { cash: 0 }, ''],
  ['a credit note and cash', { cash: 200 }, 'Payment Mode: Cash|Cash tendered:         Rs 200.00'],
  [
    'a phone',
    { units: [phone] },
    'Payment Mode: Cash|Exchange: Nova 2 (35)  Rs 900.00|Cash tendered:         Rs 250.00',
  ],
])('a bill paid with %s calls only money cash', (_, paidWith, said) => {
  const paid = { ...sale, paymentMethod: 'Cash', amountPaid: 1150, cashReceived: paidWith.cash ?? 1150, balanceDue: 0 }
  const text = retailInvoiceText({ shop, sale: paid, items, payment: billPayment(paid, paidWith), width: 32 })
  expect(text.match(/^(Payment|Exchange|Cash).*$/gm)?.join('|') ?? '').toBe(said)
})

test('the IMEI of a phone is never cut, or its buyer had no warranty', () => {
  const productName = 'Galaxy Nova 5 (IMEI 356789012345678)'
  const phones = [{ productName, quantity: 1, salePrice: 62_000, totalPrice: 62_000 }] as SaleItem[]
  const text = (width: number) => retailInvoiceText({ shop, sale, items: phones, width })
  expect(text(32)).toContain('\nGalaxy Nova 5        1  62000.00\n  IMEI 356789012345678\n')
  expect(text(64)).toContain(`\n${productName} `)
})

test('an amount of seven digits keeps its paisa on the narrow roll, and an Urdu name stands before it', () => {
  const stock = [
    { productName: 'باسمتی چاول', quantity: 12, salePrice: 123_456.75, totalPrice: 1_481_481 },
  ] as SaleItem[]
  const text = retailInvoiceText({ shop, sale, items: stock, width: 32 })
  expect(text).toContain(`\n${'باسمتی چاول'.padEnd(18)} 12 1481481.00\n`)
})

test('a slip names goods in Urdu, without the signs that printers lack', () => {
  expect(printerSafeText('6. دودھ • 1 kg — ✔')).toBe('6. دودھ - 1 kg - ')
})

test.each([
  [20, 24],
  [48, 48],
  [100, 64],
])('lines of %i letters are held to %i', (width, held) => {
  expect(retailInvoiceText({ shop, sale, items, width }).split('\n')[0]).toHaveLength(held)
})

test('the test page names its paper and stands in the middle of it', () => {
  const lines = printerTestPageText('58mm', ' ').split('\n')
  expect([lines[0], lines.at(-1)]).toEqual(['='.repeat(32), '='.repeat(32)])
  expect(lines[1]).toBe('            Tallivo')
  expect(printerTestPageText('80', 'Shop').split('\n')[4]).toBe('Paper : 80')
})
