import fc from 'fast-check'
import { buildCustomerKhata } from '../core/records/customerKhata.ts'
import { imeiUnits } from '../core/records/imeiRecord.ts'
import { installmentPlans } from '../core/records/installmentPlan.ts'
import type { KhataLedger } from '../core/records/khata.ts'
import { customers, suppliers } from '../core/records/party.ts'
import { customerPayments, supplierPayments } from '../core/records/partyPayment.ts'
import { products } from '../core/records/product.ts'
import { purchaseBills } from '../core/records/purchaseBill.ts'
import { sales } from '../core/records/sale.ts'
import { stockMoves } from '../core/records/stockMove.ts'
import { buildSupplierKhata } from '../core/records/supplierKhata.ts'
import { type SteppedShop, steppedShop, steps } from './shopSteps.ts'

/** What must hold after anything that users do, each with the two figures that must agree. */
const invariants: Record<string, (shop: SteppedShop) => (readonly [what: string, a: number, b: number])[]> = {
  'the stock is what moved': (shop) => {
    const moves = Map.groupBy(shop.rows(stockMoves), (move) => move.productId)
    return shop.rows(products).map((product) => {
      const moved = (moves.get(product.id) ?? []).reduce((sum, move) => sum + move.quantityChanged, 0)
      return [product.name, product.stockQuantity, moved]
    })
  },
  'each phone in stock is counted once': (shop) => {
    const inStock = shop.docs(imeiUnits).filter((unit) => unit.status === 'stock')
    const models = shop.rows(products).filter((product) => product.category === 'Mobiles')
    return models.map(({ name, uid, stockQuantity }) => {
      return [name, stockQuantity, inStock.filter((unit) => unit.productUid === uid).length]
    })
  },
  'suppliers are owed what their khata adds up to': (shop) => {
    const bills = shop.docs(purchaseBills)
    const payments = shop.docs(supplierPayments)
    return shop
      .rows(suppliers)
      .map((supplier) => [
        supplier.name,
        supplier.balanceToGive,
        rowsOnly(buildSupplierKhata(supplier, bills, payments)),
      ])
  },
  'customers owe what their khata adds up to': (shop) => {
    const [payments, plans, bills] = [shop.docs(customerPayments), shop.docs(installmentPlans), shop.rows(sales)]
    return shop
      .rows(customers)
      .map((party) => [party.name, party.balanceToGet, rowsOnly(buildCustomerKhata(party, payments, plans, bills))])
  },
}

/** Without the opening row, which would hide any difference. */
const rowsOnly = (ledger: KhataLedger) =>
  ledger.reduce((sum, row) => (row.kind === 'open' ? sum : sum + row.debit - row.credit), 0)

const chance = fc.integer({ min: 0, max: 100 })
const sequence = fc.array(
  fc.record({ step: fc.constantFrom(...Object.keys(steps)), a: chance, b: chance, isTwice: fc.boolean() }),
  { minLength: 5, maxLength: 40 },
)

/** Lets users do anything in any order, many times over, and throws the shortest sequence that breaks the books. */
export function checkSequences(runs: number, seed: number): void {
  const property = fc.property(sequence, (todo) => {
    const shop = steppedShop()
    for (const [place, { step, isTwice, ...chance }] of todo.entries()) {
      shop.source.time += 60_000
      const press = steps[step](shop, { ...chance, uid: `k${place}k` })
      press?.()
      if (isTwice) press?.()
    }
    for (const [invariant, figures] of Object.entries(invariants)) {
      for (const [what, a, b] of figures(shop)) {
        if (Math.abs(a - b) > 0.011) throw new Error(`${invariant}: not so for ${what}, ${a} and ${b}`)
      }
    }
    shop.store.close()
  })
  fc.assert(property, { numRuns: runs, seed, endOnFailure: false })
}

// npm run sequences -- <runs> <seed>
if (import.meta.main) checkSequences(Number(process.argv[2] ?? 10_000), Number(process.argv[3] ?? 1))
