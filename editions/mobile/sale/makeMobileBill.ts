import { accepted, refuse } from '#core/database/refusal.ts'
import { exceeds, fallsShort } from '#core/formats/tolerances.ts'
import { isWalkInName, type Sale } from '#core/sales/sale.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { agreesToUdhaar } from '#editions/generalStore/checkout/confirmSale.ts'
import { money } from '#kit/formats/money.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { type Doubt, doubted } from '#kit/overlays/doubted.tsx'
import { checkAmounts } from '../forms/useForm.ts'
import { intakeDoubts } from '../intake/intakeChecks.ts'
import { allUnitsLoaded, hasSerials, imeiProblem, mobileCalls, numberWord } from '../phoneShop.ts'
import { isEmptyBill, type MobileBill, mobileBillFigures, phoneSaleInput } from './mobileBill.ts'

/** Checks the bill and stores it. None when the user gave up at a question. */
export async function makeMobileBill(shop: ShopController, bill: MobileBill): Promise<Sale | undefined> {
  if (!(await checkBill(shop, bill)) || (await doubted(loss(bill)))) return undefined
  const udhaar = bill.payment === 'cash' ? 0 : mobileBillFigures(bill).remainder
  if (!(await agreesToUdhaar(shop, bill.customerName, udhaar, bill.phone))) return undefined
  const sale = accepted(await mobileCalls(shop).sellImeiUnits(phoneSaleInput(bill, hasSerials(shop))))
  if (shop.prefs.autoPrint) shop.ports.printBill(sale.id)
  return sale
}

/** Refuses what cannot be sold so. False when the user gave up at a question. */
async function checkBill(shop: ShopController, bill: MobileBill): Promise<boolean> {
  if (isEmptyBill(bill)) refuse(`Pehle mobile (${numberWord(shop)}) ya accessory chunein.`)
  const prices = bill.units.map(({ price }) => price)
  checkAmounts(...prices, bill.discount, bill.paidNow, bill.oldPrice)
  if (prices.some((price) => numberIn(price) <= 0)) refuse('Har mobile ki qeemat likhein.')
  if (bill.payment !== 'cash' && isWalkInName(bill.customerName))
    refuse('Udhaar / qist ke liye customer ka naam likhein.')
  if (bill.payment === 'qist' && !bill.phone.trim()) refuse('Qist ke liye customer ka mobile no. likhein.')
  return !bill.hasExchange || checkExchange(shop, bill)
}

async function checkExchange(shop: ShopController, bill: MobileBill): Promise<boolean> {
  const { exchange, total } = mobileBillFigures(bill)
  if (!bill.oldModel.trim() || exchange <= 0) refuse('Exchange: purane phone ka model aur qeemat likhein.')
  await allUnitsLoaded(shop)
  const problem = imeiProblem(shop, { imei: bill.oldImei, buyBack: true })
  if (problem) refuse(`Exchange phone: ${problem}`)
  if (exceeds(exchange, total)) refuse('Exchange ki qeemat bill se zyada hai.')
  return !(await doubted(...intakeDoubts(shop, { imei: bill.oldImei, cnic: bill.cnic })))
}

function loss(bill: MobileBill): Doubt | false {
  const { total, cost } = mobileBillFigures(bill)
  const priced = [
    ...bill.units.map(({ unit, price }) => ({ name: unit.model, price: numberIn(price), cost: unit.purchasePrice })),
    ...bill.extras.map(({ product, rate }) => ({ name: product.name, price: rate, cost: product.purchasePrice })),
  ]
  const lines = [
    ...priced
      .filter(({ price, cost }) => price < cost)
      .map(({ name, price, cost }) => `${name}: ${money(price)} (khareed ${money(cost)})`),
    ...(fallsShort(total, cost) ? [`Poora bill ${money(total)} laagat ${money(cost)} se kam hai`] : []),
  ]
  return (
    lines.length > 0 && {
      title: 'Khareed se kam qeemat!',
      text: `${lines.join('\n')}\n\nNuqsan hoga. Phir bhi bill banayein?`,
      yes: 'Haan, banayein',
    }
  )
}
