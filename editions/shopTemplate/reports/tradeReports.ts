import { amountText, quantityText } from '#core/formats/numberText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { columnSum, largestFirst, type ReportSection, tableOf, withTotal } from '#kit/data/report.ts'
import { money } from '#kit/formats/money.ts'
import type { TradeStore } from '../BooksStore.ts'
import { datedIn, periodBills, periodTotals } from '../dashboard/periodTotals.ts'
import { categorySale, itemSale } from '../dashboard/soldGoods.ts'
import { categoryOf, qtyInLargestUnit } from '../items/item.ts'
import { partyKindOf } from '../items/rates.ts'
import { agingNow, byBalance } from '../parties/aging.ts'
import { customerBalance, owedTo, payableTotal, receivableTotal, supplierPayments } from '../parties/balances.ts'
import { brandsApart, buildReorderText, orderReport } from '../stock/reorder.ts'
import { godamQty, itemValue, shopFloorQty, shortStockItems, stockText, totalQty } from '../stock/stock.ts'
import { asOfToday } from './booksReports.ts'
import type { BooksReport } from './ReportsScreen.tsx'

// The reports that auto parts and hardware have in common. A kind spreads over one to give it its own words.

type TradeReport = BooksReport<TradeStore>

const topItems = 25

/** `between` gives the kind's own tables, which stand after the categories. */
export const categoryReport = (
  title: string,
  subtitle: string,
  between?: (sold: ReturnType<typeof itemSale>) => ReportSection,
): TradeReport => ({
  icon: 'categories',
  tone: 'violet',
  title,
  subtitle,
  make(books, period) {
    const sold = itemSale(books, period)
    const { sale: total, profit } = periodTotals(books, period)
    const freight = sumOf(periodBills(books, period), ({ delivery }) => delivery)
    const passedOn = [
      [books.kind.words.freight, freight],
      ['GST', total - freight - sumOf(sold, ({ sale }) => sale)],
    ] as const
    const share = (sale: number) => (total > 0 ? `${Math.round((sale / total) * 100)}%` : '0')
    const { item, items } = books.kind.words
    const brandOf = brandsApart(books)
    const categories = {
      title: 'Category',
      headers: ['Category', 'Sale', '%', 'Profit'],
      rows: [
        ...categorySale(books, sold).map(({ key, sale, profit }) => [key.label, sale, share(sale), profit]),
        ...passedOn.flatMap(([label, sale]) => (isDue(Math.abs(sale)) ? [[label, sale, share(sale), 0]] : [])),
      ],
      total: ['Kul', total, '100%', profit],
      amounts: [1, 3],
      right: [2],
    }
    const best = {
      title: `Sab se zyada bikne wale ${items.toLowerCase()}`,
      headers: [item, 'Miqdar', 'Sale'],
      rows: sold
        .slice(0, topItems)
        .map(({ name, item, qty, sale }) => [
          dotted(name, item && brandOf(item)),
          item ? qtyInLargestUnit(item, qty) : quantityText(qty),
          sale,
        ]),
      amounts: [2],
    }
    const sections = between ? [categories, between(sold), best] : [categories, best]
    return { title, subtitle: period.name, sections, summary: [['Sale', money(total)]] }
  },
})

export const agingReport = (title: string): TradeReport => ({
  icon: 'due_list',
  tone: 'danger',
  title,
  subtitle: 'Kis se kitna lena, kitna purana',
  make(books) {
    const owing = books.customers.rows.filter(({ uid }) => isDue(customerBalance(books, uid)))
    const rows = byBalance(owing, (id) => customerBalance(books, id)).map((customer) => [
      customer.name,
      partyKindOf(books.kind, customer.kind).customerLabel,
      customer.phone,
      customerBalance(books, customer.uid),
      ...agingNow(books, customer),
    ])
    const headers = ['Naam', 'Qisam', 'Phone', 'Kul baqi', '0-30 din', '30-60 din', '60+ din']
    return {
      title,
      subtitle: asOfToday('Kis se kitna lena, kitna purana'),
      sections: [withTotal({ headers, rows, amounts: [3, 4, 5, 6] })],
      summary: [
        ['Lena hai', money(receivableTotal(books).total)],
        ['Customers', amountText(owing.length)],
      ],
    }
  },
})

export const reorderReport: TradeReport = {
  icon: 'short_list',
  tone: 'warning',
  title: 'Kam stock / reorder',
  subtitle: 'Supplier-wise list • WhatsApp',
  text: (books) => buildReorderText(books, shortStockItems(books)),
  make(books) {
    return orderReport(books, shortStockItems(books), this.title)
  },
}

export const stockValueReport: TradeReport = {
  icon: 'warehouse',
  tone: 'teal',
  title: 'Stock value (godam + dukaan)',
  subtitle: 'Khareed aur retail par maal',
  make(books) {
    const { kind } = books
    const brandOf = brandsApart(books)
    const inStock = books.items.rows.filter(({ uid }) => totalQty(books, uid) > 0)
    const categories = [...Map.groupBy(inStock, ({ cat }) => categoryOf(kind, cat))].map(([{ label }, items]) => {
      const value = (qtyOf: typeof totalQty, rate: 'cost' | 'retail') =>
        sumOf(items, (item) => qtyOf(books, item.uid) * item[rate])
      return [
        label,
        value(godamQty, 'cost'),
        value(shopFloorQty, 'cost'),
        value(totalQty, 'cost'),
        value(totalQty, 'retail'),
      ]
    })
    const [atCost, atRetail] = [columnSum(categories, 3), columnSum(categories, 4)]
    return {
      title: this.title,
      subtitle: asOfToday(this.subtitle),
      sections: [
        withTotal({
          title: 'Category',
          headers: ['Category', 'Godam', 'Dukaan', 'Khareed par', 'Retail par'],
          rows: largestFirst(categories, 3),
          amounts: [1, 2, 3, 4],
        }),
        tableOf(
          inStock.sort((a, b) => itemValue(books, b) - itemValue(books, a)),
          [
            [kind.words.item, (item) => dotted(kind.lineName(item), brandOf(item))],
            ['Godam', stockText(books, godamQty), 'right'],
            ['Dukaan', stockText(books, shopFloorQty), 'right'],
            ['Laagat', ({ cost }) => cost],
            ['Maal', (item) => itemValue(books, item), 'amount'],
          ],
          kind.words.items,
        ),
      ],
      summary: [
        ['Khareed par', money(atCost)],
        ['Retail par', money(atRetail)],
        ['Munafa (andaza)', money(atRetail - atCost)],
      ],
    }
  },
}

export const supplierReport: TradeReport = {
  icon: 'suppliers',
  tone: 'info',
  title: 'Supplier khata',
  subtitle: 'Dena, purane bill',
  make(books, period) {
    const rows = books.suppliers.rows.map(({ uid, name, phone }) => [
      name,
      phone,
      sumOf(datedIn(books.purchases.where('supplier', uid), period), books.kind.purchaseTotal),
      sumOf(datedIn(supplierPayments(books, uid), period), ({ amount }) => amount),
      owedTo(books, uid),
    ])
    const headers = ['Supplier', 'Phone', `Purchase (${period.name})`, `Payment (${period.name})`, 'Dena']
    const payable = payableTotal(books)
    return {
      title: this.title,
      subtitle: asOfToday(this.subtitle),
      sections: [{ headers, rows: largestFirst(rows, 4), amounts: [2, 3, 4], total: ['Kul', '', '', '', payable] }],
      summary: [['Dena hai', money(payable)]],
    }
  },
}
