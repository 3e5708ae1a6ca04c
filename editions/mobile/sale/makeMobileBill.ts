import { accepted, refuse } from '#core/database/refusal.ts'
import { exceeds, fallsShort } from '#core/formats/tolerances.ts'
import { isWalkInName, type Sale } from '#core/sales/sale.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { billAtLoss, lossLine } from '#editions/shared/doubts/rates.ts'
import { askNewCash, udhaarDoubts } from '#generalStore/checkout/confirmSale.ts'
import { money } from '#kit/formats/money.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { type Doubt, doubted } from '#kit/overlays/doubted.tsx'
import { anothersKhata, askCustomer } from '../forms/anothersKhata.ts'
import { checkAmounts } from '../forms/useForm.ts'
import { intakeDoubts } from '../intake/intakeChecks.ts'
import { allUnitsLoaded, hasSerials, imeiProblem, mobileCalls, numberWord } from '../phoneShop.ts'
import { mobileExtraFeaturesOn } from '../settings/mobileSettings.ts'
import { isEmptyBill, type MobileBill, mobileBillFigures, phoneSaleInput } from './mobileBill.ts'

/** Checks the bill and stores it. None when the user gave up at a question. */
export async function makeMobileBill(shop: ShopController, typed: MobileBill): Promise<Sale | undefined> {
  if (!(await checkBill(shop, typed))) return undefined
  const unpaid = udhaarOf(typed)
  const bill = await askCustomer(shop, typed, unpaid)
  if (!bill || (await doubted(loss(bill), anothersKhata(shop, bill, unpaid)))) return undefined
  const paid = await payByAdvance(shop, bill)
  if (!paid || (await doubted(...udhaarDoubts(shop, bill.customerName, udhaarOf(paid))))) return undefined
  const input = { ...phoneSaleInput(paid, hasSerials(shop)), currency: shop.prefs.currencySymbol }
  const sale = accepted(await mobileCalls(shop).sellImeiUnits(input))
  if (shop.prefs.autoPrint) shop.ports.printBill(sale.id)
  return sale
}

const udhaarOf = (bill: MobileBill) => (bill.payment === 'cash' ? 0 : mobileBillFigures(bill).remainder)

/** Refuses what cannot be sold so. False when the user gave up at a question. */
async function checkBill(shop: ShopController, bill: MobileBill): Promise<boolean> {
  if (isEmptyBill(bill)) refuse(`Pehle mobile (${numberWord(shop)}) ya accessory chunein.`)
  const prices = bill.units.map(({ price }) => price)
  checkAmounts(...prices, bill.discount, bill.paidNow, bill.oldPrice)
  if (prices.some((price) => numberIn(price) <= 0)) refuse('Har mobile ki qeemat likhein.')
  const lacksNumber = bill.payment === 'qist' && !bill.phone.trim()
  if (bill.payment !== 'cash' && isWalkInName(bill.customerName))
    refuse(`Udhaar / qist ke liye customer ka naam${lacksNumber ? ' aur mobile no.' : ''} likhein.`)
  if (lacksNumber) refuse('Qist ke liye customer ka mobile no. likhein.')
  return !bill.hasExchange || checkExchange(shop, bill)
}

/** What the customer has paid in advance is no new cash. None when the user went back. */
async function payByAdvance(shop: ShopController, bill: MobileBill): Promise<MobileBill | undefined> {
  const { payment, customerName } = bill
  const { total, exchange, paidNow } = mobileBillFigures(bill)
  const toPay = total - exchange
  const typed = payment === 'cash' ? toPay : paidNow
  // the plan for the rest is made with what is paid down now
  const payer = payment === 'qist' ? '' : customerName
  const cash = await askNewCash(shop, payer, { toPay, cash: typed })
  if (cash === undefined) return undefined
  return cash === typed ? bill : { ...bill, payment: 'udhaar', paidNow: String(cash) }
}

async function checkExchange(shop: ShopController, bill: MobileBill): Promise<boolean> {
  const { exchange, total } = mobileBillFigures(bill)
  if (!bill.oldModel.trim() || exchange <= 0) refuse('Exchange: purane phone ka model aur qeemat likhein.')
  await allUnitsLoaded(shop)
  const problem = imeiProblem(shop, { imei: bill.oldImei, buyBack: true })
  if (problem) refuse(`Exchange phone: ${problem}`)
  if (exceeds(exchange, total))
    refuse('Exchange ki qeemat bill se zyada hai. Pehle woh phone "Purana Phone" mein khareedein.')
  if (mobileExtraFeaturesOn(shop) && !bill.cnic.trim()) refuse('Exchange phone ke liye customer ka CNIC likhein.')
  return !(await doubted(...intakeDoubts(shop, { imei: bill.oldImei, cnic: bill.cnic })))
}

function loss(bill: MobileBill): Doubt | false {
  const { total, cost } = mobileBillFigures(bill)
  return billAtLoss([
    ...bill.units.flatMap(({ unit, price }) => lossLine(unit.model, numberIn(price), unit.purchasePrice)),
    ...bill.extras.flatMap(({ product, rate }) => lossLine(product.name, rate, product.purchasePrice)),
    ...(fallsShort(total, cost) ? [`Poora bill ${money(total)} laagat ${money(cost)} se kam hai`] : []),
  ])
}
