import { billAddOns } from '#core/sales/billAddOns.ts'
import { isBankMethod, paymentMethods } from '#core/sales/billFigures.ts'
import { billLineOf } from '#core/sales/billLine.ts'
import { testBill } from '#core/sales/checkout/testBill.ts'
import { creditNoteRemaining, creditNotes } from '#core/sales/returns/creditNote.ts'
import { saleItems } from '#core/sales/sale.ts'
import { saleExtras } from '#core/sales/saleExtras.ts'
import { serviceRecords } from '#editions/mobile/services/services.ts'
import { type Choices, done, pick, type Step, type World } from './world.ts'

const goods = (world: World, [first, second, quantity]: Choices) => {
  const [a, b] = [pick(world.goods(), first), pick(world.goods(), second)]
  const lines = [billLineOf({ product: a, quantity: (quantity % 5) + 0.5, wholesale: false })]
  return a.id === b.id ? lines : [...lines, billLineOf({ product: b, quantity: 1, wholesale: false, rate: 77.77 })]
}

const sell: Step = (world, choices) => {
  const [method, customer, cash, discount, note, split] = choices.slice(3)
  const paymentMethod = pick(paymentMethods, method)
  const chosen = note % 2 ? pick([undefined, ...world.docs(creditNotes)], note) : undefined
  const sale = done(
    world.shop.do.checkout(
      testBill(world.newKey(), [], {
        lines: goods(world, choices),
        customer: pick(['', 'ali', 'Sana ', 'Naya'], customer),
        paymentMethod,
        cashReceived: pick([0, 0, 100, 1000], cash),
        discount: discount % 40,
        charges: discount % 3 ? [] : [{ n: 'Delivery', a: 49.99 }],
        gst: discount % 4 ? 0 : 17.53,
        pays: split % 3 ? [] : [{ n: 'EasyPaisa', a: 60 }],
        creditNote: chosen && { uid: chosen.uid, remaining: creditNoteRemaining(chosen) },
      }),
    ),
  )
  if (sale && !isBankMethod(paymentMethod)) world.drawer += sale.cashReceived - sale.changeGiven
}

/** A bill of one amount, without goods. Its cost was paid beforehand, so no purchase goes with it. */
const quickBill: Step = (world, [amount, customer, paidNow, way]) => {
  const byBank = way % 3 === 0
  const sale = done(
    world.shop.do.saveService({
      ...{ uid: serviceRecords.keyOf(world.newKey()), saleUid: world.newKey() },
      ...{ type: 'Software', detail: '', device: '', phone: '', note: '' },
      ...{ cost: 10, costMode: 'none', supplierName: '' },
      charge: (amount % 900) + 1,
      customerName: pick(['', 'Ali', 'Sana'], customer),
      paid: paidNow % 2 ? paidNow : undefined,
      byBank,
    }),
  )
  if (sale && !byBank) world.drawer += sale.cashReceived
}

const returnBill: Step = (world, [choice]) => {
  const sale = pick([undefined, ...world.sales()], choice)
  if (!sale || !world.shop.do.returnBill(sale.id) || isBankMethod(sale.paymentMethod)) return
  const byBank = world.docs(billAddOns).find((doc) => doc.uid === `bx_${sale.uid}`)?.pays[0]?.a ?? 0
  const extras = world.docs(saleExtras).find((doc) => doc.uid === `sx_${sale.uid}`)
  const { cnAmt = 0, exBank = 0, exNoteAmt = 0 } = extras ?? {}
  world.drawer -= Math.max(sale.amountPaid - byBank - exBank - cnAmt - exNoteAmt, 0)
}

const exchange: Step = (world, choices) => {
  const [choice, back, mode, paidNow, way] = choices.slice(3)
  const byBank = way % 3 === 0
  const sale = pick([undefined, ...world.sales()], choice)
  if (!sale) return
  const items = world.all(saleItems).filter((item) => item.saleId === sale.id)
  const onKhata = mode % 3 === 0
  const result = done(
    world.shop.do.completeExchange({
      uid: world.newKey(),
      oldSaleId: sale.id,
      returned: Object.fromEntries(items.map((item, place) => [item.id, (back + place) % 3])),
      newLines: back % 2 ? goods(world, choices) : [],
      onKhata,
      paidNow,
      refundMode: mode % 2 ? 'credit' : 'cash',
      byBank,
    }),
  )
  if (result && !byBank) world.drawer += (onKhata ? Math.min(paidNow, result.toPay) : result.toPay) - result.cashBack
}

/** What every shop can do; only the phone shop bills services. */
export const storeSteps = { sell, returnBill, exchange }

export const counterSteps = { ...storeSteps, quickBill }
