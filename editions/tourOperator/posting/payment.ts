import type { DocFamily } from '#core/database/documents/docFamily.ts'
import { refuse } from '#core/database/refusal.ts'
import { halfPaisa } from '#core/formats/tolerances.ts'
import { accountForMode } from './accounts.ts'
import type { Batch, SaveAs } from './batch.ts'

/** Money that the user enters, coming in or going out. */
export interface Payment {
  amount: number
  /** "Cash" when left out */
  mode?: string
  notes?: string
  /** in place of the mode's account */
  account?: string
  /** made when the dialog opens, so that a second press finds the first one's record */
  key?: string
}

/** Beside money that a new record takes along, which is posted as cash. */
export const advanceHelp = 'Cash mein. Bank ki raqam save ke baad "Receive Payment" se likhein.'

/** Whether an earlier press has stored this payment. */
export const isRepeated = ({ tx }: Batch, family: DocFamily, { key }: Pick<Payment, 'key'>): boolean =>
  !!key && tx.getDoc(family.collection, family.keyOf(key)) !== undefined

export const paymentTarget = (family: DocFamily, { key }: Pick<Payment, 'key'>): SaveAs =>
  key ? { newId: family.keyOf(key) } : ''

export function requireAmount({ amount }: Payment): void {
  if (!(amount > halfPaisa)) refuse('Amount likhein.')
}

/** A payment as the `receiptFields` of its record. */
export const receiptValues = ({ today, user }: Batch, { amount, mode = 'Cash', notes = '', account }: Payment) => ({
  amount_received: amount,
  payment_date: today,
  received_by: user,
  mode,
  acc: account || accountForMode(mode),
  notes: notes.trim(),
})
