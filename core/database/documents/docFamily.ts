import { type DataMap, type Fields, fieldsReader, type ValuesOf } from '../field.ts'
import { systemSource, timedKey } from '../source.ts'
import type { Tx } from '../Tx.ts'
import type { DocCollection, OnlyFrom } from './collections.ts'
import type { Telling } from './toldChanges.ts'

/** A document as stored: a JSON object in a named collection. */
export interface StoredDoc {
  collection: string
  uid: string
  updatedAt: number
  data: DataMap
}

/** One write of a batch. Without a uid the document gets a new one that begins with the prefix. */
export interface DocWrite {
  collection: string
  data: DataMap
  uid?: string
  prefix?: string
  /** see `SyncWrite` */
  onlyFrom?: OnlyFrom
  /** A list of which every line is sent as it stands here, also those that this write does not change. */
  asSeen?: string
  /** of a version from a backup: when that was written. Now, where it is left out. */
  updatedAt?: number
}

/** A document as its family reads it. */
export type Doc<V = unknown> = V & { uid: string; updatedAt: number }
export type DocOf<F> = F extends DocFamily<infer V> ? Doc<V> : never

/** Adds an amount to the sum that a book keeps under a key, such as the stock of one item. */
export type Post = (book: string, key: string, amount: number) => void

/**
 * What a restored backup does to a document that the sync target already knows:
 * - `overwrite`: the backup's version replaces it (names, rates, settings)
 * - `revive`: the target's version stays; a removed document comes back
 * - `keep`: the target's version stays, and so does a removal, which took back stock or money
 */
type RestoreRule = 'overwrite' | 'revive' | 'keep'

/** Settings, and whatever a kind keeps in its `_cfg` collection, are master records. */
export function defaultRestoreRule(collection: string, prefix = '', posts = false): RestoreRule {
  if (collection.endsWith('_cfg') || isSingleKey(prefix)) return 'overwrite'
  return posts ? 'keep' : 'revive'
}

export interface DocOptions<V, Index extends string> {
  /** written into every document as `k` */
  tag?: string
  /** the order of the page's list; by default the oldest change comes first */
  order?(a: Doc<V>, b: Doc<V>): number
  /**
   * When the page reads the family: `first`, before the shop can be used (the default; for settings and master records),
   * `history` afterwards, or `onDemand`, one document when it is shown (photos).
   */
  load?: 'first' | 'history' | 'onDemand'
  /** whether `removeDoc` removes a document (the default) or keeps it with `deleted: true` */
  deletion?: 'remove' | 'mark'
  /** by default `overwrite` for a single document and in a `_cfg` collection, else `keep` with a `post`, else `revive` */
  onRestore?: RestoreRule
  /**
   * Fields that keep the target's value when a restore overwrites the document: what they say of stock and khata is the truth
   * of today, such as the last count or an opening balance.
   */
  keptOnRestore?: readonly (string & keyof V)[]
  /** What a live document adds to the shop's sums. It may depend on nothing but this document. */
  post?(doc: Doc<V>, post: Post): void
  /** Raise it when `post`, or a field that it reads, changes: the sums of existing shops are then counted again. */
  postVersion?: number
  /** What the log of a kind with staff says when it changes, and for those who may see costs: see `toldChanges.ts`. */
  tells?(doc: Doc<V>, tx: Tx): Telling
  tellsCost?(doc: Doc<V>, tx: Tx): Telling
  /** the keys under which the page's list finds a document: `{ item: (bill) => bill.lines.map((line) => line.item) }` */
  indexes?: Record<Index, (doc: Doc<V>) => readonly string[]>
  /** the fields, alone or several together, by which operations find documents without reading the whole family */
  lookups?: readonly ((string & keyof V) | readonly (string & keyof V)[])[]
  /** for an empty prefix: only keys without an underscore, since the collection's other families have one */
  randomKeys?: boolean
  /** the field that holds the time of creation; where it was never stored it reads as the time of the last write */
  time?: string & keyof V
}

/**
 * Documents of one kind: those of a collection whose keys begin with the family's prefix. A prefix that does not end
 * with an underscore is the whole key of a single document, such as the settings.
 */
export interface DocFamily<V = unknown, Index extends string = never> {
  /** `docs/<collection>/<prefix>`: the table name under which its changes reach the page */
  readonly name: string
  readonly collection: string
  readonly prefix: string
  readonly fields: Fields
  readonly load: 'first' | 'history' | 'onDemand'
  readonly deletion: 'remove' | 'mark'
  readonly onRestore: RestoreRule
  readonly keptOnRestore: readonly string[]
  readonly postVersion: number
  readonly randomKeys: boolean
  readonly time?: string
  readonly indexes: Record<Index, (doc: never) => readonly string[]>
  readonly lookups: readonly (readonly string[])[]
  /** the family's order, with the key deciding ties */
  compare(a: Doc<V>, b: Doc<V>): number
  post?(doc: Doc<V>, post: Post): void
  tells?(doc: Doc<V>, tx: Tx): Telling
  tellsCost?(doc: Doc<V>, tx: Tx): Telling
  has(doc: Pick<StoredDoc, 'collection' | 'uid'>): boolean
  read(doc: StoredDoc): Doc<V>
  /** A document that is not stored, such as the one with which a form begins: what is not given has its default. */
  make(values?: { readonly [K in keyof V]?: unknown }, uid?: string): Doc<V>
  /** A write of only the given fields; they are merged into what is stored. Without a uid it makes a new document. */
  write(values: Partial<V>, uid?: string): DocWrite
  /** A key for a new document. A form makes it when it opens, so that a double press saves one document. */
  newId(): string
  /** the key of the document that belongs to something else, such as a day or a product */
  keyOf(owner: string): string
}

export function docFamily<F extends Fields, Index extends string = never>(
  collection: DocCollection,
  prefix: string,
  fields: F,
  options: DocOptions<NoInfer<ValuesOf<F>>, Index> = {},
): DocFamily<ValuesOf<F>, Index> {
  const { tag, time, post, tells, tellsCost, order = oldestFirst('updatedAt') } = options
  const { load = 'first', deletion = 'remove', keptOnRestore = [], postVersion = 1, randomKeys = false } = options
  const { onRestore = defaultRestoreRule(collection, prefix, post !== undefined), lookups = [] } = options
  const singleKey = isSingleKey(prefix) ? prefix : undefined
  const readValues = fieldsReader(fields, ['uid', 'updatedAt'])
  const read = ({ uid, updatedAt, data }: Omit<StoredDoc, 'collection'>) => {
    const doc = readValues(time && !(time in data) ? { ...data, [time]: updatedAt } : data) as Doc<ValuesOf<F>>
    doc.uid = uid
    doc.updatedAt = updatedAt
    return doc
  }
  return {
    name: `${docsTable(collection)}/${prefix}`,
    ...{ collection, prefix, fields, time, randomKeys, load, deletion, onRestore, keptOnRestore },
    ...{ post, postVersion, tells, tellsCost },
    indexes: options.indexes ?? ({} as Record<Index, never>),
    lookups: lookups.map((lookup) => [lookup].flat() as string[]),
    compare: (a, b) => order(a, b) || compareValues(a.uid, b.uid),
    has: ({ collection: name, uid }) =>
      name === collection &&
      (singleKey ? uid === singleKey : uid.startsWith(prefix) && !(randomKeys && uid.includes('_'))),
    read,
    make: (values = {}, uid = '') => read({ uid, updatedAt: 0, data: values }),
    write: (values, uid) => ({
      collection,
      prefix,
      uid: uid || singleKey,
      data: { ...values, ...(tag && { k: tag }) },
    }),
    newId: () => singleKey ?? timedKey(prefix, systemSource.now(), systemSource.newUid()),
    keyOf: (owner) => prefix + owner,
  }
}

export const isSingleKey = (prefix: string): boolean => prefix !== '' && !prefix.endsWith('_')

/** What stands before the names of all families of a collection. */
export const docsTable = (collection: string): string => `docs/${collection}`

/** A document that is marked as deleted stays stored, but no list and no sum has it. */
export const isLive = (doc: StoredDoc): boolean => doc.data.deleted !== true

type Order<K extends string> = (a: Record<K, number | string>, b: Record<K, number | string>) => number

const compareValues = (a: number | string, b: number | string) => (a < b ? -1 : a > b ? 1 : 0)

/** Rising by the first field, then by the next. */
export function oldestFirst<K extends string>(...fields: K[]): Order<K> {
  return (a, b) => {
    for (const field of fields) if (a[field] !== b[field]) return compareValues(a[field], b[field])
    return 0
  }
}

/** Falling by the first field, then by the next; of equal documents the one made later comes first. */
export function newestFirst<K extends string>(...fields: K[]): Order<K | 'uid'> {
  const rising = oldestFirst<K | 'uid'>(...fields, 'uid')
  return (a, b) => rising(b, a)
}

/** By a text, whatever its letter case. */
export const alphabetical =
  <K extends string>(field: K) =>
  (a: Record<K, string>, b: Record<K, string>): number =>
    compareValues(a[field].toLowerCase(), b[field].toLowerCase())

/** Those of the values that differ from `before`, lists and objects by their content: all that an edit may write. */
export function changedValues<V extends object>(before: NoInfer<V>, values: V): Partial<V> {
  const differs = ([key, value]: [string, unknown]) => JSON.stringify(value) !== JSON.stringify(before[key as keyof V])
  return Object.fromEntries(Object.entries(values).filter(differs)) as Partial<V>
}
