import { type DataMap, type Fields, readFields, type ValuesOf } from '../field.ts'

/** A document as stored: a JSON object in a named collection. */
export interface StoredDoc {
  collection: string
  uid: string
  updatedAt: number
  data: DataMap
}

/** One write of a batch; without a uid the document gets a new one. */
export interface DocWrite {
  collection: string
  data: DataMap
  uid?: string
}

export type DocOf<F> = F extends DocFamily<infer V> ? V & { uid: string; updatedAt: number } : never

/** Documents of one kind: those of a collection whose keys begin with the family's prefix. */
export interface DocFamily<V = unknown> {
  readonly collection: string
  readonly prefix: string
  readonly fields: Fields
  /** kept out of the page's memory (big pictures) and read when a screen asks */
  readonly onDemand: boolean
  has(doc: Pick<StoredDoc, 'collection' | 'uid'>): boolean
  read(doc: StoredDoc): V & { uid: string; updatedAt: number }
  /** a write of this family, with only the given fields; they are merged into what is stored */
  write(values: Partial<V>, uid?: string): DocWrite
}

interface DocOptions<F extends Fields> {
  /** big pictures: kept out of the page's memory */
  onDemand?: boolean
  /** keys without an underscore only: the collection's other families and fixed documents have one */
  randomKeys?: boolean
  /** the field that takes the time of the last write when it was never stored */
  time?: string & keyof F
}

export const onDemandFamilies: DocFamily<unknown>[] = []

/** Whether a document stays out of the page's memory until a screen asks for it. */
export const isOnDemand = (doc: Pick<StoredDoc, 'collection' | 'uid'>): boolean =>
  onDemandFamilies.some((family) => family.has(doc))

export function docFamily<F extends Fields>(
  collection: string,
  prefix: string,
  fields: F,
  options: DocOptions<F> = {},
): DocFamily<ValuesOf<F>> {
  const family: DocFamily<ValuesOf<F>> = {
    collection,
    prefix,
    fields,
    onDemand: options.onDemand ?? false,
    has: (doc) =>
      doc.collection === collection && doc.uid.startsWith(prefix) && !(options.randomKeys && doc.uid.includes('_')),
    read: (doc) => {
      const data =
        options.time && !(options.time in doc.data) ? { ...doc.data, [options.time]: doc.updatedAt } : doc.data
      return { ...readFields(fields, data), uid: doc.uid, updatedAt: doc.updatedAt }
    },
    write: (values, uid) => ({ collection, data: { ...values }, uid }),
  }
  if (family.onDemand) onDemandFamilies.push(family)
  return family
}

/** Deleted documents that carry a time stay stored for the kinds that show them; readers skip them. */
export const isLive = (doc: StoredDoc): boolean => doc.data.deleted !== true
