import { computeDayFigures } from '#core/closing/dayFigures.ts'
import { expenses } from '#core/closing/expense.ts'
import { buildCustomerKhata } from '#core/khata/customerKhata.ts'
import { installmentPlans } from '#core/khata/installmentPlan.ts'
import type { KhataLedger } from '#core/khata/khata.ts'
import { customerPayments, supplierPayments } from '#core/khata/partyPayment.ts'
import { buildSupplierKhata } from '#core/khata/supplierKhata.ts'
import { stockMoves } from '#core/products/stock/stockMove.ts'
import { purchaseBills } from '#core/purchases/purchaseBill.ts'
import { billAddOns } from '#core/sales/billAddOns.ts'
import { creditNoteRemaining, creditNotes } from '#core/sales/returns/creditNote.ts'
import { saleItems } from '#core/sales/sale.ts'
import { saleExtras } from '#core/sales/saleExtras.ts'
import { imeiUnits } from '#core/serials/imeiRecord.ts'
import { phoneModels, type World } from './world.ts'

/** Each finds what must never be, as text; nothing when all is well. */
export type Invariant = (world: World) => string[]

const sum = (amounts: readonly number[]) => amounts.reduce((total, amount) => total + amount, 0)
const differ = (a: number, b: number) => Math.abs(a - b) > 0.011

/** Without the opening row, which would hide any difference. */
const sumOfRows = (ledger: KhataLedger) => sum(ledger.map((row) => (row.kind === 'open' ? 0 : row.debit - row.credit)))

const stockIsWhatMoved: Invariant = (world) => {
  const moves = Map.groupBy(world.all(stockMoves), (move) => move.productId)
  return world.products().flatMap(({ id, name, stockQuantity }) => {
    const moved = sum((moves.get(id) ?? []).map((move) => move.quantityChanged))
    return differ(moved, stockQuantity) ? [`${name}: stock ${stockQuantity}, moved ${moved}`] : []
  })
}

const balanceIsTheKhata: Invariant = (world) => {
  const sales = world.sales()
  return world.customers().flatMap((customer) => {
    const khata = buildCustomerKhata(customer, world.docs(customerPayments), world.docs(installmentPlans), sales)
    const rows = sumOfRows(khata)
    return differ(rows, customer.balanceToGet) ? [`${customer.name}: owes ${customer.balanceToGet}, khata ${rows}`] : []
  })
}

const supplierIsOwedTheKhata: Invariant = (world) =>
  world.suppliers().flatMap((supplier) => {
    const rows = sumOfRows(buildSupplierKhata(supplier, world.docs(purchaseBills), world.docs(supplierPayments)))
    const owed = supplier.balanceToGive
    return differ(rows, owed) ? [`${supplier.name}: is owed ${owed}, khata ${rows}`] : []
  })

/**
 * The closing of every day follows from the one before, and no later return changes it. `evenings` has what the drawer really held,
 * by the first moment of each day.
 */
export function drawerIsTakenAndPaidBack(world: World, evenings: ReadonlyMap<number, number>): string[] {
  const paidOut = world.docs(purchaseBills).map(({ at, paid }) => ({ at, amount: paid }))
  const addOns = new Map(world.docs(billAddOns).map((doc) => [doc.uid, doc]))
  const extras = new Map(world.docs(saleExtras).map((doc) => [doc.uid, doc]))
  const records = {
    sales: world.sales(),
    addOnsOf: (uid: string) => addOns.get(`bx_${uid}`),
    extrasOf: (uid: string) => extras.get(`sx_${uid}`),
    customerPayments: world.docs(customerPayments),
    expenses: world.all(expenses).map(({ dateTimestamp, amount }) => ({ at: dateTimestamp, amount })),
    supplierPayments: [...world.docs(supplierPayments), ...paidOut],
  }
  let opening = 0
  return [...evenings].flatMap(([start, drawer]) => {
    const end = new Date(start).setHours(23, 59, 59, 999)
    opening = computeDayFigures({ start, end }, opening, records).expected
    return differ(opening, drawer) ? [`${new Date(start).toDateString()}: drawer ${drawer}, closing ${opening}`] : []
  })
}

const phonesAreCountedOnce: Invariant = (world) => {
  const inStock = Map.groupBy(world.docs(imeiUnits), (unit) => unit.status === 'stock' && unit.productUid)
  return world.products().flatMap(({ name, uid, stockQuantity }) => {
    const units = inStock.get(uid)?.length ?? 0
    return phoneModels.includes(name) && units !== stockQuantity
      ? [`${name}: stock ${stockQuantity}, ${units} phones`]
      : []
  })
}

/** What a purchase bill of phones says, its phones say one by one. */
const phonesArePaidAsBilled: Invariant = (world) => {
  const units = Map.groupBy(world.docs(imeiUnits), ({ pbId }) => pbId)
  const bills = world.docs(purchaseBills).filter(({ kind }) => kind === 'imei')
  return bills.flatMap(({ uid, total, paid }) => {
    const own = units.get(uid) ?? []
    const isRight =
      !differ(sum(own.map((unit) => unit.purchasePrice)), total) && !differ(sum(own.map((unit) => unit.paidCash)), paid)
    return isRight ? [] : [`bill ${uid} of ${total}, paid ${paid}, is not that of its ${own.length} phones`]
  })
}

const profitIsTheBillsOwn: Invariant = (world) => {
  const items = Map.groupBy(world.all(saleItems), (item) => item.saleId)
  return world.sales().flatMap((sale) => {
    const lines = items.get(sale.id) ?? []
    const cost = sum(lines.map((line) => line.purchasePrice * line.quantity))
    const goods = sum(lines.map((line) => line.totalPrice))
    const isRight = !differ(sale.totalProfit, goods - sale.discountAmount - cost)
    return isRight && !differ(sale.amountPaid + sale.balanceDue, sale.grandTotal) ? [] : [`bill ${sale.billNumber}`]
  })
}

const notesAreSpentOnce: Invariant = (world) => {
  const notes = world.docs(creditNotes)
  const spent = sum(notes.flatMap((note) => note.uses.map((use) => use.amount)))
  const used = sum(world.docs(saleExtras).map((extras) => (extras.cnBack ? -extras.exNoteAmt : extras.cnAmt)))
  return [
    ...notes.filter((note) => creditNoteRemaining(note) < 0).map((note) => `${note.code} overspent`),
    ...(differ(spent, used) ? [`notes spent ${spent}, bills took ${used}`] : []),
  ]
}

const numbersComeOnce: Invariant = (world) => {
  const numbers = world.sales().map((sale) => sale.billNumber)
  return new Set(numbers).size === numbers.length ? [] : ['a bill number came twice']
}

export const invariants: readonly Invariant[] = [
  stockIsWhatMoved,
  phonesAreCountedOnce,
  phonesArePaidAsBilled,
  balanceIsTheKhata,
  supplierIsOwedTheKhata,
  profitIsTheBillsOwn,
  notesAreSpentOnce,
  numbersComeOnce,
]
