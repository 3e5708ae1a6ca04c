import { expect, test } from 'vitest'
import type { BusinessType } from '../kinds.ts'
import { fileStem, moneyText, type ReceiptData, receiptData, totalText, withCopyLabel } from './receipt.ts'
import { receiptQrPayload } from './receiptQrPayload.ts'

const receipt = (values: Partial<ReceiptData>) =>
  receiptData({
    kind: 'invoice',
    businessType: 'general',
    shopName: 'Madina Store',
    tagline: 'General Store',
    address: '',
    phone: '',
    title: 'SALE INVOICE',
    subtitle: 'Cash Memo',
    billNo: 'A1B-00012',
    date: 0,
    customerName: '',
    customerPhone: '',
    paymentMethod: 'Cash',
    metaRows: [],
    summaryRows: [],
    totalLabel: 'TOTAL',
    total: 1250.5,
    currency: 'PKR',
    qrData: '',
    qrTitle: '',
    qrCaption: '',
    barcodeText: '',
    stamp: 'PAID',
    settled: true,
    ...values,
  })

test.each([
  [0.5, 'PKR 1'],
  [-0.5, 'PKR -1'],
  [250.5, 'PKR 251'],
  [1234567, 'PKR 1,234,567'],
])('%f is shown as %s', (amount, shown) => expect(moneyText('PKR', amount)).toBe(shown))

test('a total of its own text wins over the number', () => {
  expect(totalText(receipt({}))).toBe('PKR 1,251')
  expect(totalText(receipt({ totalTextOverride: 'USD 40' }))).toBe('USD 40')
})

test.each<[BusinessType, Partial<ReceiptData>, string]>([
  ['general', {}, 'invoice_A1B-00012'],
  ['medical', { title: ' BILL ', billNo: 'MD/0007' }, 'bill_MD0007'],
  ['hardware', { title: 'DELIVERY CHALLAN' }, 'delivery_A1B-00012'],
  ['hardware', { title: '***' }, 'invoice_A1B-00012'],
  ['easypaisa', { kind: 'slip', title: 'CASH', billNo: 'EP-4F2A9C' }, 'slip_EP-4F2A9C'],
])('the file of a %s document %o is %s', (businessType, values, stem) => {
  expect(fileStem(receipt({ ...values, businessType }))).toBe(stem)
})

test('a copy keeps the blocks and adds its own', () => {
  const block = (title: string) => ({ title, lines: [], pairs: [] })
  const copy = withCopyLabel(receipt({ blocks: [block('Note')] }), 'SHOP COPY', [block('Record')])
  expect(copy.copyLabel).toBe('SHOP COPY')
  expect(copy.blocks.map((block) => block.title)).toEqual(['Note', 'Record'])
})

test('amounts in a QR code are whole rupees with their sign, dates eight digits', () => {
  expect(receiptQrPayload('KHATA', 'Ali | Sons', -1199.5, new Date(2026, 0, 5))).toBe(
    'TALLIVO|KHATA|Ali | Sons|-1200|20260105',
  )
})
