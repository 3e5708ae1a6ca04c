import { type DataMap, parseMap } from '../../database/field.ts'
import type { Tx } from '../../database/Tx.ts'
import { sales } from '../../sales/sale.ts'
import { earlyLinesKey } from '../syncKeys.ts'

/*
 * A target can hold the lines of a bill before the bill: an upload goes table by table while the shop sells. The cursor
 * passes such lines and they may never be written again, so the device keeps them until their bill has come.
 */

/** Pulled lines by their uid. */
type EarlyLines = Map<string, DataMap>

export const readEarlyLines = (tx: Tx, syncUser: string): EarlyLines =>
  new Map(Object.entries(parseMap(tx.getPreference(earlyLinesKey(syncUser)) ?? '{}') as Record<string, DataMap>))

export function saveEarlyLines(tx: Tx, syncUser: string, lines: EarlyLines): void {
  const text = lines.size > 0 ? JSON.stringify(Object.fromEntries(lines)) : undefined
  if (text !== tx.getPreference(earlyLinesKey(syncUser))) tx.setPreference(earlyLinesKey(syncUser), text)
}

/** Gives the lines whose bill is here by now, and keeps the others. */
export function takeLinesWithBill(tx: Tx, syncUser: string): EarlyLines {
  const lines = readEarlyLines(tx, syncUser)
  const taken = new Map([...lines].filter(([, { saleUid }]) => tx.find(sales, 'uid', String(saleUid))))
  for (const uid of taken.keys()) lines.delete(uid)
  saveEarlyLines(tx, syncUser, lines)
  return taken
}
