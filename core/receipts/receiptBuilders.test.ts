import { expect, test } from 'vitest'
import { estimates } from '../sales/estimates/estimate.ts'
import { saleItems, sales } from '../sales/sale.ts'
import { imeiUnits } from '../serials/imeiRecord.ts'
import { estimateReceipt } from './estimateReceipt.ts'
import { ledgerStatementReceipt } from './ledgerStatementReceipt.ts'
import { totalText } from './receipt.ts'
import { saleInvoiceReceipt } from './saleInvoiceReceipt.ts'
import { udhaarPaymentReceipt } from './udhaarPaymentReceipt.ts'

const shop = { name: 'Madina', address: '', phone: '', currency: 'PKR', businessType: 'general' as const }
const soldAt = new Date(2026, 0, 31, 15, 5).getTime()
const bill = { billNumber: 'A1B-00012', uid: 's', timestamp: soldAt, totalAmount: 1300, grandTotal: 1250.5 }
const items = [
  saleItems.make({ productName: 'Sugar', productUid: 'p', quantity: 1.5, salePrice: 200, totalPrice: 300 }),
  saleItems.make({ productName: 'Tea', quantity: 2, salePrice: 500, totalPrice: 1000 }),
]

test('a cash bill', () => {
  const sale = sales.make({ ...bill, amountPaid: 1250.5, balanceDue: 0.005, discountAmount: 49.5, changeGiven: 49.5 })
  const noteOf = (uid: string) => (uid === 'p' ? { subText: 'چینی', tags: ['MRP 210'] } : undefined)
  const receipt = saleInvoiceReceipt({ shop, sale, items, noteOf, extraRows: [['(+) Delivery', 'PKR 50']] })
  expect(receipt).toMatchObject({
    title: 'SALE INVOICE',
    customerName: 'Walk-in Customer',
    qrData: 'TALLIVO|BILL|A1B-00012|1251|20260131',
    stamp: 'PAID',
    settled: true,
    dueRow: undefined,
  })
  expect(receipt.items[0]).toEqual({
    name: 'Sugar',
    qtyText: '1.5',
    rateText: '200',
    amountText: '300',
    tags: ['MRP 210'],
    subText: 'چینی',
  })
  expect(receipt.metaRows.slice(0, 2)).toEqual([
    ['Bill No', '#A1B-00012'],
    ['Tareekh', '31/01/2026, 03:05 PM'],
  ])
  expect(receipt.summaryRows).toEqual([
    ['Kul items', '2 (3.5 pcs)'],
    ['Sub Total', 'PKR 1,300'],
    ['Discount', '- PKR 49.50'],
    ['(+) Delivery', 'PKR 50'],
  ])
  expect(receipt.paidRows).toEqual([
    ['Cash mila', 'PKR 1,250.50'],
    ['Wapsi (Change)', 'PKR 49.50'],
  ])
})

test.each([
  ['a customer', 'Ali', '0300', ['Customer', 'Mobile']],
  ['who is known by his number alone', '0300', '0300', ['Customer']],
  ['nobody', '', '', ['Customer']],
])('each paper tells the same of %s, in rows or under his name', (_, customerName, customerPhone, labels) => {
  const data = { customer: customerName, phone: customerPhone }
  const estimate = estimates.read({ collection: 'offers', uid: 'es_1', updatedAt: 0, data })
  const papers = [
    saleInvoiceReceipt({ shop, sale: sales.make({ ...bill, customerName, customerPhone }), items, salesman: 'Bilal' }),
    estimateReceipt(shop, estimate, () => undefined),
    udhaarPaymentReceipt(shop, { customerName, customerPhone, amount: 1, balanceBefore: 1, method: 'cash' }),
  ]
  for (const { metaRows, pageRows, ...paper } of papers) {
    expect(metaRows.slice(2, 2 + labels.length).map(([label]) => label)).toEqual(labels)
    expect(pageRows).toEqual(metaRows.slice(0, 3))
    expect([paper.customerName, paper.customerPhone]).toEqual([
      customerName || 'Walk-in Customer',
      labels.length > 1 ? customerPhone : '',
    ])
  }
})

test('the amounts of weighed goods add up to the total', () => {
  const weighed = [
    saleItems.make({ productName: 'Daal', quantity: 1.5, salePrice: 185, totalPrice: 277.5 }),
    saleItems.make({ productName: 'Rice', quantity: 0.75, salePrice: 310, totalPrice: 232.5 }),
    saleItems.make({ productName: 'Ghee', quantity: 0.25, salePrice: 545, totalPrice: 136.25 }),
  ]
  const receipt = saleInvoiceReceipt({ shop, sale: sales.make({ ...bill, grandTotal: 646.25 }), items: weighed })
  expect([receipt.items.map((item) => item.amountText), totalText(receipt)]).toEqual([
    ['277.50', '232.50', '136.25'],
    'PKR 646.25',
  ])
})

test('a bill that no cash has paid is not called a cash bill', () => {
  const sale = sales.make({ ...bill, amountPaid: 1250.5, paymentMethod: 'Cash' })
  const paid = (cash: number) => saleInvoiceReceipt({ shop, sale, items, cash })
  expect([paid(0).metaRows.at(-1), paid(0).paidRows]).toEqual([
    ['Customer', 'Walk-in Customer'],
    [['Paid', 'PKR 1,250.50']],
  ])
  expect(paid(200).metaRows.at(-1)).toEqual(['Payment', 'Cash'])
  const inInstallments = saleInvoiceReceipt({ shop, sale: { ...sale, paymentMethod: 'Qist' }, items, cash: 300 })
  expect(inInstallments.paidRows).toEqual([['Paid', 'PKR 1,250.50']])
})

test('a returned udhaar bill of a phone names the phone, its warranty and the one given for it', () => {
  const sale = sales.make({ ...bill, amountPaid: 250, balanceDue: 1000, isReturned: true, customerName: 'Ali' })
  const unit = (data: Record<string, unknown>) => imeiUnits.read({ collection: 'imei', uid: 'u', updatedAt: 0, data })
  const units = [
    unit({ saleUid: 's', imei: '111', imei2: '222', model: 'Nova', warrantyMonths: 1 }),
    unit({ source: 'tradein', addedAt: soldAt, paidCash: 150, imei: '999', model: 'Old' }),
    unit({ saleUid: 's', imei: '555', model: 'Kept', warrantyDays: 7, soldAt: new Date(2026, 0, 21).getTime() }),
    unit({ saleUid: 'other', imei: '333' }),
    unit({ saleUid: '', imei: '444' }),
  ]
  const receipt = saleInvoiceReceipt({ shop, sale, items, units })
  expect(receipt).toMatchObject({ title: 'MOBILE SALE', stamp: 'RETURNED', settled: false })
  expect(receipt.paidRows).toEqual([
    ['Exchange: Old (999)', 'PKR 150'],
    ['Paid', 'PKR 100'],
  ])
  expect(receipt.dueRow).toEqual(['UDHAAR (BAQI)', 'PKR 1,000'])
  expect(receipt.unitBlocks).toEqual([
    {
      title: 'IMEI • Nova',
      lines: [],
      pairs: [
        ['IMEI 1', '111'],
        ['IMEI 2', '222'],
        ['Warranty', '1 mahine'],
        ['Khatam', '03/03/2026'],
      ],
    },
    {
      title: 'IMEI • Kept',
      lines: [],
      pairs: [
        ['IMEI 1', '555'],
        ['Warranty', '7 din'],
        ['Khatam', '28/01/2026'],
      ],
    },
  ])
  expect(saleInvoiceReceipt({ shop, sale: { ...sale, uid: '' }, items, units }).unitBlocks).toEqual([])
  const laptops = [saleItems.make({ productName: 'Nova Book (IMEI 111)', quantity: 1 })]
  const computerShop = { ...shop, businessType: 'computer' as const }
  const laptopBill = saleInvoiceReceipt({ shop: computerShop, sale, items: laptops, units })
  expect([laptopBill.title, laptopBill.items[0].name]).toEqual(['SALE INVOICE', 'Nova Book (Serial 111)'])
})

test('a payment above the balance clears the khata', () => {
  const payment = { customerName: 'Ali', customerPhone: '', amount: 700, balanceBefore: 500, method: 'bank' }
  expect(udhaarPaymentReceipt(shop, payment, soldAt)).toMatchObject({
    billNo: 'RCV-01311505',
    paymentMethod: 'Bank / JazzCash',
    stamp: 'CLEAR',
    settled: true,
    dueRow: ['BAQI UDHAAR', 'PKR 0'],
    qrData: 'TALLIVO|RCV|RCV-01311505|700|20260131',
  })
  const stamps = [100, 499.66].map((amount) => udhaarPaymentReceipt(shop, { ...payment, amount }, soldAt).stamp)
  expect(stamps).toEqual(['BAQI PKR 400', 'CLEAR'])
})

test('the khata of weighed goods follows from row to row, and the receipt of its payment too', () => {
  const row = { at: soldAt, title: 'Bill', debit: 0, credit: 0 }
  const rows = [
    { ...row, debit: 446.25, balance: 446.5 },
    { ...row, credit: 400, balance: 46.5 },
  ]
  const party = { isSupplier: false, partyName: 'Ali', contacts: [], period: '' }
  const statement = ledgerStatementReceipt(shop, { ...party, rows, openingBalance: 0.25, balance: 46.5 }, soldAt)
  expect(statement.tableRows.map((cells) => cells.slice(2))).toEqual([
    ['', '', '0.25'],
    ['446.25', '', '446.50'],
    ['', '400', '46.50'],
  ])
  expect(totalText(statement)).toBe('PKR 46.50')
  const payment = { customerName: 'Ali', customerPhone: '', amount: 400, balanceBefore: 446.5, method: 'cash' }
  expect(udhaarPaymentReceipt(shop, payment, soldAt)).toMatchObject({
    summaryRows: [['Pichla baqi', 'PKR 446.50']],
    dueRow: ['BAQI UDHAAR', 'PKR 46.50'],
  })
})

test('a long khata shows its last 40 rows behind the balance of the one before, and adds up all', () => {
  const rows = Array.from({ length: 41 }, (_, at) => ({
    at,
    title: 'Bill',
    debit: 10,
    credit: 0,
    balance: 10 * (at + 1),
  }))
  const statement = {
    isSupplier: false,
    partyName: 'Ali',
    contacts: ['0300', '', 'Lahore'],
    openingBalance: 0,
    period: '',
  }
  const receipt = ledgerStatementReceipt(shop, { ...statement, rows, balance: 410 }, soldAt)
  expect(receipt.tableRows).toHaveLength(41)
  expect(receipt.tableRows[0]).toEqual(['', 'Pichla balance', '', '', '10'])
  expect(receipt.summaryRows[0]).toEqual(['Kul bills / udhaar', 'PKR 410'])
  expect(receipt.customerPhone).toBe('0300\nLahore')
  // of a period, and printed
  const part = { openingBalance: 5, rows: rows.slice(1), balance: 405, mostRows: 50 }
  const printed = ledgerStatementReceipt(shop, { ...statement, ...part }, soldAt)
  expect(printed.tableRows).toHaveLength(41)
  expect(printed.summaryRows.slice(0, 2)).toEqual([
    ['Pichla balance', 'PKR 5'],
    ['Kul bills / udhaar', 'PKR 400'],
  ])
  const paidSince = ledgerStatementReceipt(shop, { ...statement, rows, balance: 410, balanceNow: 0 }, soldAt)
  expect(paidSince).toMatchObject({ total: 410, paidRows: [['Aaj ka baqi', 'PKR 0']], stamp: 'CLEAR', blocks: [] })
  const advance = ledgerStatementReceipt(shop, { ...statement, rows: [], balance: -300 }, soldAt)
  const asksForNothing = { stamp: 'ADVANCE', tableRows: [], blocks: [] }
  expect(advance).toMatchObject({ totalLabel: 'ADVANCE (CUSTOMER KA)', total: 300, ...asksForNothing })
  expect(advance.qrData).toBe('TALLIVO|KHATA|Ali|-300|20260131')
})

test('an estimate tells the bill that billed it', () => {
  const data = {
    no: 7,
    at: soldAt,
    discount: 10,
    lines: [{ u: 'p', n: 'Sugar', q: 3, r: 33.335 }],
    charges: [{ n: 'Van', a: 50 }],
  }
  const read = (values: object) =>
    estimates.read({ collection: 'offers', uid: 'es_1', updatedAt: 0, data: { ...data, ...values } })
  const open = estimateReceipt(shop, read({}), () => undefined)
  expect(open).toMatchObject({ stamp: 'ESTIMATE', settled: false, qrData: 'TALLIVO|EST|7|140' })
  expect(totalText(open)).toBe('PKR 140.01')
  expect(estimateReceipt(shop, read({ billNo: 'X-1' }), () => undefined)).toMatchObject({
    stamp: 'BILL #X-1',
    settled: true,
  })
})
