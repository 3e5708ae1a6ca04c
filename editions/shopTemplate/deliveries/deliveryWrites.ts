import { liveDoc } from '#core/database/documents/documents.ts'
import { nextPaperNo, removeDoc } from '#core/database/documents/familyDocs.ts'
import type { Tx } from '#core/database/Tx.ts'
import type { TradeKind } from '../BooksKind.ts'
import { addRecord, changeRecord, neededRecord } from '../records.ts'
import { type DeliveryOrder, isOld } from './delivery.ts'

/** Only a dealer order counts cartons and names a salesman. */
export type DeliveryValues = Partial<DeliveryOrder & { cartons: number; salesman: string }>

export function addDelivery(tx: Tx, { families }: TradeKind, uid: string, values: DeliveryValues): DeliveryOrder {
  if (values.bill) neededRecord(tx, families.bills, values.bill, 'Bill')
  return addRecord(tx, families.deliveries, uid, { ...values, no: nextPaperNo(tx, families.deliveries) })
}

export function changeDelivery(tx: Tx, kind: TradeKind, uid: string, changes: DeliveryValues): DeliveryOrder {
  return changeRecord(tx, kind.families.deliveries, uid, changes, kind.delivery.name)
}

/** Deletes those of them that are still old: another device may have set one back on its way meanwhile. */
export function clearDeliveries(tx: Tx, { families }: TradeKind, uids: readonly string[]): void {
  for (const uid of uids) {
    const delivery = liveDoc(tx, families.deliveries, uid)
    if (delivery && isOld(delivery, tx.now)) removeDoc(tx, families.deliveries, uid)
  }
}
