import { expenses } from '../closing/expense.ts'
import {
  type Collection,
  type Fields,
  type generalCollections,
  isDocCollection,
} from '../database/documents/collections.ts'
import type { DataMap } from '../database/field.ts'
import type { EntityType, RecordTable } from '../database/recordTable.ts'
import { customers, suppliers } from '../khata/party.ts'
import { photoToCome, products } from '../products/product.ts'
import { rentalBookings } from '../rentals/rentalBooking.ts'
import { saleItems, sales } from '../sales/sale.ts'

type GeneralCollection = (typeof generalCollections)[number]

/** How the records of a table travel. */
export interface SyncedRecords {
  col: GeneralCollection
  table: RecordTable
  /** as the outbox calls them; the lines of a bill go with their bill */
  entity?: EntityType
  /** numbers that several devices add to: they travel as what was added */
  sums: readonly string[]
  /** numbers with three decimals */
  quantities: readonly string[]
  /** columns that mean something on this device only */
  own: readonly string[]
  /** without a text here a document is no record yet: only additions to it have come */
  needs: string
  /** values that a document without them stands for */
  defaults(data: DataMap, now: number): DataMap
}

const day = 24 * 60 * 60 * 1000
const nothing = () => ({})

const synced = (
  col: GeneralCollection,
  table: unknown,
  needs: string,
  { sums = [], quantities = [], own = [], defaults = nothing }: Partial<SyncedRecords> = {},
): SyncedRecords => {
  const asTable = table as RecordTable
  return { col, table: asTable, entity: asTable.entity, needs, sums, quantities, own: ['id', ...own], defaults }
}

export const syncedRecords: Record<GeneralCollection, SyncedRecords> = {
  products: synced('products', products, 'name', {
    sums: ['stockQuantity', 'corrected'],
    quantities: ['stockQuantity', 'corrected', 'lowStockAlert'],
    defaults: (data, now) => ({ wholesalePrice: data.salePrice, createdAt: now }),
  }),
  sales: synced('sales', sales, 'billNumber', {
    defaults: ({ grandTotal }, now) => ({ cashReceived: grandTotal, amountPaid: grandTotal, timestamp: now }),
  }),
  sale_items: synced('sale_items', saleItems, 'saleUid', {
    own: ['saleId', 'productId'],
    quantities: ['quantity'],
    defaults: ({ salePrice, quantity = 1 }) => ({ quantity, totalPrice: Number(salePrice) * Number(quantity) || 0 }),
  }),
  customers: synced('customers', customers, 'name', {
    sums: ['balanceToGet', 'totalPurchases'],
    defaults: (_, now) => ({ createdAt: now }),
  }),
  suppliers: synced('suppliers', suppliers, 'name', {
    sums: ['balanceToGive', 'totalOrders'],
    defaults: (_, now) => ({ createdAt: now }),
  }),
  expenses: synced('expenses', expenses, 'uid', { defaults: (_, now) => ({ dateTimestamp: now }) }),
  rentals: synced('rentals', rentalBookings, 'customerName', {
    defaults: (_, now) => ({ startDate: now, endDate: now + day }),
  }),
}

export const sumsOf = (col: Collection): readonly string[] => (isDocCollection(col) ? [] : syncedRecords[col].sums)

/** Whether the later of two edits of this field holds. Figures add up. */
export const isEditable = (col: Collection, field: string): boolean =>
  !['uid', 'updatedAt', ...sumsOf(col)].includes(field)

export const recordsOfEntity = (entity: string): SyncedRecords | undefined =>
  Object.values(syncedRecords).find((records) => records.entity === entity)

/** A record as it travels, without what is only ever added to. */
export function sentForm({ own, sums }: SyncedRecords, record: object, now: number): Fields {
  const form: Fields = { ...record, deleted: false }
  for (const name of [...own, ...sums]) delete form[name]
  if (form.imageUrl === photoToCome) delete form.imageUrl
  if ('billNumber' in form || 'updatedAt' in form) form.updatedAt = now
  return form
}
