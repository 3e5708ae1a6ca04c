import { docFamily } from '#core/database/documents/docFamily.ts'
import { deleteDoc, upsertDoc } from '#core/database/documents/documents.ts'
import { looseText } from '#core/database/field.ts'
import type { Batch } from './batch.ts'

/** The pictures of records, one for each record and slot. No list holds them: a screen fetches the one it shows. */
export const pictures = docFamily(
  'jd_log',
  'img_',
  { owner: looseText(), kind: looseText(), b64: looseText() },
  { tag: 'img', load: 'onDemand' },
)

export const pictureId = (owner: string, slot: string): string => pictures.keyOf(`${owner}.${slot}`)

/** Stores a record's picture, as base64; an empty text removes it, and none leaves it as it is. */
export function saveRecordPhoto({ tx }: Batch, owner: string, slot: string, b64: string | undefined): void {
  const id = pictureId(owner, slot)
  if (b64) upsertDoc(tx, pictures.write({ owner, kind: slot, b64 }, id))
  else if (b64 === '' && tx.getDoc(pictures.collection, id)) deleteDoc(tx, pictures.collection, id)
}
