import { kindCollections } from '../../kinds.ts'

/** Records that every kind of shop has; each has a table of its own on a device. */
export const generalCollections = [
  'products',
  'sales',
  'sale_items',
  'customers',
  'suppliers',
  'expenses',
  'rentals',
] as const

/** The collections of stored documents: those of the main shell, then each kind's own. */
export const docCollections = [
  ...(['profile', 'ep_accounts', 'ep_tx', 'repairs', 'imei', 'offers', 'variants'] as const),
  ...kindCollections,
]

/** Everything that is synced, in the order in which answers carry it: a record comes after those it refers to. */
export const collections = [...generalCollections, ...docCollections] as const

export type DocCollection = (typeof docCollections)[number]
export type Collection = (typeof collections)[number]

const known: ReadonlySet<unknown> = new Set(collections)
const knownDocs: ReadonlySet<unknown> = new Set(docCollections)
export const isCollection = (name: unknown): name is Collection => known.has(name)
export const isDocCollection = (name: unknown): name is DocCollection => knownDocs.has(name)

/** Receivers refuse every other key. */
export const isDocumentId = (id: unknown): id is string =>
  typeof id === 'string' && id.length > 0 && id.length <= 200 && !/[/\\\0]/.test(id)

export type Fields = Record<string, unknown>

/**
 * By key, the values from which an edit goes on. A receiver that has another one by then leaves the document alone: what
 * one person has already moved on, another one's late press does not take back.
 */
export type OnlyFrom = Record<string, readonly string[]>

/** A document marked deleted without a time counts as removed. One with a time is kept for a recycle bin. */
export const isRemoved = (data: Fields): boolean =>
  data.deleted === true && (data.deletedAt ?? data.deleted_at ?? null) === null
