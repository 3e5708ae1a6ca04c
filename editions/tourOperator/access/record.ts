import {
  type Doc,
  type DocFamily,
  type DocOptions,
  docFamily,
  newestFirst,
} from '#core/database/documents/docFamily.ts'
import { liveDoc } from '#core/database/documents/documents.ts'
import { liveDocs } from '#core/database/documents/familyDocs.ts'
import { docsWhere } from '#core/database/documents/lookups.ts'
import { talliesOf, tally } from '#core/database/documents/tallies.ts'
import { type Field, type Fields, looseDecimal, looseText, paperNumber, type ValuesOf } from '#core/database/field.ts'
import { refuse } from '#core/database/refusal.ts'
import { Tx } from '#core/database/Tx.ts'
import type { ShopController } from '#core/shop/ShopController.ts'

/** What `stampRecord` adds to every record. Times are local "yyyy-MM-dd HH:mm:ss" texts. */
const envelope = {
  /** the running number within the family */
  no: paperNumber(),
  created_at: looseText(),
  created_by: looseText(),
  updated_at: looseText(),
}

export type Envelope = ValuesOf<typeof envelope>
export type RecordValues<F extends Fields> = ValuesOf<F> & Envelope

/** A flag that is on for true, 1 and "1". */
export const looseFlag = (): Field<boolean> => ({ read: (value) => value === true || value === 1 || value === '1' })

/** What the receipts of parties, tickets, groups and counter sales have in common. */
export const receiptFields = {
  /** below 0 for money paid back */
  amount_received: looseDecimal(),
  payment_date: looseText(),
  received_by: looseText(),
  mode: looseText('Cash'),
  /** the account that it went into */
  acc: looseText(),
  notes: looseText(),
}

/** Master records, sales documents, and the journal of what happened. */
type Collection = 'jd_cfg' | 'jd_ord' | 'jd_log'

/** A kind of the agency's records: stamped, only ever marked as deleted, and listed newest first. */
export function agencyRecords<F extends Fields, Index extends string = never>(
  collection: Collection,
  prefix: `${string}_`,
  fields: F,
  options: DocOptions<NoInfer<RecordValues<F>>, Index> = {},
): DocFamily<RecordValues<F>, Index> {
  const isMaster = collection === 'jd_cfg'
  return docFamily(collection, prefix, { ...fields, ...envelope }, {
    tag: prefix.slice(0, -1),
    order: newestFirst('created_at', 'no'),
    load: isMaster ? 'first' : 'history',
    deletion: 'mark',
    onRestore: isMaster ? 'overwrite' : 'keep',
    ...options,
  } as never) as DocFamily<RecordValues<F>, Index>
}

/** The shop on the page, or the transaction of an operation. Figures that take either are written once for both. */
export type AgencyBooks = ShopController | Tx

/** A live record; none for an empty id. */
export const findRecord = <V>(books: AgencyBooks, family: DocFamily<V>, id: string): Doc<V> | undefined =>
  books instanceof Tx ? liveDoc(books, family, id) : books.docs.get(family, id)

export const recordIsGone = 'Ye record ab maujood nahi.'

/** The record as it is stored now. Refuses when it has been deleted meanwhile. */
export const requireRecord = <V>(books: AgencyBooks, family: DocFamily<V>, id: string): Doc<V> =>
  findRecord(books, family, id) ?? refuse(recordIsGone)

/** All live records, newest first. In an operation only for master records: it reads the whole family. */
export const listAgencyRecords = <V>(books: AgencyBooks, family: DocFamily<V>): readonly Doc<V>[] =>
  books instanceof Tx ? liveDocs(books, family) : books.docs.of(family).rows

/** The live records with this value in a field. For an operation the family must name the field in its `lookups`. */
export const recordsWhere = <V>(
  books: AgencyBooks,
  family: DocFamily<V>,
  field: string & keyof V,
  value: string | number,
): readonly Doc<V>[] =>
  books instanceof Tx ? docsWhere(books, family, field, value) : books.docs.of(family).where(field, value as never)

/** A tally. On the page it is complete even while the records are still being read. */
export const sumIn = (books: AgencyBooks, book: string, key: string): number =>
  books instanceof Tx ? tally(books, book, key) : books.tallies.get(book, key)

/** The tallies of a book that are not zero, by key. */
export const sumsIn = (books: AgencyBooks, book: string): ReadonlyMap<string, number> =>
  books instanceof Tx ? talliesOf(books, book) : books.tallies.of(book).sums
