import { deleteDoc, upsertDoc } from '#core/database/documents/documents.ts'
import type { Tx } from '#core/database/Tx.ts'
import { type ImeiTag, imeiTags } from '#core/serials/imeiRecord.ts'

/** Data URLs by their slots. */
export type Photos = Readonly<Record<string, string>>

/** A slot has one photo, so its place is its key: no other photo needs to be read to find it. */
const keyOf = (ref: string, tag: string) => `mph_${ref}_${tag}`

/** The photos of a unit or a repair job. */
export const imeiTagsOf = (tx: Tx, ref: string): ImeiTag[] => tx.listDocs('imei', keyOf(ref, '')).map(imeiTags.read)

/** Stores photos by their slots; an empty one is removed, and slots that are not named stay as they are. */
export function saveImeiTags(tx: Tx, ref: string, photos: Photos): void {
  for (const [tag, data] of Object.entries(photos)) {
    const uid = keyOf(ref, tag)
    const stored = tx.getDoc('imei', uid)
    if (data && data !== stored?.data.data)
      upsertDoc(tx, imeiTags.write({ kind: 'mph', ref, tag, data, at: tx.now }, uid))
    if (!data && stored) deleteDoc(tx, 'imei', uid)
  }
}

export function deleteImeiTags(tx: Tx, ref: string): void {
  for (const photo of imeiTagsOf(tx, ref)) deleteDoc(tx, 'imei', photo.uid)
}
