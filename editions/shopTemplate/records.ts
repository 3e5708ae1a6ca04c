import { type Doc, type DocFamily, docFamily } from '#core/database/documents/docFamily.ts'
import { liveDoc } from '#core/database/documents/documents.ts'
import { changeDoc, createDoc } from '#core/database/documents/familyDocs.ts'
import { docsWhere } from '#core/database/documents/lookups.ts'
import { type Field, type Fields, looseDecimal, readFields, type ValuesOf } from '#core/database/field.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { withBarcode } from '#core/formats/texts.ts'
import { refuseTakenBarcode } from '#core/products/productWrites.ts'

// What all records of the template have in common.

/** Stands before a kind's three collections (`ap_cfg`, `ap_ord`, `ap_log`) and before its tallies. */
export type Prefix = 'ap' | 'hw' | 'md'

/** The names of a kind's tallies. */
export const accountsOf = (prefix: Prefix) => ({
  /** what each customer owes the shop */
  receivable: `${prefix}.receivable`,
  /** what the shop owes each supplier */
  payable: `${prefix}.payable`,
  /** stock by item, in base units */
  godam: `${prefix}.godam`,
  vodevu: `${prefix}.vodevu`,
  /** the same in a kind that keeps no places apart */
  stock: `${prefix}.stock`,
  /** base units that came back from a bill, by `<bill>/<item>` */
  returned: `${prefix}.returned`,
})

type Options<V, Index extends string> = Parameters<typeof docFamily<{ [K in keyof V]: Field<V[K]> }, Index>>[3]

/** A family with the template's fields and those of one kind. Its deleted documents stay stored, for the backup. */
export function booksFamily<Common extends Fields, Own extends Fields, Index extends string = never>(
  collection: `${Prefix}_${'cfg' | 'ord' | 'log'}`,
  keyPrefix: string,
  [common, own]: [Common, Own],
  options: Options<ValuesOf<Common>, Index>,
): DocFamily<ValuesOf<Common> & ValuesOf<Own>, Index> {
  const load = collection.endsWith('_cfg') ? 'first' : 'history'
  return docFamily(collection, keyPrefix, { ...common, ...own }, { deletion: 'mark', load, ...options } as never)
}

/** How many base units one unit holds. Never 0, since every stock figure is multiplied by it. */
export const factor: Field<number> = { read: (value) => Math.max(looseDecimal().read(value), 0) || 1 }

/** A record's values without its key. */
export type Values<R> = Omit<R, 'uid' | 'updatedAt'>

/** Stores a new record with every key, the missing ones at their defaults. The same uid twice makes one record. */
export function addRecord<V>(tx: Tx, family: DocFamily<V>, uid: string, values: NoInfer<Partial<V>>): Doc<V> {
  const record = readFields(family.fields, values)
  if (record.createdAt === 0) record.createdAt = tx.now
  if (record.date === 0) record.date = tx.now
  // The total is only written, for those who read the documents outside the program.
  const total = 'total' in values && { total: values.total }
  return createDoc(tx, family, { ...record, ...total } as V, uid)
}

/** Writes the keys that differ from the stored record. `name` is what the user calls the record. */
export function changeRecord<V>(tx: Tx, family: DocFamily<V>, uid: string, values: NoInfer<Partial<V>>, name: string) {
  return changeDoc(tx, family, uid, values) ?? refuseGone(name)
}

/** Refuses a barcode that another item or medicine has. The family has `barcode` among its `lookups`. */
export function checkBarcode<V extends { name: string; barcode: string }>(
  tx: Tx,
  family: DocFamily<V>,
  uid: string,
  barcode = '',
): void {
  const owners = withBarcode(barcode, (stored) => docsWhere(tx, family, 'barcode', stored))
  const owner = owners.find((other) => other.uid !== uid)
  if (owner) refuseTakenBarcode(owner.name)
}

/** A record that an operation cannot do without; another device may have deleted it meanwhile. */
export const neededRecord = <V>(tx: Tx, family: DocFamily<V>, uid: string, name: string): Doc<V> =>
  liveDoc(tx, family, uid) ?? refuseGone(name)

const refuseGone = (name: string): never => refuse(`${name} ab list mein nahi`)

export const lineNames = (record: { lines: readonly { name: string }[] }): string =>
  record.lines.map((line) => line.name).join(', ')
