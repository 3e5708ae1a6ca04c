import type { Movement } from '#core/closing/drawer.ts'
import { openingCashFor, periodFigures } from '#core/closing/periodFigures.ts'
import { docFamily } from '#core/database/documents/docFamily.ts'
import { decimal, integer, text } from '#core/database/field.ts'
import { type DateRange, isWithin } from '#core/formats/dates.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { installmentPlans } from '#core/khata/installmentPlan.ts'
import { purchaseBills } from '#core/purchases/purchaseBill.ts'
import type { SaleItem } from '#core/sales/sale.ts'
import { countIn, salesOfPeriod } from '#core/sales/saleQueries.ts'
import { imeiUnits } from '#core/serials/imeiRecord.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { walletTxs } from '#editions/shared/wallet/walletTx.ts'
import { loadEntries } from '../loads/loads.ts'
import { isPaidByBank } from '../phoneShop.ts'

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

const loadsIn = (shop: ShopController, period: DateRange) =>
  loadEntries(shop.docs.of(walletTxs)).filter((tx) => isWithin(period, tx.createdAt))

export const loadProfit = (shop: ShopController, period: DateRange): number =>
  sumOf(loadsIn(shop, period), ({ profit }) => profit)

/** The rows of a phone shop's own cash, by their labels. */
const cashRows = {
  load: 'Load / SIM',
  installment: 'Qist aayi',
  purchase: 'Mobile khareed (cash)',
  exchange: 'Exchange mein liye phone',
}

/** What phones, loads and installments do to the drawer. */
export function phoneCash(shop: ShopController, period: DateRange): Movement[] {
  const { docs } = shop
  const bills = docs.of(purchaseBills).rows.filter((bill) => bill.kind === 'imei')
  return [
    ...loadsIn(shop, period).map(({ createdAt: at, amount, profit }) => ({ at, amount, profit, row: cashRows.load })),
    ...docs
      .of(installmentPlans)
      .rows.flatMap((plan) => plan.payments.map(({ at, amount }) => ({ at, amount, row: cashRows.installment }))),
    ...docs
      .of(imeiUnits)
      .rows.filter(({ addedAt }) => isWithin(period, addedAt))
      .map((unit) => {
        const row = unit.source === 'tradein' ? cashRows.exchange : cashRows.purchase
        return { at: unit.addedAt, amount: -unit.paidCash, row, isBank: isPaidByBank(shop, unit) }
      }),
    // phones with a purchase bill would count a second time
    ...bills.map(({ at, paid, method }) => ({ at, amount: paid, row: 'supplierPaid', isBank: method === 'bank' })),
  ].filter(({ at }) => isWithin(period, at))
}

/** What the phone shop sold, earned and took in a period. */
export function summarizeMobileDay(shop: ShopController, period: DateRange): MobileDaySummary {
  const figures = periodFigures(shop, period, 0, [phoneCash])
  const cash = (row: string) => figures.otherCash.find(({ label }) => label === row)?.amount ?? 0
  const empty = () => ({ sale: 0, profit: 0 })
  const parts = { mobiles: empty(), accessories: empty(), repair: empty(), services: empty() }
  let discounts = 0
  for (const sale of salesOfPeriod(shop, period)) {
    const count = countIn(period, sale)
    discounts += count * sale.discountAmount
    for (const item of count ? shop.saleItems.where('saleId', sale.id) : []) {
      const part = parts[mobileDepartment(item, shop.products.get(item.productId)?.category)]
      part.sale += count * item.totalPrice
      part.profit += count * (item.totalPrice - item.purchasePrice * item.quantity)
    }
  }
  const { mobiles, accessories, repair, services } = parts
  return {
    mobilesSale: mobiles.sale,
    accessoriesSale: accessories.sale,
    repairSale: repair.sale,
    loadSale: cash(cashRows.load),
    mobilesProfit: mobiles.profit,
    accessoriesProfit: accessories.profit,
    repairProfit: repair.profit,
    loadProfit: loadProfit(shop, period),
    cashPurchases: -cash(cashRows.purchase) || 0,
    exchanged: -cash(cashRows.exchange) || 0,
    expenses: figures.expenses,
    installments: cash(cashRows.installment),
    cashInHand: figures.expected,
    servicesSale: services.sale,
    servicesProfit: services.profit,
    customerPayments: figures.wasooli,
    supplierPaid: figures.supplierPaid,
    discounts,
  }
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

/** The cash with which a day of the phone shop begins. */
export const mobileOpening = (shop: ShopController, start: number): number =>
  openingCashFor(shop, start, [phoneCash], shop.docs.of(mobileClosings).rows)
