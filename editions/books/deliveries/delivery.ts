import { type Doc, newestFirst } from '../../../core/database/documents/docFamily.ts'
import {
  type Fields,
  looseDecimal,
  looseInteger,
  looseText,
  type ValuesOf,
  within,
} from '../../../core/database/field.ts'
import { booksFamily, type Prefix } from '../records.ts'

export const lastStep = 3

/** Goods on their way to a customer: a dealer order sent by cargo, or a delivery to a building site. */
const deliveryFields = {
  no: looseInteger(),
  date: looseInteger(),
  bill: looseText(),
  cust: looseText(),
  /** the site, or the dealer's city */
  site: looseText(),
  address: looseText(),
  /** the goods as free text */
  items: looseText(),
  /** the driver, or the cargo company */
  driver: looseText(),
  /** the vehicle, or the number of the bilty */
  vehicle: looseText(),
  phone: looseText(),
  charge: looseDecimal(),
  step: within(0, lastStep, looseInteger()),
  note: looseText(),
  createdAt: looseInteger(),
}

export type DeliveryOrder = Doc<ValuesOf<typeof deliveryFields>>

export const deliveryFamily = <Own extends Fields>(prefix: Prefix, own: Own) =>
  booksFamily(`${prefix}_log`, 'del_', [deliveryFields, own], { tag: 'del', order: newestFirst('date', 'no') })

export const isRunning = (delivery: DeliveryOrder): boolean => delivery.step < lastStep
