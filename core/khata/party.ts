import { decimal, integer, text } from '../database/field.ts'
import { type RecordOf, recordTable } from '../database/recordTable.ts'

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
