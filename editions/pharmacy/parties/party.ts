import type { DocOf } from '#core/database/documents/docFamily.ts'
import { listOf, looseInteger, looseText, strictFlag, whenMissing } from '#core/database/field.ts'
import { customerFamily, supplierFamily } from '#editions/shopTemplate/parties/party.ts'

export const customers = customerFamily('md', {
  /** the medicines taken every month; `qty` counts pieces */
  regular: listOf({ med: looseText(), name: looseText(), dose: looseText(), qty: looseInteger() }),
  reminder: strictFlag(),
  /** the day of the month on which they are due */
  remindDay: whenMissing(10, looseInteger()),
  doctor: looseText(),
})

export const distributors = supplierFamily('md', 'dist', {
  salesman: looseText(),
  /** the days within which a bill is to be paid */
  terms: looseInteger(30),
})

export type PharmacyCustomer = DocOf<typeof customers>
export type RegularMedicine = PharmacyCustomer['regular'][number]
export type Distributor = DocOf<typeof distributors>

export const customerKinds = [
  { value: '', label: 'Customer' },
  { value: 'regular', label: 'Regular' },
  { value: 'clinic', label: 'Clinic / Doctor' },
]

/** The next day on which the monthly medicines are due, today included; 0 for a customer who has none. */
export function nextMonthlyDate({ regular, remindDay }: PharmacyCustomer, now = Date.now()): number {
  if (regular.length === 0 || remindDay <= 0) return 0
  const today = new Date(now)
  return new Date(today.getFullYear(), today.getMonth() + Number(remindDay < today.getDate()), remindDay).getTime()
}
