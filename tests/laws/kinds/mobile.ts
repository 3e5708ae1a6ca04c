import { accepted } from '#core/database/refusal.ts'
import { systemSource } from '#core/database/source.ts'
import { dayKey, dayStart } from '#core/formats/dates.ts'
import { imeiUnits } from '#core/serials/imeiRecord.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import {
  mobileClosings,
  mobileOpening,
  summarizeMobileDay,
  totalProfit,
  totalSale,
} from '#editions/mobile/closing/mobileDay.ts'
import { mobileCalls } from '#editions/mobile/phoneShop.ts'
import { jobInput, jobValues } from '#editions/mobile/repairs/jobForm.tsx'
import { repairJobs } from '#editions/mobile/repairs/repairJob.ts'
import { emptyMobileBill, type MobileBill, phoneSaleInput, withUnit } from '#editions/mobile/sale/mobileBill.ts'
import { type Counter, NotForThisKind } from '../Counter.ts'
import { mainShell } from './mainShell.ts'
import { whole } from './read.ts'

type InHand = Parameters<typeof mainShell>[2]

/** Accessories go over the general store's counter, but the day has figures of its own. */
export function accessories(shop: ShopController, ...phones: [goods?: string, inHand?: InHand]): Counter {
  const counter = mainShell(shop, ...phones)
  return {
    ...counter,
    figures(day) {
      const summary = summarizeMobileDay(shop, day)
      const drawer = mobileOpening(shop, day.start) + summary.cashInHand
      const closing = shop.docs.get(mobileClosings, mobileClosings.keyOf(dayKey(day.start)))
      return {
        ...counter.figures(day),
        drawer,
        difference: closing && closing.counted - drawer,
        sale: totalSale(summary),
        profit: totalProfit(summary),
      }
    },
    async closeDay(counted) {
      const day = dayKey(Date.now())
      const closing = { day, opening: mobileOpening(shop, dayStart(day)), counted, at: Date.now() }
      accepted(await shop.db.upsertDoc(mobileClosings.write(closing, mobileClosings.keyOf(day))))
    },
  }
}

let [counters, numbers] = [0, 0]

/** Phones, each with its IMEI. */
export function phones(shop: ShopController): Counter {
  const calls = mobileCalls(shop)
  const key = systemSource.newUid
  const inStock = () => shop.docs.of(imeiUnits).rows.filter(({ status }) => status === 'stock')
  // two counters never have the same phone in hand
  const shelf = ++counters % 2
  const inHand = (pieces: number) =>
    inStock()
      .filter(({ imei }) => Number(imei.at(-1)) % 2 === shelf)
      .slice(0, pieces)
  const { count, exchange, sellBoth, sellBox, buyBox, buyAt, sendBack, throwAway, throwExpired, setPrice, ...counter } =
    accessories(shop, 'Nova 5', inHand)
  const stock = async (pieces: number, bill: string, more: object, method?: string) => {
    const phone = () => ({ uid: imeiUnits.newId(), imei: `${Date.now()}${++numbers}`, model: 'Nova 5', ...more })
    const units = Array.from({ length: pieces }, () => ({ ...phone(), purchasePrice: 600, salePrice: 1_000 }))
    accepted(await calls.stockImeiUnits(units, bill, method))
  }
  async function sell(pieces: number, typed: Partial<MobileBill>, price?: number): Promise<string> {
    let bill = { ...emptyMobileBill(), ...typed }
    for (const unit of inHand(pieces)) bill = withUnit(bill, unit, price ? String(price) : undefined)
    return accepted(await calls.sellImeiUnits(phoneSaleInput(bill, false))).uid
  }
  return {
    ...counter,
    async open() {
      for (const name of ['Ali', 'Sana']) accepted(await shop.db.addCustomer({ name }))
      accepted(await shop.db.addSupplier({ name: 'Karim' }))
      // owned before the program came
      await stock(100, '', { paidCash: 0 })
    },
    figures: (day) => ({
      ...counter.figures(day),
      stock: { products: shop.products.rows[0].stockQuantity, IMEIs: inStock().length },
    }),
    async sell(pieces, way, { paid = 0, discount = 0, price } = {}) {
      whole(pieces)
      const terms = { paidNow: String(paid), discount: String(discount), method: way === 'bank' ? 'bank' : 'cash' }
      return sell(pieces, { customerName: 'Ali', payment: way === 'bank' ? 'cash' : way, ...terms }, price)
    },
    sellOnPlan: (pieces, down) =>
      sell(pieces, { customerName: 'Ali', phone: '0300', payment: 'qist', months: 3, paidNow: String(down) }),
    exchange(bill, pieces, wanted) {
      if (wanted === 'dearer') throw new NotForThisKind('all phones are of one model')
      return exchange!(bill, pieces, wanted)
    },
    async payInstallment(bill, amount) {
      const at = Date.now()
      accepted(await calls.receiveInstallment(`qist_${bill}`, at, amount))
      return `qist_${bill}@${at}`
    },
    async deleteInstallment(installment) {
      const [plan, at] = installment.split('@')
      accepted(await calls.deleteInstallment(plan, Number(at)))
    },
    async takeRepair(advance) {
      const job = { ...jobValues(), customerName: 'Ali', model: 'Nova 5', advance: String(advance) }
      return accepted(await calls.saveRepairJob(jobInput(job))).job.uid
    },
    async endRepair(uid, charges) {
      const job = jobValues(shop.docs.get(repairJobs, uid))
      const input = jobInput({ ...job, charges: String(charges) }, job)
      accepted(await calls.deliverRepairJob(input, { saleUid: key(), onUdhaar: false, paidNow: 0 }))
    },
    async sellToBilal(pieces) {
      await sell(pieces, { customerName: 'Bilal', payment: 'udhaar' })
      return shop.customers.rows.find(({ name }) => name === 'Bilal')!.balanceToGet
    },
    async buy(pieces, paid) {
      if (paid > pieces * 600) throw new NotForThisKind('no phone is paid too much')
      const bill = key()
      await stock(pieces, bill, { supplier: 'Karim', supplierUdhaar: 600 - paid / pieces })
      return bill
    },
    async buyByBank(pieces) {
      const bill = key()
      await stock(pieces, bill, {}, 'bank')
      return bill
    },
    async throwAway(pieces) {
      whole(pieces)
      for (const { uid } of inHand(pieces)) accepted(await calls.writeOffImeiUnit(uid))
    },
    async deletePurchase(bill) {
      const units = shop.docs.of(imeiUnits).rows.filter(({ pbId }) => pbId === `pb_i${bill}`)
      for (const { uid } of units) accepted(await calls.deleteImeiUnit(uid))
    },
  }
}
