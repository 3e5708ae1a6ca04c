import type { DateRange } from '#core/formats/dates.ts'
import { amountText, quantityText } from '#core/formats/numberText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { billNumberText } from '#editions/shopTemplate/bills/bill.ts'
import { datedIn, periodBills, periodTotals } from '#editions/shopTemplate/dashboard/periodTotals.ts'
import { byBalance, purchaseOpen, purchasePaid } from '#editions/shopTemplate/parties/aging.ts'
import {
  billPartyName,
  customerBalance,
  customerBills,
  customerPayments,
  owedTo,
  payableTotal,
  receivableTotal,
  supplierPayments,
} from '#editions/shopTemplate/parties/balances.ts'
import { asOfToday, dailyReport, dailySection } from '#editions/shopTemplate/reports/booksReports.ts'
import type { BooksReport } from '#editions/shopTemplate/reports/ReportsScreen.tsx'
import { type Report, type ReportSection, tableOf } from '#kit/data/report.ts'
import { dateText, dateTimeText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { batchTexts, linesOf, type PharmacyBill } from '../counter/bill.ts'
import type { PharmacyStore } from '../kind.ts'
import { needsPrescription, stockText, unitWord } from '../medicines/medicine.ts'
import { distributorName, duesTo, pendingClaims } from '../parties/dues.ts'
import type { Distributor } from '../parties/party.ts'
import { type Purchase, purchaseBonus, purchaseTotal } from '../purchases/purchase.ts'
import { returnTotal } from '../returns/return.ts'
import { expiryText } from '../stock/expiry.ts'
import { medicineStock, nearestExpiry, stockCostValue, stockRetailValue } from '../stock/stock.ts'
import { expiredGoods, expiryLoss, medicineSales, type Sales, salesBy } from './sales.ts'

/** Shown over every report. */
export function periodFigures(books: PharmacyStore, range: DateRange): NonNullable<Report['summary']> {
  const { sale, profit } = periodTotals(books, range)
  return [
    ['Sale', money(sale)],
    ['Profit', money(profit)],
    ['Expiry nuqsan', money(expiryLoss(books, range))],
  ]
}

type Made = [section: ReportSection, summary: NonNullable<Report['summary']>]
type Look = Pick<BooksReport<PharmacyStore>, 'icon' | 'tone' | 'title' | 'subtitle'> & { isUndated?: boolean }

const reportOf = (look: Look, make: (books: PharmacyStore, range: DateRange) => Made): BooksReport<PharmacyStore> => ({
  ...look,
  isSentAsTable: true,
  choosesPeriod: !look.isUndated,
  figures: periodFigures,
  make(books, period) {
    const [section, summary] = make(books, period)
    return {
      title: look.title,
      subtitle: look.isUndated ? asOfToday('Aaj tak') : period.name,
      sections: [section],
      summary,
    }
  },
})

const percentText = (part: number, whole: number) => `${amountText(whole > 0 ? (part / whole) * 100 : 0, 1)}%`

const saleCells = ({ sale, profit }: Pick<Sales, 'sale' | 'profit'>) => [sale, profit, percentText(profit, sale)]

function byDay(books: PharmacyStore, range: DateRange): Made {
  const section = dailySection(books, range)
  return [
    // the pharmacy's reports call their last row so
    { ...section, total: section.total?.with(0, 'TOTAL') },
    [
      ['Din', `${section.rows.length}`],
      ['Udhaar', money(periodTotals(books, range).udhaar)],
    ],
  ]
}

function byCompany(books: PharmacyStore, range: DateRange): Made {
  const { medicines: all } = books
  const sold = salesBy(books, range, ({ item }) => all.get(item)?.company || 'Doosri')
  const whole = periodTotals(books, range)
  const rows = sold.map((one) => [one.key, one.bills, ...saleCells(one), percentText(one.sale, whole.sale)])
  const headers = ['Company', 'Bills', 'Sale', 'Profit', 'Margin', 'Hissa']
  const total = ['TOTAL', whole.bills, ...saleCells(whole), '']
  return [
    { headers, rows, total, amounts: [2, 3], right: [4, 5], bars: 5 },
    [
      ['Companies', `${rows.length}`],
      ['Top', sold[0]?.key ?? '—'],
    ],
  ]
}

function byMedicine(books: PharmacyStore, range: DateRange): Made {
  const whole = periodTotals(books, range)
  const rows = medicineSales(books, range).map(({ medicine, ...one }) => [
    medicine?.name ?? '?',
    medicine?.company ?? '',
    one.bills,
    stockText(medicine, one.pieces),
    ...saleCells(one),
  ])
  const headers = ['Dawai', 'Company', 'Bills', 'Tadaad', 'Sale', 'Profit', 'Margin']
  const total = ['TOTAL', '', whole.bills, '', ...saleCells(whole)]
  return [
    { headers, rows, total, amounts: [4, 5], right: [3, 6] },
    [
      ['Dawaiyan', `${rows.length}`],
      ['Top', `${rows[0]?.[0] ?? '—'}`],
    ],
  ]
}

function byStaff(books: PharmacyStore, range: DateRange): Made {
  const whole = periodTotals(books, range)
  const sold = salesBy(books, range, ({ bill }) => bill?.by || 'Owner')
  const rows = sold.map(({ key, bills, sale, profit }) => [key, bills, sale, profit, percentText(sale, whole.sale)])
  const total = ['TOTAL', whole.bills, whole.sale, whole.profit, '100%']
  return [
    { headers: ['Naam', 'Bills', 'Sale', 'Profit', 'Hissa'], rows, total, amounts: [2, 3], right: [4] },
    [['Staff', `${rows.length}`]],
  ]
}

function scheduleRegister(books: PharmacyStore, range: DateRange): Made {
  const { medicines: all } = books
  const rows: string[][] = []
  for (const bill of periodBills(books, range) as PharmacyBill[]) {
    for (const { med, name, alloc, qty, unit, sch } of linesOf(bill)) {
      const medicine = all.get(med)
      if (!sch && !(medicine && needsPrescription(medicine))) continue
      rows.push([
        dateTimeText(bill.date),
        billNumberText(books, bill),
        billPartyName(books, bill),
        bill.doctor,
        name + (medicine?.narcotic ? ' (N)' : ''),
        batchTexts(alloc, ', '),
        quantityText(qty, unitWord(medicine, unit)),
        bill.parchi ? 'Haan' : 'Nahi',
      ])
    }
  }
  const headers = ['Tareekh', 'Bill #', 'Customer', 'Doctor', 'Dawai', 'Batch', 'Tadaad', 'Parchi']
  return [
    { headers, rows },
    [
      ['Entries', `${rows.length}`],
      ['Bina parchi', `${rows.filter((row) => row[7] === 'Nahi').length}`],
    ],
  ]
}

function lossByExpiry(books: PharmacyStore, range: DateRange): Made {
  const { claims, thrownAway, pending, lost } = expiredGoods(books, range)
  const claimed = claims.flatMap(({ date, party, settled, lines }) =>
    lines.map(({ med, name, batch, base, value }) => [
      dateText(date),
      name,
      batch,
      stockText(books.medicines.get(med), base),
      `Claim • ${distributorName(books, party)}`,
      value,
      settled ? 'Mil gaya' : 'Baqi',
    ]),
  )
  const writtenOff = thrownAway.map(({ date, med, batch, qty, value }) => {
    const medicine = books.medicines.get(med)
    return [dateText(date), medicine?.name ?? '?', batch, stockText(medicine, -qty), 'Phenki (nuqsan)', value, '—']
  })
  const all = sumOf(claims, returnTotal)
  const headers = ['Tareekh', 'Dawai', 'Batch', 'Tadaad', 'Kahan gayi', 'Raqam', 'Claim']
  const total = ['TOTAL', '', '', '', '', all + lost, `mila ${amountText(all - pending)}`]
  return [
    { headers, rows: [...claimed, ...writtenOff], total, amounts: [5] },
    [
      ['Claim baqi', money(pending)],
      ['Phenki', money(lost)],
    ],
  ]
}

function stockValue(books: PharmacyStore): Made {
  const inStock = books.medicines.rows
    .filter(({ uid }) => medicineStock(books, uid) > 0)
    .map((one) => ({ one, trade: stockCostValue(books, one), retail: stockRetailValue(books, one) }))
    .sort((a, b) => b.trade - a.trade)
  return [
    tableOf(inStock, [
      ['Dawai', ({ one }) => one.name, { total: `TOTAL (${inStock.length})` }],
      ['Company', ({ one }) => one.company],
      ['Stock', ({ one }) => stockText(one, medicineStock(books, one.uid))],
      ['Trade par', ({ trade }) => trade, 'sum'],
      ['Retail par', ({ retail }) => retail, 'sum'],
      ['Agli expiry', ({ one }) => expiryText(nearestExpiry(books, one.uid))],
    ]),
    [
      ['Maal (trade)', money(sumOf(inStock, ({ trade }) => trade))],
      ['Retail', money(sumOf(inStock, ({ retail }) => retail))],
    ],
  ]
}

function byDistributor(books: PharmacyStore, range: DateRange): Made {
  const { rows } = books.suppliers
  const overdue = (one: Distributor) => duesTo(books, one).overdue
  return [
    tableOf(rows, [
      ['Distributor', ({ name }) => name],
      ['Purchase', ({ uid }) => sumOf(datedIn(books.purchases.where('supplier', uid), range), purchaseTotal), 'sum'],
      ['Payment', ({ uid }) => sumOf(datedIn(supplierPayments(books, uid), range), ({ amount }) => amount), 'sum'],
      ['Dena', ({ uid }) => owedTo(books, uid), 'sum'],
      ['Overdue', overdue, 'sum'],
      ['Claim baqi', ({ uid }) => pendingClaims(books, uid), 'sum'],
    ]),
    [
      ['Kul dena', money(payableTotal(books))],
      ['Overdue', money(sumOf(rows, overdue))],
    ],
  ]
}

function udhaarList(books: PharmacyStore): Made {
  const { total, count } = receivableTotal(books)
  const balance = (uid: string) => customerBalance(books, uid)
  const owing = byBalance(books.customers.rows, balance).slice(0, count)
  const lastDay = ([last]: readonly { date: number }[]) => dateText(last?.date ?? 0)
  return [
    tableOf(owing, [
      ['Naam', ({ name }) => name, { total: `TOTAL (${count})` }],
      ['Phone', ({ phone }) => phone],
      ['Udhaar', ({ uid }) => balance(uid), 'sum'],
      ['Pichli payment', ({ uid }) => lastDay(customerPayments(books, uid))],
      ['Pichla bill', ({ uid }) => lastDay(customerBills(books, uid))],
    ]),
    [
      ['Kul lena', money(total)],
      ['Customers', `${count}`],
    ],
  ]
}

export const purchasesSection = (books: PharmacyStore, found: readonly Purchase[], total = 'Kul'): ReportSection =>
  tableOf(
    found,
    [
      ['Tareekh', ({ date }) => dateText(date), { total }],
      ['Bill #', ({ billNo }) => billNo, { total: `${found.length}` }],
      ['Distributor', ({ dist }) => distributorName(books, dist)],
      ['Items', ({ lines }) => lines.length],
      ['Bonus', purchaseBonus],
      ['Total', purchaseTotal, 'sum'],
      ['Diya', (one) => purchasePaid(books, one), 'sum'],
      ['Baqi', (one) => purchaseOpen(books, one), 'sum'],
    ],
    'Purchase',
  )

function purchaseReport(books: PharmacyStore, range: DateRange): Made {
  const found = datedIn(books.purchases.rows, range)
  return [
    purchasesSection(books, found, 'TOTAL'),
    [
      ['Purchase', money(sumOf(found, purchaseTotal))],
      ['Bills', `${found.length}`],
    ],
  ]
}

/** The one that a wide window begins with. */
export const companyReport = reportOf(
  { icon: 'categories', tone: 'violet', title: 'Company-wise sale', subtitle: 'Noor, Chenab, Ravi...' },
  byCompany,
)

export const pharmacyReports: BooksReport<PharmacyStore>[] = [
  reportOf(dailyReport, byDay),
  companyReport,
  reportOf({ icon: 'top', tone: 'teal', title: 'Dawai-wise sale', subtitle: 'Sab se zyada bikne wali' }, byMedicine),
  reportOf(
    {
      icon: 'prescription',
      tone: 'info',
      title: 'Schedule / Narcotics register',
      subtitle: 'Parchi wali dawaiyon ka record',
    },
    scheduleRegister,
  ),
  reportOf(
    { icon: 'expiry', tone: 'danger', title: 'Expiry nuqsan', subtitle: 'Expire aur wapas ki gayi' },
    lossByExpiry,
  ),
  reportOf(
    {
      icon: 'warehouse',
      tone: 'success',
      title: 'Stock value',
      subtitle: 'Trade aur retail par maal',
      isUndated: true,
    },
    stockValue,
  ),
  reportOf(
    { icon: 'distributor', tone: 'info', title: 'Distributor khata', subtitle: 'Dena, overdue, claims' },
    byDistributor,
  ),
  reportOf(
    { icon: 'due_list', tone: 'warning', title: 'Udhaar list', subtitle: 'Customers se lena', isUndated: true },
    udhaarList,
  ),
  reportOf(
    { icon: 'purchase_list', tone: 'orange', title: 'Purchase report', subtitle: 'Distributor bills' },
    purchaseReport,
  ),
  reportOf({ icon: 'staff', tone: 'slate', title: 'Staff / salesman sale', subtitle: 'Kis ne kitna becha' }, byStaff),
]
