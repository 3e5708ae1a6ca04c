import { enqueue } from '../database/outbox.ts'
import { deleteRecord, enqueueEdit, findByName } from '../database/records.ts'
import { type Refused, refuse } from '../database/refusal.ts'
import type { Tx } from '../database/Tx.ts'
import { roundMoney } from '../formats/rounding.ts'
import { openAccountOf, type Supplier, suppliers } from './party.ts'

export const supplierByName = (tx: Tx, name: string): Supplier | undefined => findByName(tx, suppliers, name)

/** The supplier of this name, added when the shop has none. */
export const findOrCreateSupplier = (tx: Tx, name: string): Supplier =>
  supplierByName(tx, name) ?? addSupplier(tx, { name: name.trim() })

export function addSupplier(tx: Tx, supplier: Partial<Supplier>): Supplier {
  const stored = tx.insert(
    suppliers,
    suppliers.make({ createdAt: tx.now, ...supplier, id: 0, uid: supplier.uid || tx.newUid() }),
  )
  enqueue(tx, 'UPSERT', 'supplier', stored.uid, {
    initialBalance: stored.balanceToGive,
    initialOrders: stored.totalOrders,
  })
  return stored
}

/** Stores what was edited, and adds to what the shop owes. */
export function updateSupplier(
  tx: Tx,
  id: number,
  edited: Partial<Omit<Supplier, 'id' | 'uid' | 'balanceToGive' | 'totalOrders' | 'createdAt'>>,
  balanceChange = 0,
): Supplier | undefined {
  const stored = tx.get(suppliers, id)
  if (!stored) return undefined
  const uid = stored.uid || tx.newUid()
  enqueueEdit(tx, suppliers, stored, tx.update(suppliers, id, { ...edited, uid })!)
  return adjustSupplier(tx, id, balanceChange)
}

/** A purchase or a payment: adds to what the shop owes and to what it has ordered. */
export function adjustSupplier(tx: Tx, id: number, balance: number, orders = 0): Supplier | undefined {
  const stored = tx.get(suppliers, id)
  if (!stored || (balance === 0 && orders === 0)) return stored
  let uid = stored.uid
  if (!uid) {
    uid = tx.newUid()
    enqueue(tx, 'UPSERT', 'supplier', uid, { initialBalance: stored.balanceToGive, initialOrders: stored.totalOrders })
  }
  enqueue(tx, 'SUPPLIER_DELTA', 'supplier', uid, { balance, orders })
  return tx.update(suppliers, id, {
    uid,
    balanceToGive: roundMoney(stored.balanceToGive + balance),
    totalOrders: roundMoney(stored.totalOrders + orders),
  })
}

export function deleteSupplier(tx: Tx, id: number): Refused | undefined {
  const supplier = tx.get(suppliers, id)
  const refusal = supplier && openAccountOf(supplier)
  return refusal ? refuse(refusal) : void deleteRecord(tx, suppliers, id)
}
