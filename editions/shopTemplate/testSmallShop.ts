import { accepted } from '#core/database/refusal.ts'
import { dayLength } from '#editions/shared/ledger/ledger.ts'
import type { TradeStore } from './BooksStore.ts'

/**
 * A shop small enough to work out by hand.
 *
 * Today: bill 3 to Akram (2 filters, 1,200 less 100 discount, 300 paid, cost 800), bill 4 for cash (1 pad, 2,500, cost
 * 2,000), bill 5 cancelled, and 1,000 received from Akram. Before: bill 1 (3,000, 70 days ago) and bill 2 (2,500, 40
 * days ago), both unpaid. So Akram owes 3,000 + 2,500 + 800 − 1,000 = 5,300, and the payment has settled a part of bill 1.
 */
export async function fillSmallShop({ db, shop, kind }: TradeStore, regular: string, now = Date.now()): Promise<void> {
  const daysAgo = (days: number) => now - days * dayLength
  const filter = { item: 'item_filter', name: 'Oil Filter', unit: 'pc', f: 1, price: 600, cost: 0 }
  const pad = { item: 'item_pad', name: 'Brake Pad', unit: 'set', f: 1, price: 2_500, cost: 0 }
  accepted(
    await db.addSupplier('sup_madni', {
      name: 'Madni Traders',
      phone: '0321-7654321',
      opening: 1_000,
      createdAt: daysAgo(90),
    }),
  )
  accepted(
    await db.addItem(filter.item, {
      name: filter.name,
      brand: 'Local',
      cat: 'filter',
      base: 'pc',
      retail: 600,
      min: 5,
    }),
  )
  accepted(
    await db.addItem(pad.item, { name: pad.name, cat: 'brake', base: 'set', cost: 2_000, retail: 2_500, openD: 10 }),
  )
  accepted(
    await db.addPurchase('pur_1', {
      date: daysAgo(80),
      sup: 'sup_madni',
      lines: [{ ...filter, qty: 10, rate: 400 }],
      paid: 1_500,
    }),
  )
  const akram = {
    name: 'Akram Workshop',
    phone: '0300-1234567',
    kind: regular,
    limit: 5_000,
    sites: ['LEA-1234', 'ABC-55'],
  }
  accepted(await db.addCustomer('cust_akram', { ...akram, createdAt: daysAgo(90) }))
  accepted(await db.addCustomer('cust_bilal', { name: 'Bilal', kind: 'retail' }))
  const udhaar = { cust: 'cust_akram', method: 'udhaar' }
  accepted(
    await db.saveBill('bill_1', { ...udhaar, date: daysAgo(70), site: 'LEA-1234', lines: [{ ...filter, qty: 5 }] }),
  )
  accepted(await db.saveBill('bill_2', { ...udhaar, date: daysAgo(40), site: 'ABC-55', lines: [{ ...pad, qty: 1 }] }))
  accepted(
    await db.saveBill('bill_3', {
      ...udhaar,
      date: now,
      lines: [{ ...filter, qty: 2 }],
      disc: 100,
      paid: 300,
      salesman: 'Asif',
      smPct: 2,
    }),
  )
  accepted(await db.saveBill('bill_4', { date: now, lines: [{ ...pad, qty: 1 }], paid: 2_500 }))
  accepted(await db.saveBill('bill_5', { date: now, lines: [{ ...pad, qty: 3 }], paid: 7_500 }))
  // on its day, which the clock of a test may have left behind
  accepted(await shop.db.upsertDoc(kind.families.bills.write({ cancelled: true }, 'bill_5')))
  accepted(
    await db.addPayment('pay_1', {
      date: now,
      kind: 'cust',
      party: 'cust_akram',
      site: 'LEA-1234',
      amount: 1_000,
      method: 'cheque',
      ref: '881',
    }),
  )
}
