import { errorText } from '#core/formats/texts.ts'
import { fetchDoc, useFetched } from '#core/shop/useDocs.ts'
import { pickPhoto } from '#kit/files/pickPhoto.ts'
import { pictureId, pictures } from '../posting/pictures.ts'

// The agency keeps its pictures as plain base64; `photoSource` makes one ready for drawing.

/** A picture from the gallery or the camera, its longer side at most `side` pixels. */
export async function pickPhotoBase64(side: number, camera = false): Promise<string | undefined> {
  const problem = (error: unknown) => `Camera/image error: ${errorText(error)}`
  return (await pickPhoto({ side, camera, quality: 72, problem }))?.url.split(',')[1]
}

/** Empty for none. Browsers go by a picture's bytes, so one that is no JPEG is drawn too. */
export const photoSource = (base64 = ''): string => base64 && `data:image/jpeg;base64,${base64}`

/** Empty when the record has none in this slot, and while it is being read. */
export function useRecordPhoto(owner: string | undefined, slot: string): string {
  const id = owner && pictureId(owner, slot)
  return useFetched(pictures, id, async (shop) => (await fetchDoc(shop, pictures, id ?? ''))?.b64) ?? ''
}
