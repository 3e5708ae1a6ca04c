import { decimal, integer, text } from '../database/field.ts'
import { type RecordOf, recordTable } from '../database/recordTable.ts'
import { sameName } from '../formats/texts.ts'
import { showsAsZero } from '../formats/tolerances.ts'

export const customers = recordTable(
  'customers',
  {
    name: text(),
    phone: text(),
    address: text(),
    /** what the customer owes the shop: the udhaar */
    balanceToGet: decimal(),
    totalPurchases: decimal(),
    createdAt: integer(),
    uid: text(),
  },
  { entity: 'customer', autoincrement: true },
)

export type Customer = RecordOf<typeof customers>

type OfCustomer = Record<'customerUid' | 'customerName', string>

/** Whether an entry is this customer's: it says so by his key. One from before he was added carries only his name. */
export const belongsTo =
  ({ uid, name }: Pick<Customer, 'uid' | 'name'>) =>
  ({ customerUid, customerName }: OfCustomer): boolean =>
    customerUid ? customerUid === uid : sameName(customerName, name)

/** Why a customer cannot be deleted: his money would stand nowhere. Of a rest of paisas there is nothing to clear. */
export function openKhataOf({ balanceToGet }: Pick<Customer, 'balanceToGet'>): string | undefined {
  if (showsAsZero(balanceToGet)) return undefined
  return balanceToGet > 0
    ? 'Pehle khata clear karein: udhaar wasool karein, ya edit mein "Balance to get" theek karein'
    : 'Pehle khata clear karein: customer ka advance wapas dein'
}

export const suppliers = recordTable(
  'suppliers',
  {
    name: text(),
    phone: text(),
    company: text(),
    /** what the shop owes the supplier */
    balanceToGive: decimal(),
    totalOrders: decimal(),
    createdAt: integer(),
    uid: text(),
  },
  { entity: 'supplier', autoincrement: true },
)

export type Supplier = RecordOf<typeof suppliers>

/** Why a supplier cannot be deleted: what the shop owes him, or he the shop, would stand nowhere. */
export const openAccountOf = ({ balanceToGive }: Pick<Supplier, 'balanceToGive'>): string | undefined =>
  showsAsZero(balanceToGive) ? undefined : 'Pehle hisaab clear karein'
