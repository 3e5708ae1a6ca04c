import { type DocOf, type DocWrite, docFamily, newestFirst } from '../database/documents/docFamily.ts'
import { decimal, integer, listOf, text } from '../database/field.ts'
import { phoneKeys } from '../formats/texts.ts'

const storedPlans = docFamily(
  'imei',
  'qist_',
  {
    customerName: text(),
    phone: text(),
    cnic: text(),
    guarantor: text(),
    item: text(),
    /** the first unit sold on the plan */
    imeiUid: text(),
    saleUid: text(),
    /** the bill after its discount */
    total: decimal(),
    /** down payment, an exchanged phone's value included */
    down: decimal(),
    months: integer(6),
    startAt: integer(),
    payments: listOf({ at: integer(), amount: decimal(), note: text() }),
    note: text(),
  },
  {
    time: 'startAt',
    load: 'history',
    order: newestFirst('startAt'),
    indexes: { buyer: (plan) => phoneKeys(plan.phone) },
  },
)

export type InstallmentPlan = DocOf<typeof storedPlans>

/**
 * Sync replaces a list whole, so of two devices that each add a payment only one would keep it in `payments`. Each
 * payment is therefore also stored under a key of its own, and the reader joins the two. One that was deleted is 0 there.
 */
const paymentKey = 'pay_'

const isDeleted = (payment: unknown) => (payment as { amount?: number } | undefined)?.amount === 0

/** A unit sold on monthly payments (qist). */
export const installmentPlans: typeof storedPlans = {
  ...storedPlans,
  read(doc) {
    const plan = storedPlans.read(doc)
    const keys = Object.keys(doc.data).filter((key) => key.startsWith(paymentKey))
    const isInList = (key: string) => plan.payments.some(({ at }) => key === paymentKey + at)
    if (keys.every((key) => isInList(key) && !isDeleted(doc.data[key]))) return plan
    const others = plan.payments.filter(({ at }) => !keys.includes(paymentKey + at))
    const own = keys.map((key) => doc.data[key]).filter((payment) => !isDeleted(payment))
    const joined = storedPlans.read({ ...doc, data: { ...doc.data, payments: [...others, ...own] } })
    joined.payments.sort((a, b) => a.at - b.at)
    return joined
  },
}

/** The write that adds a payment to a plan. */
export function paymentWrite(plan: InstallmentPlan, payment: InstallmentPlan['payments'][number]): DocWrite {
  const write = storedPlans.write({ payments: [...plan.payments, payment] }, plan.uid)
  return { ...write, data: { ...write.data, [paymentKey + payment.at]: payment } }
}

/** The write that takes one off again. */
export function withoutPaymentWrite(plan: InstallmentPlan, at: number): DocWrite {
  const write = storedPlans.write({ payments: plan.payments.filter((payment) => payment.at !== at) }, plan.uid)
  return { ...write, data: { ...write.data, [paymentKey + at]: { at, amount: 0, note: '' } } }
}
