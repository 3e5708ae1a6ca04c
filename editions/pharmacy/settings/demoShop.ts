/*
 * Fills an empty pharmacy inside one transaction, in the order in which the records depend on each
 * other: medicines, then distributors with their purchases, then customers, then sales. The
 * medicines are passed along as an array in the order of `samples`, and later steps pick from it
 * by position, so moving a sample changes who supplies it, who takes it regularly and what is
 * sold. All dates are counted back from `tx.now`.
 */
import { liveDocs, nextNo } from '#core/database/documents/familyDocs.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { dayLength } from '#editions/shared/ledger/ledger.ts'
import { addRecord } from '#editions/shopTemplate/records.ts'
import { bills } from '../counter/bill.ts'
import { saleTotals, sellMedicines } from '../counter/sellMedicines.ts'
import { pharmacy } from '../kind.ts'
import { comesInStrips, type Medicine, medicines, unitFactor } from '../medicines/medicine.ts'
import { addMedicine } from '../medicines/medicineWrites.ts'
import { customers, distributors } from '../parties/party.ts'
import { purchases } from '../purchases/purchase.ts'
import { addPurchase } from '../purchases/purchaseWrites.ts'
import { expiryAfter } from '../stock/expiry.ts'

/**
 * `rate` is the price of one piece, while `boxes` counts whole boxes. `months` may be zero or
 * negative, which gives the demo a batch at or past its expiry.
 */
type Sample = [name: string, formula: string, form: string, rate: number, boxes: number, months: number]

/** Each with the boxes that were bought of its older batch, and the months until that expires. */
const samples: Sample[] = [
  ['Aramol 500mg', 'Paracetamol 500mg', 'tab', 4, 6, 14],
  ['Bukharin 500mg', 'Paracetamol 500mg', 'tab', 3.5, 4, 2],
  ['Dardex 400mg', 'Ibuprofen 400mg', 'tab', 7, 3, 9],
  ['Shifamox 500mg', 'Amoxicillin 500mg', 'cap', 18, 2, 1],
  ['Maidazol 20mg', 'Omeprazole 20mg', 'cap', 22, 3, 18],
  ['Sugarmin 500mg', 'Metformin 500mg', 'tab', 5, 8, 20],
  ['Dabaolin 5mg', 'Amlodipine 5mg', 'tab', 9, 1, 11],
  ['Khansil Syrup', 'Dextromethorphan', 'syrup', 165, 2, -1],
  ['Namkeen ORS', 'Oral rehydration salts', 'sachet', 30, 3, 16],
  ['Zakhmi Cream', 'Fusidic acid 2%', 'cream', 240, 1, 0],
]

/**
 * Dealt out by position modulo 3, together with the rack letter: the fifth sample, at index 4,
 * gets 'Chenab Labs' and rack 'B-5'.
 */
const companies = ['Noor Pharma', 'Chenab Labs', 'Ravi Remedies']

/** Fills an empty pharmacy with a week of work. */
export function fillDemoShop(tx: Tx): void {
  // Both tests are needed: a shop without medicines may already have used bill numbers, and then
  // it no longer counts as empty.
  if (liveDocs(tx, medicines).length > 0 || nextNo(tx, bills) > 1) refuse('Demo data sirf khali store mein banta hai')
  // The result keeps the order of `samples`, which `buyFrom` needs to find the boxes and months of
  // a medicine again.
  const stocked = samples.map(([name, formula, form, rate], at) =>
    addMedicine(tx, tx.newDocId(medicines.prefix), {
      name,
      formula,
      form,
      rate,
      company: companies[at % 3],
      rack: `${'ABC'[at % 3]}-${at + 1}`,
      ...(comesInStrips(form) ? { perPatta: 10, perDabba: 10, minStock: 150 } : { perDabba: 12, minStock: 6 }),
      schedule: formula.startsWith('Amoxicillin'),
    }),
  )
  // `entries()` supplies 0 and 1 as `side`, so the two distributors share the medicines by even
  // and odd index. The purchases come before the sales, which draw on this stock.
  for (const [side, name] of ['Madina Distributors', 'Sehat Traders'].entries()) buyFrom(tx, name, side, stocked)
  sellForAWeek(tx, stocked, addCustomers(tx, stocked))
}

/** Two bills with every second medicine: an overdue one, and a recent one with fresh batches of some. */
function buyFrom(tx: Tx, name: string, side: number, stocked: Medicine[]): void {
  const values = { name, phone: `0300-000110${side}`, salesman: ['Naveed', 'Kamran'][side] }
  const dist = addRecord(tx, distributors, tx.newDocId(distributors.prefix), values).uid
  // An empty array drops the medicines of the other side, so each distributor gets five lines.
  // With 100 pieces to the box and a rate of 4, the trade price of a box is 4 × 100 × 0.85 = 340.
  // More than 5 boxes earn one bonus box, as with 6 of the first sample.
  const lines = stocked.flatMap((medicine, at) => {
    const [, , , rate, qty, months] = samples[at]
    const factor = unitFactor(medicine, 'dabba')
    const batch = { batch: `B${410 + at}`, exp: expiryAfter(months, tx.now) }
    const line = { med: medicine.uid, name: medicine.name, ...batch, unit: 'dabba', factor, qty, rate, disc: 0 }
    return at % 2 === side ? { ...line, bonus: qty > 5 ? 1 : 0, tpUnit: Math.round(rate * factor * 0.85) } : []
  })
  // The suffix `N` and an expiry 24 months ahead set these apart from the older batches of the
  // same medicines.
  const fresh = lines.slice(0, 4).map((line) => ({ ...line, batch: `${line.batch}N`, exp: expiryAfter(24, tx.now) }))
  const bill = (billNo: string, daysAgo: number) => ({ dist, billNo, date: tx.now - daysAgo * dayLength })
  addPurchase(tx, tx.newDocId(purchases.prefix), { ...bill(`${7101 + side}`, 70), lines, paid: 2000 })
  // `1 - side` skips the first line for side 0, which leaves three fresh batches, and skips
  // nothing for side 1, which leaves four.
  addPurchase(tx, tx.newDocId(purchases.prefix), { ...bill(`${7340 + side}`, 9), lines: fresh.slice(1 - side) })
  const { payments } = pharmacy.families
  // Dated five days back, so it falls after both bills, which are 70 and 9 days old.
  const payment = { kind: 'dist', party: dist, amount: 5000, date: tx.now - 5 * dayLength }
  addRecord(tx, payments, tx.newDocId(payments.prefix), payment)
}

function addCustomers(tx: Tx, stocked: Medicine[]): string[] {
  // Indexes 5 and 6 are the metformin and the amlodipine, which fit the note 'BP + Sugar' of the
  // customer who gets them.
  const regular = stocked.slice(5, 7).map(({ uid, name }) => ({ med: uid, name, dose: '1 subah', qty: 30 }))
  const people = [
    { name: 'Haji Sadiq', kind: 'regular', note: 'BP + Sugar', doctor: 'Dr. Farooq', regular, reminder: true },
    { name: 'Noor Clinic', kind: 'clinic', opening: 1500 },
    { name: 'Bushra Bibi' },
  ]
  // The uids come back in the order of `people`, so the sales can pick a customer by number.
  return people.map(
    (person, at) =>
      addRecord(tx, customers, tx.newDocId(customers.prefix), { ...person, phone: `0300-000220${at}` }).uid,
  )
}

function sellForAWeek(tx: Tx, stocked: Medicine[], people: string[]): void {
  const methods = ['cash', 'cash', 'udhaar', 'cash', 'card']
  // Oldest bill first, so the bill numbers rise with the dates.
  for (let number = 0; number < 21; number++) {
    // The first medicine runs through indexes 0 to 5 and the second through 6, 0 and 8. The two
    // never coincide: index 0 comes first only when `number` divides by 6, and then the second is
    // 6. Indexes 7 and 9, the batches with -1 and 0 months, are not sold at all.
    const lines = [stocked[number % 6], stocked[[6, 0, 8][number % 3]]].map((medicine) => {
      const unit = medicine.perPatta > 1 ? 'patta' : 'goli'
      return { med: medicine.uid, unit, qty: 1, price: medicine.rate * unitFactor(medicine, unit) }
    })
    const method = methods[number % methods.length]
    const discPct = number % 4 === 0 ? 5 : 0
    // Credit falls on numbers 2, 7, 12 and 17, which pick customers 2, 1, 0 and 2, so all three
    // end up with a credit sale.
    const cust = method === 'udhaar' ? people[number % people.length] : ''
    // Rounds up to the next full hundred: bill 0 has strips for 40 and 90, less 5% about 123.5, so
    // 200 is given.
    const given = Math.ceil(saleTotals(lines, discPct).total / 100) * 100
    // Three bills a day: numbers 0 to 2 give 6 days ago, and 18 to 20 give today.
    const date = tx.now - Math.trunc((20 - number) / 3) * dayLength
    sellMedicines(tx, tx.newDocId(bills.prefix), {
      lines,
      method,
      discPct,
      cust,
      given,
      date,
      parchi: true,
      by: 'demo',
    })
  }
}
