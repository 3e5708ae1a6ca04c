import { changedValues } from '#core/database/documents/docFamily.ts'
import { liveDoc } from '#core/database/documents/documents.ts'
import { changeDoc } from '#core/database/documents/familyDocs.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { unitsAfter } from '#editions/shopTemplate/items/rates.ts'
import { addRecord, neededRecord } from '#editions/shopTemplate/records.ts'
import { nameWithSize } from '../items/item.ts'
import { hardware } from '../kind.ts'
import { type RateChange, type Rates, rateChanges } from './rateChange.ts'

const { items } = hardware.families

/** Gives items their new rates and notes the old ones. Items that have been deleted meanwhile are left out. */
export function applyRateChange(
  tx: Tx,
  uid: string,
  title: string,
  changes: readonly { item: string; rates: Rates }[],
): RateChange {
  const saved = liveDoc(tx, rateChanges, uid)
  if (saved) return saved
  const rows = changes.flatMap(({ item: id, rates }) => {
    const item = liveDoc(tx, items, id)
    if (!item) return []
    const n = changedValues(item, { ...rates, units: unitsAfter(hardware, item, rates) })
    changeDoc(tx, items, id, n)
    const { retail, thekedar, wholesale, cost } = item
    return [{ item: id, name: nameWithSize(item), o: { retail, thekedar, wholesale, cost, units: item.units }, n }]
  })
  if (rows.length === 0) refuse('Koi rate nahi badla')
  return addRecord(tx, rateChanges, uid, { title, rows })
}

/** Puts back all rates from before the change, whatever was done since. */
export function undoRateChange(tx: Tx, uid: string): void {
  const { rows, undone } = neededRecord(tx, rateChanges, uid, 'Ye tabdeeli')
  if (undone) refuse('Ye tabdeeli pehle hi wapas ho chuki hai')
  for (const { item, o } of rows) if (liveDoc(tx, items, item)) changeDoc(tx, items, item, o)
  changeDoc(tx, rateChanges, uid, { undone: true })
}
