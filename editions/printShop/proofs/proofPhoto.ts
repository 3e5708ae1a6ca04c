import { type DocOf, docFamily, oldestFirst } from '#core/database/documents/docFamily.ts'
import { liveDoc } from '#core/database/documents/documents.ts'
import { createDoc } from '#core/database/documents/familyDocs.ts'
import { talliesOf } from '#core/database/documents/tallies.ts'
import { looseInteger, looseText, strictFlag } from '#core/database/field.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { orders } from '../orders/order.ts'
import { deletedMeanwhile } from '../records.ts'

/** A tally per photo under `<order>/<photo>`: it finds an order's photos without reading any other. */
const photoIndex = 'xk.proofs'

/** Each photo is a document of its own, read only when its order is shown. */
export const proofPhotos = docFamily(
  'xk_log',
  'img_',
  {
    ord: looseText(),
    // Photos also come from other devices and from files, and must never make the page fetch an address.
    data: {
      read: (value: unknown) =>
        typeof value === 'string' && /^data:image\/(jpeg|png);base64,/.test(value) ? value : '',
    },
    label: looseText(),
    /** the customer has approved it */
    ok: strictFlag(),
    at: looseInteger(),
  },
  {
    tag: 'img',
    load: 'onDemand',
    order: oldestFirst('at'),
    post: ({ ord, uid }, post) => post(photoIndex, `${ord}/${uid}`, 1),
  },
)

export type PrintProofPhoto = DocOf<typeof proofPhotos>

export function proofPhotosOf(tx: Tx, order: string): PrintProofPhoto[] {
  return [...talliesOf(tx, photoIndex, `${order}/`).keys()]
    .flatMap((key) => liveDoc(tx, proofPhotos, key.slice(key.indexOf('/') + 1)) ?? [])
    .sort(proofPhotos.compare)
}

export function addProofPhoto(tx: Tx, ord: string, data: string): string {
  if (!liveDoc(tx, orders, ord)) refuse(deletedMeanwhile)
  const label = `v${proofPhotosOf(tx, ord).length + 1}`
  return createDoc(tx, proofPhotos, { ord, data, label, ok: false, at: tx.now }).uid
}
