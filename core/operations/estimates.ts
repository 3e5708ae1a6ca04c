/*
 * Stores a quotation once per key: a repeated call with the same `uid` gives back the stored one
 * and uses up no number.
 */
import { liveDoc, upsertDoc } from '../database/documents.ts'
import type { Tx } from '../database/Tx.ts'
import { type Estimate, estimates } from '../records/estimate.ts'

export type EstimateInput = Pick<Estimate, 'uid' | 'customer' | 'phone' | 'lines' | 'discount' | 'charges' | 'remarks'>

/** Stores a quotation under the next number. Its key is made before the user presses. */
export function saveEstimate(tx: Tx, { uid, ...input }: EstimateInput): Estimate {
  const stored = liveDoc(tx, estimates, uid)
  if (stored) return stored
  // `MAX` gives one row even without estimates, holding null, so the first number is 1. Deleted
  // ones do not count: after 1, 2 and a deleted 3 comes 3.
  const [{ highest }] = tx.query<{ highest: number | null }>(
    `SELECT MAX(CAST(json_extract(data, '$.no') AS INTEGER)) AS highest FROM docs
     WHERE col = 'offers' AND uid GLOB 'es_*' AND json_extract(data, '$.deleted') IS NOT 1`,
  )
  upsertDoc(tx, estimates.write({ k: 'est', no: (highest ?? 0) + 1, at: tx.now, ...input }, uid))
  return liveDoc(tx, estimates, uid)!
}
