import type { CashRow } from '#core/closing/dayFigures.ts'
import { periodFigures } from '#core/closing/periodFigures.ts'
import { docFamily } from '#core/database/documents/docFamily.ts'
import { decimal, integer, text } from '#core/database/field.ts'
import type { DateRange } from '#core/formats/dates.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { installmentPlans } from '#core/khata/installmentPlan.ts'
import { supplierPayments } from '#core/khata/partyPayment.ts'
import { purchaseBills } from '#core/purchases/purchaseBill.ts'
import type { SaleItem } from '#core/sales/sale.ts'
import { countIn, salesOfPeriod } from '#core/sales/saleQueries.ts'
import { type ImeiRecord, imeiUnits } from '#core/serials/imeiRecord.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { walletTxs } from '#editions/shared/wallet/walletTx.ts'

/** What a phone shop sold and earned in a period, and what its cash did. */
export interface MobileDaySummary {
  mobilesSale: number
  accessoriesSale: number
  repairSale: number
  loadSale: number
  mobilesProfit: number
  accessoriesProfit: number
  repairProfit: number
  loadProfit: number
  /** paid out for phones */
  cashPurchases: number
  /** the value of phones taken in exchange: it counts as received on their bills, and is no cash */
  exchanged: number
  expenses: number
  installments: number
  cashInHand: number
  servicesSale: number
  servicesProfit: number
  customerPayments: number
  supplierPaid: number
  /** given on whole bills, so no department's sale or profit has it */
  discounts: number
}

export const totalSale = (day: MobileDaySummary): number =>
  day.mobilesSale + day.accessoriesSale + day.repairSale + day.loadSale + day.servicesSale - day.discounts

export const totalProfit = (day: MobileDaySummary): number =>
  day.mobilesProfit + day.accessoriesProfit + day.repairProfit + day.loadProfit + day.servicesProfit - day.discounts

type MobileDepartment = 'mobiles' | 'accessories' | 'repair' | 'services'

/** Which part of the shop a bill's line belongs to. */
export function mobileDepartment(item: Pick<SaleItem, 'productName'>, category = ''): MobileDepartment {
  if (item.productName.startsWith('Service: ')) return 'services'
  if (item.productName.startsWith('Repair')) return 'repair'
  return category === 'Mobiles' || item.productName.includes('(IMEI ') ? 'mobiles' : 'accessories'
}

interface MobileDayRecords {
  /** the lines that the period sold (`count` is 1) or took back (-1) */
  items: readonly { item: SaleItem; count: number }[]
  categoryOf(productId: number): string | undefined
  loads: readonly { amount: number; profit: number }[]
  /** cash taken on bills less what was paid back */
  billCash: number
  discounts: number
  cashPurchases: number
  exchanged: number
  expenses: number
  installments: number
  customerPayments: number
  /** without the purchase bills of phones: those are the cash purchases */
  supplierPaid: number
}

function computeMobileDay(records: MobileDayRecords): MobileDaySummary {
  const empty = () => ({ sale: 0, profit: 0 })
  const parts = { mobiles: empty(), accessories: empty(), repair: empty(), services: empty() }
  for (const { item, count } of records.items) {
    const part = parts[mobileDepartment(item, records.categoryOf(item.productId))]
    part.sale += count * item.totalPrice
    part.profit += count * (item.totalPrice - item.purchasePrice * item.quantity)
  }
  const { mobiles, accessories, repair, services } = parts
  const { billCash, cashPurchases, exchanged, expenses, installments, customerPayments, supplierPaid } = records
  const loadSale = sumOf(records.loads, (load) => load.amount)
  const received = billCash + loadSale + installments + customerPayments
  return {
    mobilesSale: mobiles.sale,
    accessoriesSale: accessories.sale,
    repairSale: repair.sale,
    loadSale,
    mobilesProfit: mobiles.profit,
    accessoriesProfit: accessories.profit,
    repairProfit: repair.profit,
    loadProfit: sumOf(records.loads, (load) => load.profit),
    cashPurchases,
    exchanged,
    expenses,
    installments,
    cashInHand: received - cashPurchases - exchanged - expenses - supplierPaid,
    servicesSale: services.sale,
    servicesProfit: services.profit,
    customerPayments,
    supplierPaid,
    discounts: records.discounts,
  }
}

/** What the phone shop sold, earned and took in a period. */
export function summarizeMobileDay(shop: ShopController, period: DateRange): MobileDaySummary {
  const isWithin = (at: number) => at >= period.start && at <= period.end
  const figures = periodFigures(shop, period)
  const counted = salesOfPeriod(shop, period).map((sale) => ({ sale, count: countIn(period, sale) }))
  const sum = <T>(records: readonly T[], at: (record: T) => number, amount: (record: T) => number) =>
    records.reduce((total, record) => (isWithin(at(record)) ? total + amount(record) : total), 0)
  const bills = shop.docs.of(purchaseBills).rows.filter((bill) => bill.kind !== 'imei')
  const at = (record: { at: number }) => record.at
  const paidFor = (isWanted: (unit: ImeiRecord) => boolean) =>
    sum(
      shop.docs.of(imeiUnits).rows.filter(isWanted),
      (unit) => unit.addedAt,
      (unit) => unit.paidCash,
    )
  return computeMobileDay({
    items: counted.flatMap(({ sale, count }) =>
      count ? shop.saleItems.where('saleId', sale.id).map((item) => ({ item, count })) : [],
    ),
    categoryOf: (productId) => shop.products.get(productId)?.category,
    loads: shop.docs
      .of(walletTxs)
      .where('type', 'load')
      .filter((tx) => isWithin(tx.createdAt)),
    discounts: sumOf(counted, ({ sale, count }) => count * sale.discountAmount),
    billCash: figures.cashSale - figures.refunds,
    cashPurchases: paidFor((unit) => unit.source !== 'tradein'),
    exchanged: paidFor((unit) => unit.source === 'tradein'),
    expenses: figures.expenses,
    installments: sum(
      shop.docs.of(installmentPlans).rows.flatMap((plan) => plan.payments),
      at,
      (payment) => payment.amount,
    ),
    customerPayments: figures.wasooli,
    supplierPaid:
      sum(shop.docs.of(supplierPayments).rows, at, (payment) => payment.amount) + sum(bills, at, (bill) => bill.paid),
  })
}

/** What phones, loads and installments do to the drawer of a shop that sells other goods too. */
export function phoneCash(shop: ShopController, period: DateRange): CashRow[] {
  const day = summarizeMobileDay(shop, period)
  // cash for phones that came with a purchase bill is among the payments to suppliers
  const billed = periodFigures(shop, period).supplierPaid - day.supplierPaid
  return [
    { label: 'Load / SIM', amount: day.loadSale },
    { label: 'Qist aayi', amount: day.installments },
    { label: 'Mobile khareed (cash)', amount: billed - day.cashPurchases },
    { label: 'Exchange mein liye phone', amount: -day.exchanged },
  ]
}

/** What was counted in the drawer at the end of a day; keyed by the day. */
export const mobileClosings = docFamily('imei', 'mclose_', {
  kind: text('mclose'),
  day: text(),
  opening: decimal(),
  /** the day's net cash */
  cash: decimal(),
  expected: decimal(),
  counted: decimal(),
  diff: decimal(),
  note: text(),
  at: integer(),
})
