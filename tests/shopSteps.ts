import { testShop } from '../core/database/testShop.ts'
import { type DocFamily, isLive } from '../core/records/docFamily.ts'
import { imeiUnits } from '../core/records/imeiRecord.ts'
import { installmentPlans } from '../core/records/installmentPlan.ts'
import { customers, suppliers } from '../core/records/party.ts'
import { customerPayments, supplierPayments } from '../core/records/partyPayment.ts'
import { products } from '../core/records/product.ts'
import { purchaseBills } from '../core/records/purchaseBill.ts'
import type { RecordTable } from '../core/records/recordTable.ts'
import { repairJobs } from '../core/records/repairJob.ts'
import { sales } from '../core/records/sale.ts'

const phoneModels = ['Nova 5', 'Nova 6']

/** A small shop with goods, customers and suppliers, and what the steps look up in it. */
export function steppedShop() {
  const shop = testShop()
  const names = ['Ali', 'Umar', 'Sana']
  for (const [place, name] of ['Chawal', 'Cheeni', 'Cover'].entries()) {
    shop.do.addProduct({ name, purchasePrice: 33.33, salePrice: 50 + place, stockQuantity: 10 * place })
  }
  for (const name of names) shop.do.addCustomer({ name })
  for (const name of ['Bashir', 'Noor']) shop.do.addSupplier({ name })
  return {
    ...shop,
    rows: <R extends { id: number }>(table: RecordTable<R>): R[] =>
      shop.tx((tx) => tx.query(`SELECT * FROM ${table.name} ORDER BY id`).map(table.read)),
    docs: <V>(family: DocFamily<V>) =>
      shop.tx((tx) =>
        tx
          .listDocs(family.collection, family.prefix)
          .filter((doc) => family.has(doc) && isLive(doc))
          .map(family.read),
      ),
  }
}

export type SteppedShop = ReturnType<typeof steppedShop>

/** Two numbers that decide what a step does, and the key that the page would have made for it. */
export interface Chance {
  a: number
  b: number
  uid: string
}

/**
 * What a user may do. A step first looks at the shop, as a screen does, and gives back the press; a press may happen
 * twice and must then count once. None: there is nothing to press.
 */
export type Step = (shop: SteppedShop, chance: Chance) => (() => unknown) | undefined

const pick = <T>(list: readonly T[], chance: number): T | undefined => list[chance % list.length]

/** Deletes one live document of a family, if there is one. */
const deletion =
  <V>(family: DocFamily<V>, remove: (shop: SteppedShop, uid: string) => unknown): Step =>
  (shop, { a }) => {
    const doc = pick(shop.docs(family), a)
    return doc && (() => remove(shop, doc.uid))
  }

const purchase =
  (isReturn: boolean): Step =>
  (shop, { a, b, uid }) => {
    const goods = shop.rows(products).filter((product) => !phoneModels.includes(product.name))
    const lines = [a, a + b].map((chance, place) => {
      const product = pick(goods, chance)!
      return { u: product.uid, n: product.name, q: (b % 7) + 0.5 + place, r: 1 + (a % 50) / 3, p: '', pq: 0 }
    })
    const supplierUid = pick([...shop.rows(suppliers), undefined], b)?.uid
    return () => shop.do.savePurchaseBill({ uid, isReturn, lines, paid: a % 90, supplierUid, updateRates: b % 2 === 0 })
  }

const phoneInStock = (shop: SteppedShop, chance: number) =>
  pick(
    shop.docs(imeiUnits).filter((unit) => unit.status === 'stock'),
    chance,
  )

export const steps: Record<string, Step> = {
  buyGoods: purchase(false),
  sendGoodsBack: purchase(true),
  deletePurchase: deletion(purchaseBills, (shop, uid) => shop.do.deletePurchaseBill(uid)),

  billAndPaySupplier: (shop, { a, b, uid }) => {
    const supplier = pick(shop.rows(suppliers), a)!
    return () =>
      shop.do.recordSupplierBill({
        uid,
        supplierId: supplier.id,
        bill: b % 3 ? a / 7 : 0,
        payment: (b - 50) / 3,
        note: '',
      })
  },
  deleteSupplierPayment: deletion(supplierPayments, (shop, uid) => shop.do.deleteSupplierPayment(uid)),

  takeWasooli: (shop, { a, b, uid }) => {
    const customer = pick(shop.rows(customers), a)!
    return () => shop.do.receiveCustomerPayment({ uid, customerId: customer.id, amount: (b - 20) / 3, note: '' })
  },
  deleteWasooli: deletion(customerPayments, (shop, uid) => shop.do.deleteCustomerPayment(uid)),

  takeInPhones: (shop, { a, b, uid }) => {
    const phone = (place: number) => ({
      uid: `${uid}${place}`,
      imei: `${uid}${place}`,
      model: pick(phoneModels, a + place)!,
      purchasePrice: 100 + a / 3,
      supplier: pick(['Bashir', 'noor ', 'Naya', ''], b),
      supplierUdhaar: b,
    })
    return () => shop.do.stockImeiUnits([phone(0), phone(1)], uid)
  },
  deletePhone: (shop, { a }) => {
    const unit = phoneInStock(shop, a)
    return unit && (() => shop.do.deleteImeiUnit(unit.uid))
  },
  returnPhoneToSupplier: (shop, { a }) => {
    const unit = phoneInStock(shop, a)
    return unit && (() => shop.do.returnUnitToSupplier(unit.uid))
  },

  sellPhone: (shop, { a, b, uid }) => {
    const unit = phoneInStock(shop, a)
    const cover = shop.rows(products).find((product) => product.name === 'Cover')!
    const exchanged = { uid: `${uid}x`, imei: `${uid}x`, model: pick(phoneModels, b)!, purchasePrice: 40 }
    const press = {
      uid,
      customer: pick(['Ali', 'umar', 'Naya Customer'], b)!,
      phone: '',
      units: unit ? [{ uid: unit.uid, price: 150 + a / 3 }] : [],
      lines: [{ productId: cover.id, quantity: 1 + (b % 3), rate: 9.99 }],
      discount: b / 3,
      onUdhaar: a % 2 === 0,
      paidNow: 40 + b,
      warrantyDays: 0,
      warrantyMonths: 1,
      ...(b % 3 === 0 && { tradeIn: exchanged }),
      ...(a % 4 === 0 && { plan: { months: 3, cnic: '', guarantor: '' } }),
    }
    return () => shop.do.sellImeiUnits(press)
  },
  receiveInstallment: (shop, { a, b }) => {
    const running = shop.docs(installmentPlans).filter((plan) => plan.total > plan.down)
    const plan = pick(running, a)
    return plan && (() => shop.do.receiveInstallment(plan.uid, 1000 * a + b, b / 3))
  },
  returnBill: (shop, { a }) => {
    const sale = pick(shop.rows(sales), a)
    return sale && (() => shop.do.returnBill(sale.id))
  },

  repairPhone: (shop, { a, b, uid }) => {
    const open = shop.docs(repairJobs).filter((job) => job.status !== 'delivered')
    const part = pick(shop.rows(products), b)!
    const job = {
      uid: pick([...open.map((job) => job.uid), uid], a)!,
      fields: { customerName: 'Sana', model: 'Nova 5', charges: 100 + a, advance: b },
      parts: [
        { productUid: part.uid, productId: part.id, name: part.name, qty: 1 + (b % 2), cost: part.purchasePrice },
      ],
      advanceSaleUid: `${uid}a`,
    }
    const isPhone = phoneModels.includes(part.name)
    if (isPhone) return undefined
    if (b % 3) return () => shop.do.saveRepairJob(job)
    return () => shop.do.deliverRepairJob(job, { saleUid: uid, paidNow: a, onUdhaar: true })
  },
  countStock: (shop, { a, b }) => {
    const product = pick(shop.rows(products), a)!
    return phoneModels.includes(product.name) ? undefined : () => shop.do.applyStockCount([[product.id, b / 4]])
  },
}
