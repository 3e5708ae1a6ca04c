import { type DataMap, parseMap } from '../../database/field.ts'
import type { Tx } from '../../database/Tx.ts'
import { sales } from '../../sales/sale.ts'
import { earlyLinesKey } from '../syncKeys.ts'

/** What a pull has kept under a preference, because it could not store it yet. */
export const readSetAside = <V>(tx: Tx, key: string): Map<string, V> =>
  new Map(Object.entries(parseMap(tx.getPreference(key)) as Record<string, V>))

export function saveSetAside(tx: Tx, key: string, setAside: ReadonlyMap<string, unknown>): void {
  const text = setAside.size > 0 ? JSON.stringify(Object.fromEntries(setAside)) : undefined
  if (text !== tx.getPreference(key)) tx.setPreference(key, text)
}

/**
 * Gives the lines whose bill is here by now, and keeps the others. A target can hold the lines of a bill before the bill: an
 * upload goes table by table while the shop sells. The cursor passes such lines and they may never be written again.
 */
export function takeLinesWithBill(tx: Tx, syncUser: string): Map<string, DataMap> {
  const lines = readSetAside<DataMap>(tx, earlyLinesKey(syncUser))
  const taken = new Map([...lines].filter(([, { saleUid }]) => tx.find(sales, 'uid', String(saleUid))))
  for (const uid of taken.keys()) lines.delete(uid)
  saveSetAside(tx, earlyLinesKey(syncUser), lines)
  return taken
}
