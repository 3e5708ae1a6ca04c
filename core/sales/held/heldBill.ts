import {
  asMap,
  type Field,
  flag,
  integer,
  isMap,
  list,
  listOf,
  looseDecimal,
  optional,
  readFields,
  text,
  type ValuesOf,
} from '../../database/field.ts'
import type { Tx } from '../../database/Tx.ts'
import { namedAmount } from '../namedAmount.ts'

/** Only a real number is accepted as a rate: a misread one would silently change the price. */
const rate: Field<number | undefined> = { read: (value) => (typeof value === 'number' ? value : undefined) }

const fields = {
  /** the time of holding, as text */
  id: text(),
  label: text(),
  at: integer(),
  customer: text(),
  /** as in the cart */
  discount: optional(looseDecimal()),
  inPercent: optional(flag()),
  roundsOff: optional(flag()),
  charges: listOf(namedAmount),
  /** what has already come into an account */
  pays: listOf(namedAmount),
  remarks: text(),
  salesman: text(),
  /** the estimate that is being billed */
  estimate: text(),
  lines: listOf({
    /** the product's uid and id */
    u: text(),
    i: integer(),
    q: looseDecimal(),
    w: flag(),
    /** a typed rate */
    o: rate,
    /** sold by the pack */
    p: optional(flag()),
    /** the units beside the packs */
    l: optional(looseDecimal()),
    /** uids of the phones or laptops that were scanned */
    s: optional(list(text())),
    n: text(),
    /** what it cost when it was put aside */
    t: looseDecimal(),
  }),
  /** whose bill it is: the next account on this device does not see it */
  account: text(),
}

/** A cart put aside on this device. */
export type HeldBill = ValuesOf<typeof fields>
export type HeldLine = HeldBill['lines'][number]

export const heldBillsKey = 'held_bills_v1'

/** The held bills from their stored text, oldest first. A text that cannot be read holds none. */
export function readHeldBills(stored: unknown): HeldBill[] {
  try {
    const list: unknown = JSON.parse(typeof stored === 'string' ? stored : '[]')
    return Array.isArray(list) ? list.filter(isMap).map((bill) => readFields(fields, asMap(bill))) : []
  } catch {
    return []
  }
}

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
