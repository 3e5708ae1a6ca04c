import { quantityText } from '#core/formats/numberText.ts'
import { roundRupees } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import { type BooksBill, billNet, billNumberText, subtotalOf } from '#editions/shopTemplate/bills/bill.ts'
import { datedIn, periodBills, saleBy, totalsOf } from '#editions/shopTemplate/dashboard/periodTotals.ts'
import { displayName } from '#editions/shopTemplate/items/item.ts'
import { billPartyName, customerName } from '#editions/shopTemplate/parties/balances.ts'
import type { BooksReport } from '#editions/shopTemplate/reports/ReportsScreen.tsx'
import { asOfToday, categoryReport, withTotal } from '#editions/shopTemplate/reports/tradeReports.ts'
import { deadStock, lastSaleDate, totalQty } from '#editions/shopTemplate/stock/stock.ts'
import { columnSum, largestFirst } from '#kit/data/report.ts'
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
    const rows = deadStock(books, days).map((part) => {
      const [stock, sold] = [totalQty(books, part.uid), lastSaleDate(books, part.uid)]
      const [number = ''] = books.kind.itemNumbers(part)
      return [
        displayName(part),
        number,
        part.brand,
        quantityText(stock, part.base),
        sold ? dateText(sold) : 'Kabhi nahi',
        part.cost,
        stock * part.cost,
      ]
    })
    const headers = ['Part', 'Part no.', 'Brand', 'Stock', 'Aakhri bikri', 'Laagat', 'Paisa phansa']
    return {
      title: `Dead stock (${this.subtitle})`,
      subtitle: asOfToday('Paisa phansa hua'),
      sections: [withTotal({ headers, rows: largestFirst(rows, 6), amounts: [6] })],
      summary: [
        ['Parts', String(rows.length)],
        ['Paisa phansa', money(columnSum(rows, 6))],
      ],
    }
  },
})

const goodsOf = (bill: BooksBill) => subtotalOf(bill) - bill.disc

/** By the percent that was stored with the bill. */
const commissionOf = (bill: BooksBill) => roundRupees((Math.max(goodsOf(bill), 0) * (bill.smPct ?? 0)) / 100)

export const salesmanReport: PartsReport = {
  icon: 'commission',
  tone: 'green',
  title: 'Salesman commission',
  subtitle: 'Order, sale, commission',
  make(books, period) {
    const named = periodBills(books, period).filter(({ salesman }) => salesman)
    const rows = [...Map.groupBy(named, ({ salesman = '' }) => salesman)].map(([name, bills]) => {
      const { sale, udhaar } = totalsOf(bills)
      const percent = books.settings.salesmen.find(({ n }) => n === name)?.pct ?? 0
      return [name, `${percent}%`, bills.length, sale, udhaar, sumOf(bills, commissionOf)]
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
    const rows = orders.map(({ no, date, cust, site, salesman, driver, vehicle, cartons, step, bill }) => {
      const invoice = books.bills.get(bill)
      return [
        numberText(no),
        dateText(date),
        customerName(books, cust),
        site,
        salesman,
        driver,
        vehicle,
        cartons,
        steps[step],
        invoice ? billNet(invoice) : 0,
      ]
    })
    const cargo = [...Map.groupBy(orders, ({ driver }) => driver || '-')].map(([company, own]) => [
      company,
      own.length,
      sumOf(own, ({ cartons }) => cartons),
      sumOf(own, ({ charge }) => charge),
    ])
    const headers = [
      'Order #',
      'Tareekh',
      'Dealer',
      'Shehar',
      'Salesman',
      'Cargo',
      'Bilty #',
      'Cartons',
      'Haal',
      'Maal',
    ]
    const total = ['Kul', '', '', '', '', '', '', columnSum(rows, 7), `${orders.length} orders`, columnSum(rows, 9)]
    return {
      title: this.title,
      subtitle: period.name,
      sections: [
        { title: 'Orders', headers, rows, amounts: [9], total },
        { title: 'Cargo', headers: ['Cargo', 'Orders', 'Cartons', 'Kiraya'], rows: cargo, amounts: [3] },
      ],
      summary: [
        ['Orders', String(orders.length)],
        ['Maal', money(columnSum(rows, 9))],
        ['Bilty kiraya', money(columnSum(cargo, 3))],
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
    const taxed = periodBills(books, period)
      .filter(({ tax }) => tax)
      .reverse()
    const rows = taxed.map((bill) => [
      billNumberText(books, bill),
      dateText(bill.date),
      billPartyName(books, bill),
      goodsOf(bill),
      bill.tax ?? 0,
      billNet(bill),
    ])
    const [goods, tax] = [columnSum(rows, 3), columnSum(rows, 4)]
    const headers = ['Bill #', 'Tareekh', 'Customer', 'Maal (bina tax)', 'GST', 'Total']
    return {
      title: this.title,
      subtitle: dotted(period.name, `${gstPct}%`, ntn && `NTN ${ntn}`),
      sections: [
        { headers, rows, amounts: [3, 4, 5], total: ['Kul', '', `${rows.length} bills`, goods, tax, goods + tax] },
      ],
      summary: [
        ['GST jama', money(tax)],
        ['Bills', String(rows.length)],
      ],
    }
  },
}
