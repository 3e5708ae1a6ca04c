import { systemSource } from '#core/database/source.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { monthlyAmount } from '#core/khata/planFigures.ts'
import type { Product } from '#core/products/product.ts'
import { type ImeiRecord, imeiUnits } from '#core/serials/imeiRecord.ts'
import { cleanImei } from '#core/serials/imeiRules.ts'
import { moneyIn, numberFieldText, numberIn } from '#kit/formats/typedNumber.ts'
import { storedDetails, usedPhoneDetails } from '../intake/UsedPhoneDetailsForm.tsx'
import type { HeldMobileBill } from './heldMobileBills.ts'
import type { PhoneSaleInput } from './phoneSale.ts'

export interface UnitLine {
  unit: ImeiRecord
  price: string
}

interface AccessoryLine {
  product: Product
  quantity: number
  rate: number
}

/** The counter's bill as it is typed. Its keys are made now, so that a double press stores it once. */
export const emptyMobileBill = () => ({
  uid: systemSource.newUid(),
  tradeInUid: imeiUnits.newId(),
  units: [] as UnitLine[],
  extras: [] as AccessoryLine[],
  ...{ customerName: '', phone: '', cnic: '', guarantor: '', discount: '', paidNow: '' },
  ...{ hasExchange: false, oldModel: '', oldImei: '', oldPrice: '', oldPta: 'PTA', oldCondition: 'Used' },
  ...usedPhoneDetails(),
  warrantyMonths: 0,
  warrantyDays: 0,
  /** `cash`, `udhaar` or `qist` */
  payment: 'cash',
  /** how the money comes that is paid now, `cash` or `bank` */
  method: 'cash',
  months: 6,
})

export type MobileBill = ReturnType<typeof emptyMobileBill>

export const isEmptyBill = (bill: MobileBill): boolean => bill.units.length + bill.extras.length === 0

export function mobileBillFigures(bill: MobileBill) {
  const subtotal =
    sumOf(bill.units, ({ price }) => numberIn(price)) + sumOf(bill.extras, ({ rate, quantity }) => rate * quantity)
  const cost =
    sumOf(bill.units, ({ unit }) => unit.purchasePrice) +
    sumOf(bill.extras, ({ product, quantity }) => product.purchasePrice * quantity)
  const discount = Math.min(numberIn(bill.discount), subtotal)
  const total = roundMoney(subtotal - discount)
  const exchange = bill.hasExchange ? numberIn(bill.oldPrice) : 0
  const paidNow = bill.payment === 'cash' ? 0 : numberIn(bill.paidNow)
  const remainder = Math.max(0, roundMoney(total - paidNow - exchange))
  return {
    subtotal,
    cost,
    discount,
    total,
    exchange,
    paidNow,
    remainder,
    monthly: monthlyAmount(remainder, bill.months),
  }
}

/** The discount and the money for the last goods leave the bill with them. */
export function withGoods(bill: MobileBill, goods: Partial<Pick<MobileBill, 'units' | 'extras'>>): MobileBill {
  const changed = { ...bill, ...goods }
  return isEmptyBill(changed) ? { ...changed, discount: '', paidNow: '' } : changed
}

/** A unit is on a bill once, however often it is scanned. */
export const withUnit = (bill: MobileBill, unit: ImeiRecord, price = numberFieldText(unit.salePrice)): MobileBill =>
  unit.status !== 'stock' || bill.units.some((line) => line.unit.uid === unit.uid)
    ? bill
    : { ...bill, units: [...bill.units, { unit, price }] }

/** More of an accessory, or less; a line that comes to 0 leaves the bill. */
export function withAccessory(bill: MobileBill, product: Product, more = 1): MobileBill {
  const isKnown = bill.extras.some((line) => line.product.id === product.id)
  const lines = isKnown ? bill.extras : [...bill.extras, { product, quantity: 0, rate: product.salePrice }]
  const extras = lines.map((line) =>
    line.product.id === product.id ? { ...line, quantity: line.quantity + more } : line,
  )
  return withGoods(bill, { extras: extras.filter(({ quantity }) => quantity > 0) })
}

/** The bill with a held one's goods, and with its customer where none is typed. What has left the stock since is left out. */
export function withHeldBill(
  bill: MobileBill,
  held: HeldMobileBill,
  unitNow: (uid: string) => ImeiRecord | undefined,
): MobileBill {
  let merged = {
    ...bill,
    customerName: bill.customerName || held.customerName,
    phone: bill.phone || held.phone,
  }
  for (const { unit, price } of held.units) {
    const now = unitNow(unit.uid)
    if (now) merged = withUnit(merged, now, price || undefined)
  }
  for (const { product, quantity } of held.extras) merged = withAccessory(merged, product, quantity)
  return merged
}

/** The bill as the operation takes it. */
export function phoneSaleInput(bill: MobileBill, serials: boolean): PhoneSaleInput {
  const { discount, exchange, paidNow } = mobileBillFigures(bill)
  const { uid, phone, warrantyDays, warrantyMonths, months } = bill
  const [customer, cnic, guarantor] = [bill.customerName, bill.cnic, bill.guarantor].map((text) => text.trim())
  const isPlan = bill.payment === 'qist'
  const onUdhaar = bill.payment !== 'cash'
  const byBank = bill.method === 'bank'
  const tradeIn = {
    ...storedDetails(bill),
    uid: bill.tradeInUid,
    model: bill.oldModel,
    imei: cleanImei(bill.oldImei, serials),
    pta: bill.oldPta,
    condition: bill.oldCondition,
    purchasePrice: exchange,
    salePrice: 0,
    sellerName: customer,
    sellerCnic: cnic,
    sellerPhone: phone,
  }
  return {
    ...{ uid, customer, phone, cnic, discount, onUdhaar, warrantyDays, warrantyMonths },
    units: bill.units.map(({ unit, price }) => ({ uid: unit.uid, price: moneyIn(price) })),
    lines: bill.extras.map(({ product, quantity, rate }) => ({ productId: product.id, quantity, rate })),
    paidNow: paidNow + exchange,
    byBank,
    method: isPlan
      ? 'Qist'
      : bill.hasExchange
        ? `${onUdhaar ? 'Udhaar' : byBank ? 'Online' : 'Cash'} + Exchange`
        : undefined,
    tradeIn: bill.hasExchange ? tradeIn : undefined,
    plan: isPlan ? { months, cnic, guarantor } : undefined,
  }
}
