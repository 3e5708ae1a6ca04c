import { roundRupees } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import type { BooksStore } from '#editions/shopTemplate/BooksStore.ts'
import { type BooksBill, billNet, billNumberText, goodsSale } from '#editions/shopTemplate/bills/bill.ts'
import {
  datedIn,
  periodBills,
  periodReturns,
  returnedGoods,
  totalsOf,
} from '#editions/shopTemplate/dashboard/periodTotals.ts'
import { saleBy } from '#editions/shopTemplate/dashboard/soldGoods.ts'
import type { DeliveryOrder } from '#editions/shopTemplate/deliveries/delivery.ts'
import { displayName, type StockItem } from '#editions/shopTemplate/items/item.ts'
import { billPartyName, customerName } from '#editions/shopTemplate/parties/balances.ts'
import { asOfToday } from '#editions/shopTemplate/reports/booksReports.ts'
import type { BooksReport } from '#editions/shopTemplate/reports/ReportsScreen.tsx'
import { categoryReport } from '#editions/shopTemplate/reports/tradeReports.ts'
import type { BooksReturn } from '#editions/shopTemplate/returns/return.ts'
import { deadStock, itemValue, lastSaleDate, stockText, totalQty } from '#editions/shopTemplate/stock/stock.ts'
import { columnSum, largestFirst, tableOf, withTotal } from '#kit/data/report.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import type { AutoPartsStore } from '../kind.ts'

type PartsReport = BooksReport<AutoPartsStore>

export const brandReport = categoryReport(
  'Category / brand-wise sale',
  'Engine, brake, filter • Genuine, Denso ...',
  (sold) => ({
    title: 'Brand',
    headers: ['Brand', 'Sale', 'Profit'],
    rows: saleBy(sold, (part) => part?.brand || '-').map(({ key, sale, profit }) => [key, sale, profit]),
    amounts: [1, 2],
  }),
)

export const deadStockReport = (days: number): PartsReport => ({
  icon: 'pending',
  tone: 'slate',
  title: 'Dead stock',
  subtitle: `${days}+ din se nahi bika`,
  make(books) {
    const worth = (part: StockItem) => itemValue(books, part)
    const parts = deadStock(books, days).sort((a, b) => worth(b) - worth(a))
    const lastSale = ({ uid }: StockItem) => lastSaleDate(books, uid)
    return {
      title: `Dead stock (${this.subtitle})`,
      subtitle: asOfToday('Paisa phansa hua'),
      sections: [
        tableOf(parts, [
          ['Part', displayName, { total: 'Kul' }],
          ['Part no.', (part) => books.kind.itemNumbers(part)[0] ?? ''],
          ['Brand', ({ brand }) => brand],
          ['Stock', stockText(books, totalQty)],
          ['Aakhri bikri', (part) => (lastSale(part) ? dateText(lastSale(part)) : 'Kabhi nahi')],
          ['Laagat', ({ cost }) => cost],
          ['Paisa phansa', worth, 'sum'],
        ]),
      ],
      summary: [
        ['Parts', String(parts.length)],
        ['Paisa phansa', money(sumOf(parts, worth))],
      ],
    }
  },
})

/** What came back with a return, below 0: without its GST and with it. */
const takenBack = (books: BooksStore, goods: BooksReturn) => ({
  sale: sumOf(returnedGoods(books, goods), ({ sale }) => sale),
  total: -books.kind.returnTotal(goods),
})

/** By the percent that was stored with the bill. */
const commissionOn = (sale: number, bill: BooksBill | undefined) => roundRupees((sale * (bill?.smPct ?? 0)) / 100)

export const salesmanReport: PartsReport = {
  icon: 'commission',
  tone: 'green',
  title: 'Salesman commission',
  subtitle: 'Order, sale, commission',
  make(books, period) {
    const sold = Map.groupBy(periodBills(books, period), ({ salesman = '' }) => salesman)
    // What came back was sold by whoever made the bill.
    const returned = Map.groupBy(periodReturns(books, period), ({ bill }) => books.bills.get(bill)?.salesman ?? '')
    const names = [...new Set([...sold.keys(), ...returned.keys()])].filter(Boolean)
    const rows = names.map((name) => {
      const [bills, returns] = [sold.get(name) ?? [], returned.get(name) ?? []]
      const { sale, udhaar } = totalsOf(books, bills, returns)
      const counted = [...bills, ...returns.map(({ bill }) => books.bills.get(bill))]
      // several where it was changed meanwhile
      const percents = [...new Set(counted.map((bill) => bill?.smPct ?? 0))].sort((a, b) => a - b)
      const earned = sumOf(bills, (bill) => commissionOn(Math.max(goodsSale(bill), 0), bill))
      const lost = sumOf(returns, (goods) => commissionOn(takenBack(books, goods).sale, books.bills.get(goods.bill)))
      return [name, percents.map((percent) => `${percent}%`).join(', '), bills.length, sale, udhaar, earned + lost]
    })
    const headers = ['Salesman', '%', 'Bills', 'Sale', 'Udhaar', 'Commission']
    return {
      title: 'Salesman sale aur commission',
      subtitle: period.name,
      sections: [withTotal({ headers, rows: largestFirst(rows, 3), amounts: [3, 4, 5], right: [1] }, [2])],
      summary: [
        ['Commission dena', money(columnSum(rows, 5))],
        ['Salesman', String(rows.length)],
      ],
    }
  },
}

export const dealerOrderReport: PartsReport = {
  icon: 'delivery',
  tone: 'blue',
  title: 'Dealer orders / bilty',
  subtitle: 'Packing, cargo, cartons',
  make(books, period) {
    const { numberText, steps } = books.kind.delivery
    const orders = datedIn(books.deliveries.rows, period)
    const goods = ({ bill }: DeliveryOrder) => {
      const invoice = books.bills.get(bill)
      return invoice ? billNet(invoice) : 0
    }
    const cargo = [...Map.groupBy(orders, ({ driver }) => driver || '-')].map(([company, own]) => [
      company,
      own.length,
      sumOf(own, ({ cartons }) => cartons),
      sumOf(own, ({ charge }) => charge),
    ])
    return {
      title: this.title,
      subtitle: period.name,
      sections: [
        tableOf(
          orders,
          [
            ['Order #', ({ no }) => numberText(no), { total: 'Kul' }],
            ['Tareekh', ({ date }) => dateText(date)],
            ['Dealer', ({ cust }) => customerName(books, cust)],
            ['Shehar', ({ site }) => site],
            ['Salesman', ({ salesman }) => salesman],
            ['Cargo', ({ driver }) => driver],
            ['Bilty #', ({ vehicle }) => vehicle],
            ['Cartons', ({ cartons }) => cartons, 'count'],
            ['Haal', ({ step }) => steps[step], { total: `${orders.length} orders` }],
            ['Maal', goods, 'sum'],
          ],
          'Orders',
        ),
        { title: 'Cargo', headers: ['Cargo', 'Orders', 'Cartons', 'Kiraya'], rows: cargo, amounts: [3] },
      ],
      summary: [
        ['Orders', String(orders.length)],
        ['Maal', money(sumOf(orders, goods))],
        ['Bilty kiraya', money(sumOf(orders, ({ charge }) => charge))],
      ],
    }
  },
}

export const gstReport: PartsReport = {
  icon: 'tax',
  tone: 'amber',
  title: 'GST / sales tax',
  subtitle: 'Bill-wise tax',
  make(books, period) {
    const { gstPct, ntn } = books.settings
    const taxed = periodBills(books, period).filter(({ tax }) => tax)
    const sold = taxed.map((bill) => ({
      ...{ bill, date: bill.date, mark: '' },
      amounts: [goodsSale(bill), bill.delivery, bill.tax ?? 0, billNet(bill)],
    }))
    const returned = periodReturns(books, period).flatMap((goods) => {
      const bill = books.bills.get(goods.bill)
      if (!bill?.tax) return []
      const { sale, total } = takenBack(books, goods)
      return [{ bill, date: goods.date, mark: ' wapsi', amounts: [sale, 0, total - sale, total] }]
    })
    const rows = [...sold, ...returned]
      .sort((a, b) => a.date - b.date)
      .map(({ bill, date, mark, amounts }) => [
        billNumberText(books, bill) + mark,
        dateText(date),
        billPartyName(books, bill),
        ...amounts,
      ])
    const sums = [3, 4, 5, 6].map((at) => columnSum(rows, at))
    const headers = ['Bill #', 'Tareekh', 'Customer', 'Maal (bina tax)', 'Kiraya', 'GST', 'Total']
    return {
      title: this.title,
      subtitle: dotted(period.name, `${gstPct}%`, ntn && `NTN ${ntn}`),
      sections: [{ headers, rows, amounts: [3, 4, 5, 6], total: ['Kul', '', `${taxed.length} bills`, ...sums] }],
      summary: [
        ['GST jama', money(sums[2])],
        ['Bills', String(taxed.length)],
      ],
    }
  },
}
