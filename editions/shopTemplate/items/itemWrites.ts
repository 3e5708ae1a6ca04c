import { removeDoc } from '#core/database/documents/familyDocs.ts'
import { refuseOverNewer } from '#core/database/documents/savedMeanwhile.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import type { TradeKind } from '../BooksKind.ts'
import { addRecord, changeRecord, checkBarcode, neededRecord } from '../records.ts'
import type { StockItem } from './item.ts'

export function addItem(tx: Tx, kind: TradeKind, uid: string, values: Partial<StockItem>): StockItem {
  if (!values.name?.trim()) refuseNameless(kind)
  checkBarcode(tx, kind.families.items, uid, values.barcode)
  return addRecord(tx, kind.families.items, uid, values)
}

/** Answers how many were stored. */
export function addItems(tx: Tx, kind: TradeKind, items: readonly (Partial<StockItem> & { uid: string })[]): number {
  for (const { uid, ...values } of items) addItem(tx, kind, uid, values)
  return items.length
}

/** A form gives the item as it has `seen` it. */
export function changeItem(
  tx: Tx,
  kind: TradeKind,
  uid: string,
  changes: Partial<StockItem>,
  seen?: StockItem,
): StockItem {
  if (changes.name?.trim() === '') refuseNameless(kind)
  const stored = neededRecord(tx, kind.families.items, uid, kind.words.item)
  refuseOverNewer(stored, changes, seen)
  checkBarcode(tx, kind.families.items, uid, changes.barcode)
  return changeRecord(tx, kind.families.items, uid, changes, kind.words.item)
}

/** Its bills and purchases stay as they are. */
export function deleteItem(tx: Tx, kind: TradeKind, uid: string): void {
  removeDoc(tx, kind.families.items, uid)
}

const refuseNameless = ({ words }: TradeKind) => refuse(`${words.item} ka naam likhein`)
