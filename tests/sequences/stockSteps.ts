import type { DocFamily } from '#core/database/documents/docFamily.ts'
import { installmentPlans } from '#core/khata/installmentPlan.ts'
import { customerPayments, supplierPayments } from '#core/khata/partyPayment.ts'
import { purchaseBills } from '#core/purchases/purchaseBill.ts'
import { type ImeiRecord, imeiUnits } from '#core/serials/imeiRecord.ts'
import { repairJobs } from '#editions/mobile/repairs/repairJob.ts'
import { serviceRecords } from '#editions/mobile/services/services.ts'
import { phoneModels, pick, type Step, type World } from './world.ts'

/** Deletes one live document of a family, if there is one. */
const deletion =
  <V>(family: DocFamily<V>, remove: (world: World, uid: string) => unknown): Step =>
  (world, [a]) => {
    const doc = pick(world.docs(family), a)
    return doc && (() => remove(world, doc.uid))
  }

const purchase =
  (isReturn: boolean): Step =>
  (world, [a, b]) => {
    const uid = world.newKey()
    const lines = [a, a + b].map((chance, place) => {
      const product = pick(world.goods(), chance)
      return { u: product.uid, n: product.name, q: (b % 7) + 0.5 + place, r: 1 + (a % 50) / 3, p: '', pq: 0 }
    })
    const supplierUid = pick([...world.suppliers(), undefined], b)?.uid
    const bill = { uid, isReturn, lines, paid: a % 90, supplierUid, updateRates: b % 2 === 0 }
    return () => world.shop.do.savePurchaseBill(bill)
  }

const phoneInStock = (world: World, choice: number): ImeiRecord | undefined =>
  pick(
    world.docs(imeiUnits).filter((unit) => unit.status === 'stock'),
    choice,
  )

/** Goods and phones bought, sent back, sold and repaired, and what is paid for them. */
export const stockSteps: Record<string, Step> = {
  buyGoods: purchase(false),
  sendGoodsBack: purchase(true),
  deletePurchase: deletion(purchaseBills, (world, uid) => world.shop.do.deletePurchaseBill(uid)),

  billAndPaySupplier: (world, [a, b]) => {
    const supplierId = pick(world.suppliers(), a).id
    const amounts = { bill: b % 3 ? a / 7 : 0, payment: ((b % 100) - 50) / 3 }
    const bill = { uid: world.newKey(), supplierId, ...amounts, note: '' }
    return () => world.shop.do.recordSupplierBill(bill)
  },
  deleteSupplierPayment: deletion(supplierPayments, (world, uid) => world.shop.do.deleteSupplierPayment(uid)),

  takeWasooli: (world, [a, b]) => {
    const customerId = pick(world.customers(), a).id
    const payment = { uid: world.newKey(), customerId, amount: ((b % 100) - 20) / 3, note: '' }
    return () => world.shop.do.receiveCustomerPayment(payment)
  },
  deleteWasooli: deletion(customerPayments, (world, uid) => world.shop.do.deleteCustomerPayment(uid)),

  takeInPhones: (world, [a, b]) => {
    const uid = world.newKey()
    const phone = (place: number) => ({
      uid: `${uid}${place}`,
      imei: `${uid}${place}`,
      model: pick(phoneModels, a + place),
      purchasePrice: 100 + a / 3,
      supplier: pick(['Karim Traders', 'noor ', 'Naya', ''], b),
      supplierUdhaar: b,
    })
    return () => world.shop.do.stockImeiUnits([phone(0), phone(1)], uid)
  },
  deletePhone: (world, [a]) => {
    const unit = phoneInStock(world, a)
    return unit && (() => world.shop.do.deleteImeiUnit(unit.uid))
  },
  correctPhone: (world, [a, b]) => {
    const unit = pick(world.docs(imeiUnits), a)
    const correction = {
      purchasePrice: 50 + b / 3,
      ...(a % 2 && { supplier: pick(['Noor', 'Karim Traders', 'Naya'], b) }),
      ...(b % 3 === 0 && { model: pick(phoneModels, a) }),
    }
    return unit && (() => world.shop.do.editImeiUnit(unit.uid, correction))
  },
  losePhone: (world, [a]) => {
    const unit = phoneInStock(world, a)
    return unit && (() => world.shop.do.writeOffImeiUnit(unit.uid))
  },
  returnPhoneToSupplier: (world, [a]) => {
    const unit = phoneInStock(world, a)
    return unit && (() => world.shop.do.returnUnitToSupplier(unit.uid))
  },

  sellPhone: (world, [a, b]) => {
    const uid = world.newKey()
    const unit = phoneInStock(world, a)
    const exchanged = { uid: `${uid}x`, imei: `${uid}x`, model: pick(phoneModels, b), purchasePrice: 40 }
    const bill = {
      uid,
      customer: pick(['Ali', 'umar', 'Naya Customer'], b),
      phone: '',
      units: unit ? [{ uid: unit.uid, price: 150 + a / 3 }] : [],
      lines: [{ productId: world.goods()[0].id, quantity: 1 + (b % 3), rate: 9.99 }],
      discount: (b % 100) / 3,
      onUdhaar: a % 2 === 0,
      paidNow: 40 + b,
      warrantyDays: 0,
      warrantyMonths: 1,
      ...(b % 3 === 0 && { tradeIn: exchanged }),
      ...(a % 4 === 0 && { plan: { months: 3, cnic: '', guarantor: '' } }),
    }
    return () => world.shop.do.sellImeiUnits(bill)
  },
  receiveInstallment: (world, [a, b]) => {
    const running = world.docs(installmentPlans).filter((plan) => plan.total > plan.down)
    const plan = pick(running, a)
    return plan && (() => world.shop.do.receiveInstallment(plan.uid, 1000 * a + b, b / 3))
  },

  repairPhone: (world, [a, b]) => {
    const uid = world.newKey()
    const open = world.docs(repairJobs).filter((job) => job.status !== 'delivered')
    const part = pick(world.goods(), b)
    const job = {
      uid: pick([...open.map((job) => job.uid), uid], a),
      fields: { customerName: 'Sana', model: 'Nova 5', charges: 100 + a, advance: b },
      parts: [
        { productUid: part.uid, productId: part.id, name: part.name, qty: 1 + (b % 2), cost: part.purchasePrice },
      ],
      advanceSaleUid: `${uid}a`,
    }
    if (b % 3) return () => world.shop.do.saveRepairJob(job)
    return () => world.shop.do.deliverRepairJob(job, { saleUid: uid, paidNow: a, onUdhaar: true })
  },
  deleteRepairJob: deletion(repairJobs, (world, uid) => world.shop.do.deleteRepairJob(uid)),
  sellService: (world, [a, b]) => {
    const saleUid = world.newKey()
    const service = {
      ...{
        uid: serviceRecords.keyOf(saleUid),
        saleUid,
        type: 'FRP / Lock',
        detail: '',
        phone: '',
        device: '',
        note: '',
      },
      ...{ customerName: 'Sana', charge: 100 + a / 3, paid: b, cost: b / 3 },
      costMode: pick(['cash', 'udhaar', 'none'], a),
      supplierName: pick(['Karim Traders', 'Naya', ''], b),
    }
    return () => world.shop.do.saveService(service)
  },
  deleteService: deletion(serviceRecords, (world, uid) => world.shop.do.deleteService(uid)),
  countStock: (world, [a, b]) => {
    const product = pick(world.goods(), a)
    const count = { counted: b / 4, stock: product.stockQuantity, corrected: product.corrected }
    return () => world.shop.do.applyStockCount([[product.id, count]])
  },
}
