import { type DocOf, docFamily, newestFirst } from '#core/database/documents/docFamily.ts'
import { createDoc, liveDocs, removeDoc } from '#core/database/documents/familyDocs.ts'
import { looseInteger, looseText } from '#core/database/field.ts'
import type { Tx } from '#core/database/Tx.ts'

const photoFields = {
  /** a customer's id, or `purchaseOwner` of a distributor's bill */
  owner: looseText(),
  image: looseText(),
  caption: looseText(),
  date: looseInteger(),
}

/** Prescriptions and distributors' bills. A key begins with its owner, whose photos are found without reading others. */
export const photos = docFamily('md_log', 'photo_', photoFields, {
  tag: 'photo',
  load: 'onDemand',
  order: newestFirst('date'),
})

export type PrescriptionPhoto = DocOf<typeof photos>

export const purchaseOwner = (purchase: string): string => `pur:${purchase}`

export function addPhoto(tx: Tx, photo: Pick<PrescriptionPhoto, 'owner' | 'image' | 'caption'>): void {
  createDoc(tx, photos, { ...photo, date: tx.now }, tx.newDocId(photos.keyOf(`${photo.owner}_`)))
}

export function deletePhoto(tx: Tx, uid: string): void {
  removeDoc(tx, photos, uid)
}

const mostShown = 12

/** The newest ones. */
export const photosOf = (tx: Tx, owner: string): PrescriptionPhoto[] =>
  liveDocs(tx, photos, `${owner}_`)
    .filter((photo) => photo.owner === owner)
    .slice(0, mostShown)
