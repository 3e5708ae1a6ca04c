import { type DocOf, docFamily, newestFirst } from '../database/documents/docFamily.ts'
import { decimal, integer, listOf, text } from '../database/field.ts'
import { phoneKey } from '../formats/texts.ts'

/** A unit sold on monthly payments (qist). */
export const installmentPlans = docFamily(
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
    indexes: { buyer: (plan) => [phoneKey(plan.phone)] },
  },
)

export type InstallmentPlan = DocOf<typeof installmentPlans>
