import { describe, expect, it } from 'vitest'
import type { DocFamily } from '../database/documents/docFamily.ts'
import { formatDate } from '../formats/dates.ts'
import { purchaseBills } from '../purchases/purchaseBill.ts'
import { sales } from '../sales/sale.ts'
import { buildCustomerKhata } from './customerKhata.ts'
import { installmentPlans } from './installmentPlan.ts'
import { finalizeKhata } from './khata.ts'
import { customers, suppliers } from './party.ts'
import { customerPayments, supplierPayments } from './partyPayment.ts'
import { buildSupplierKhata, supplierKhataText } from './supplierKhata.ts'

const doc = <V>(family: DocFamily<V>, data: Partial<V>) =>
  family.read({ collection: '', uid: 'd', updatedAt: 0, data: { ...data } })
const sale = (values: Parameters<typeof sales.make>[0]) => sales.make({ customerUid: 'c', billNumber: '1', ...values })
const ali = customers.make({ uid: 'c', name: 'Ali', createdAt: 5 })
const line = (n: string) => ({ u: '', n, q: 1, r: 1, p: '', pq: 0 })

describe('a customer khata', () => {
  const partly = { timestamp: 10, grandTotal: 1000, amountPaid: 400, balanceDue: 600 }
  it.each([
    ['a cash bill', sale({ grandTotal: 1200, amountPaid: 1200 }), 0, ['Cash / poora diya', 1200, 1200]],
    ['a bill paid in part', sale(partly), 600, ['Kuch diye, baqi udhaar', 1000, 400]],
    ['a bill on udhaar', sale({ grandTotal: 9, balanceDue: 9 }), 9, ['Udhaar', 9, 0]],
    ['a bill paid above its total', sale({ grandTotal: 90, amountPaid: 100 }), 0, ['Cash / poora diya', 90, 90]],
    [
      'a bill by name alone',
      sale({ customerUid: '', customerName: ' ALI ', grandTotal: 9, balanceDue: 9 }),
      9,
      ['Udhaar', 9, 0],
    ],
  ])('shows %s', (_case, bill, balanceToGet, row) => {
    const ledger = buildCustomerKhata({ ...ali, balanceToGet }, [], [], [bill, sale({ customerUid: 'other' })])
    expect(ledger.map((entry) => [entry.detail, entry.debit, entry.credit])).toEqual([row])
    expect(ledger[0].balance).toBe(balanceToGet)
  })

  it('comes out even after a return, a payment back and an installment', () => {
    const returned = sale({ ...partly, isReturned: true, returnedAt: 30 })
    const payment = doc(customerPayments, { customerUid: 'c', amount: -50, at: 40 })
    const plan = doc(installmentPlans, {
      customerName: 'ali',
      item: 'Nova 5',
      payments: [{ at: 50, amount: 80, note: 'May' }],
    })
    const ledger = buildCustomerKhata({ ...ali, balanceToGet: -30 }, [payment], [plan], [returned])
    expect(ledger.map((row) => [row.title, row.detail, row.balance])).toEqual([
      ['Bill #1', 'Kuch diye, baqi udhaar', 600],
      ['Bill #1 wapas', 'Return (cash wapas diya)', 0],
      ['Paise wapas diye', 'Advance wapas', 50],
      ['Qist mili', 'Nova 5 • May', -30],
    ])
    for (const [stayed, told] of [
      [400, 'Return (diye hue paise naye bill mein)'],
      [300, 'Return (kuch paise wapas, baqi naye bill mein)'],
    ] as const) {
      const kept = sale({ grandTotal: stayed, amountPaid: stayed, timestamp: 30 })
      const exchanged = buildCustomerKhata(ali, [], [], [kept, returned])
      expect(exchanged.map((row) => row.detail)).toContain(told)
    }
    const renamed = buildCustomerKhata(
      { ...ali, name: 'Ali Khan', balanceToGet: 520 },
      [],
      [doc(installmentPlans, { customerName: 'Ali', saleUid: 's', payments: [{ at: 50, amount: 80, note: '' }] })],
      [sale({ ...partly, uid: 's' })],
    )
    expect(renamed.map((row) => row.title)).toEqual(['Bill #1', 'Qist mili'])
  })
})

describe('a supplier khata', () => {
  const bashir = suppliers.make({ uid: 's', name: 'Bashir', balanceToGive: 200 })
  const bill = doc(purchaseBills, {
    supplierUid: 's',
    at: 1,
    total: 5,
    ref: '7',
    lines: ['a', 'b', 'c', 'd', 'e'].map(line),
  })
  const back = doc(purchaseBills, {
    supplierUid: 's',
    at: 2,
    kind: 'return',
    total: -500,
    paid: -200,
    lines: [line('a')],
  })
  const payment = doc(supplierPayments, { supplierName: 'Bashir', amount: 100, at: 3, note: 'bank' })
  const otherCase = doc(purchaseBills, { supplierName: 'bashir', total: 5 })

  it('has its bills, returns and payments, and what was owed before', () => {
    const ledger = buildSupplierKhata(bashir, [bill, back, otherCase], [payment])
    expect(ledger.map((row) => [row.title, row.detail, row.debit, row.credit, row.balance])).toEqual([
      ['Opening / purana balance', 'Pehle ka hisaab', 595, 0, 595],
      ['Purchase bill #7', 'a, b, c +2', 5, 0, 600],
      ['Maal wapas', 'a • cash wapas mila 200', 0, 300, 300],
      ['Payment di', 'bank', 0, 100, 200],
    ])
    const day = formatDate(bill.at, 'dd/MM/yyyy')
    expect(supplierKhataText({ shopName: 'Dukaan', currency: 'Rs' }, bashir, ledger.toReversed())).toBe(
      `Dukaan\nBashir ka hisaab\n\n${day}  Payment  Rs 100\n${day}  Maal wapas  -Rs 500 (cash wapas Rs 200)\n${day}  Bill #7  Rs 5\n\nBaqi: Rs 200\n`,
    )
  })

  it('owes him what he paid back, also with goods that are worth less', () => {
    const dear = { ...back, paid: -550 }
    const ledger = buildSupplierKhata(bashir, [dear], [{ ...payment, amount: -150 }])
    expect(ledger.map((row) => [row.title, row.debit, row.credit])).toEqual([
      ['Maal wapas', 50, 0],
      ['Paise wapas mile', 150, 0],
    ])
    expect(supplierKhataText({ shopName: '', currency: 'Rs' }, bashir, ledger)).toContain('Paise wapas  Rs 150')
  })
})

describe('the opening row', () => {
  const row = { at: 100, kind: 'pay', title: '', detail: '', debit: 10, credit: 0 } as const
  it.each([
    ['only rounding apart', [row], 10.49, 50, []],
    ['more than the rows', [row], 10.5, 50, [50, 0.5, 0]],
    ['less than the rows', [row], 4, 200, [99, 0, 6]],
    ['without rows', [], 1000, 50, [50, 1000, 0]],
  ])('with a stored balance %s', (_case, rows, stored, createdAt, opening) => {
    const open = finalizeKhata(rows, stored, createdAt).filter((entry) => entry.kind === 'open')
    expect(open.flatMap((entry) => [entry.at, entry.debit, entry.credit])).toEqual(opening)
  })
})
