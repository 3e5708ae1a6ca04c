import { type Collection, type Fields, isDocCollection, isDocumentId } from '../../database/documents/collections.ts'
import { type DataMap, isMap, parseMap } from '../../database/field.ts'
import type { OutboxEntry } from '../../database/outbox.ts'
import type { Tx } from '../../database/Tx.ts'
import { roundTo3Decimals } from '../../formats/rounding.ts'
import { sumOf } from '../../formats/sumOf.ts'
import { addedToKhata, addedToStock, type Sale, type StoredSaleItem, saleItems, sales } from '../../sales/sale.ts'
import type { SyncWrite } from '../protocol.ts'
import { recordsOfEntity, sentForm, syncedRecords } from '../syncedRecords.ts'

/** The figures with which a new record begins, by their names in the outbox. */
const initialFigures: DataMap = {
  stockQuantity: 'initialStock',
  balanceToGet: 'initialBalance',
  totalPurchases: 'initialPurchases',
  balanceToGive: 'initialBalance',
  totalOrders: 'initialOrders',
}

const number = (value: unknown) => (typeof value === 'number' && Number.isFinite(value) ? value : 0)

/** Figures to be added to a record; nothing when all are 0. */
function addition(col: Collection, id: string, figures: Record<string, number>): SyncWrite[] {
  const inc = Object.fromEntries(Object.entries(figures).filter(([, amount]) => amount !== 0))
  return id && Object.keys(inc).length > 0 ? [{ col, id, inc }] : []
}

/**
 * What a row of the outbox sends. Records are read as they are now, so a change queued long ago goes out in its present
 * form; only what is added to stock and balances is taken from the row itself. Nothing: there is nothing left to send.
 */
export function toWrites(tx: Tx, row: OutboxEntry): SyncWrite[] {
  const { opType, entityType, refUid } = row
  const payload = parseMap(row.payload || '{}')
  switch (opType) {
    case 'UPSERT':
      return recordWrites(tx, entityType, refUid, payload)
    case 'DELETE': {
      const records = recordsOfEntity(entityType)
      const set = { uid: refUid, deleted: true, updatedAt: tx.now, ...('owed' in payload && { owed: payload.owed }) }
      return records ? [{ col: records.col, id: refUid, set }] : []
    }
    case 'SALE':
    case 'RETURN':
      return saleWrites(tx, refUid, opType === 'RETURN')
    case 'STOCK_DELTA': {
      const stockQuantity = roundTo3Decimals(number(payload.delta))
      if (typeof payload.counted !== 'number') return addition('products', refUid, { stockQuantity })
      const found = addition('products', refUid, { stockQuantity, corrected: stockQuantity })
      return found.map((write) => ({ ...write, counted: number(payload.counted) }))
    }
    case 'CUSTOMER_DELTA': {
      const { balance, purchases } = payload
      return addition('customers', refUid, { balanceToGet: number(balance), totalPurchases: number(purchases) })
    }
    case 'SUPPLIER_DELTA': {
      const { balance, orders } = payload
      return addition('suppliers', refUid, { balanceToGive: number(balance), totalOrders: number(orders) })
    }
    case 'DOC':
      return documentWrites(tx, entityType, refUid, payload)
    case 'DOC_DELETE': {
      if (!isDocCollection(entityType) || !isDocumentId(refUid)) return []
      // The emptied times tell devices to drop the document; one deleted with a time is kept to be shown.
      const set = { uid: refUid, deleted: true, updatedAt: tx.now, deletedAt: null, deleted_at: null }
      return [{ col: entityType, id: refUid, set }]
    }
    default:
      return []
  }
}

function recordWrites(tx: Tx, entity: string, uid: string, payload: DataMap): SyncWrite[] {
  const records = recordsOfEntity(entity)
  const record = records && tx.find(records.table, 'uid' as 'id', uid)
  if (!records || !record) return []
  const set = sentForm(records, record, tx.now)
  // Added, not set: another device may have sold of a new product before the product itself arrives there.
  const initial = records.sums.map((sum) => [sum, number(payload[String(initialFigures[sum])])] as const)
  const [added] = addition(records.col, uid, Object.fromEntries(initial))
  const creates = payload.isNew === true || records.sums.some((sum) => String(initialFigures[sum]) in payload)
  const changed = Array.isArray(payload.keys) && { changed: payload.keys }
  return [{ ...added, ...changed, col: records.col, id: uid, set, ...(creates && { creates }) }]
}

function saleWrites(tx: Tx, uid: string, isReturn: boolean): SyncWrite[] {
  const sale = tx.find(sales, 'uid', uid)
  if (!sale) return []
  const items = tx.list(saleItems, 'saleId', sale.id)
  const written: SyncWrite[] = isReturn
    ? [{ col: 'sales', id: uid, set: { isReturned: true, returnedAt: sale.returnedAt, updatedAt: tx.now } }]
    : [saleWrite(sale, tx.now), ...items.filter((item) => item.uid).map((item) => itemWrite(item, tx.now))]
  return [
    ...written,
    ...[...Map.groupBy(items, (item) => item.productUid)].flatMap(([product, sold]) => {
      const stockQuantity = roundTo3Decimals(sumOf(sold, (item) => addedToStock(item, isReturn)))
      return addition('products', product, { stockQuantity })
    }),
    ...addition('customers', sale.customerUid, addedToKhata(sale, isReturn)),
  ]
}

/** A bill that was not returned does not say so: its return on another device may have got there first. */
function saleWrite(sale: Sale, now: number): SyncWrite {
  const { isReturned, returnedAt, ...form } = sentForm(syncedRecords.sales, sale, now)
  return { col: 'sales', id: sale.uid, set: isReturned ? { ...form, isReturned, returnedAt } : form }
}

const itemWrite = (item: StoredSaleItem, now: number): SyncWrite => ({
  col: 'sale_items',
  id: item.uid,
  set: sentForm(syncedRecords.sale_items, item, now),
})

/** An edit comes with its `base`, which the sender leaves out until the target asks for it. */
function documentWrites(
  tx: Tx,
  col: string,
  uid: string,
  { keys, items, onlyFrom, onlyIfMissing }: DataMap,
): SyncWrite[] {
  if (!isDocCollection(col)) return []
  const doc = tx.getDoc(col, uid)
  if (!doc) return []
  const whole: Fields = { ...doc.data, uid, deleted: doc.data.deleted === true }
  if (onlyIfMissing === true) return [{ col, id: uid, set: whole, onlyIfMissing }]
  if (!Array.isArray(keys)) {
    const creates = tx.query('SELECT 1 FROM removals WHERE col = ? AND uid = ?', col, uid).length === 0
    return [{ col, id: uid, set: whole, ...(creates && { creates }) }]
  }
  const unset = keys.filter((key) => !Object.hasOwn(whole, key))
  const set = Object.fromEntries([...keys, 'uid', 'updatedAt'].map((key) => [key, whole[key] ?? null]))
  const terms = { ...(isMap(items) && { items }), ...(isMap(onlyFrom) && { onlyFrom }) } as Partial<SyncWrite>
  return [{ col, id: uid, set, edit: true, ...terms, ...(unset.length > 0 && { unset }), base: whole }]
}
