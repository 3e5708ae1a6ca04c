import type { Tx } from '../database/Tx.ts'
import { type HeldBill, heldBillsKey, readHeldBills } from '../records/heldBill.ts'

export interface HeldChange {
  /** the cart to put aside */
  hold?: Omit<HeldBill, 'id' | 'at'>
  /** the bill to take back or to delete, by its id */
  take?: string
}

/** Puts a cart aside and takes another back, both or neither; gives the one taken. */
export function changeHeldBills(tx: Tx, { hold, take }: HeldChange): HeldBill | undefined {
  const held = readHeldBills(tx.getPreference(heldBillsKey))
  const taken = held.find((bill) => bill.id === take)
  if (take && !taken) return undefined
  const left = held.filter((bill) => bill !== taken)
  if (hold) {
    let id = tx.now
    while (held.some((bill) => bill.id === String(id))) id++
    left.push({ ...hold, id: String(id), at: tx.now })
  }
  tx.setPreference(heldBillsKey, JSON.stringify(left))
  return taken
}
