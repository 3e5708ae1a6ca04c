import { accepted } from '#core/database/refusal.ts'
import { dotted } from '#core/formats/texts.ts'
import { useFetched } from '#core/shop/useDocs.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { pickPhoto } from '#kit/files/pickPhoto.ts'
import { dateText, shortDate } from '#kit/formats/dateText.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { openSheet } from '#kit/overlays/openSheet.tsx'
import { Thumbnail } from '#kit/pictures/Thumbnail.tsx'
import { ZoomPhoto } from '#kit/pictures/ZoomPhoto.tsx'
import { type PharmacyStore, pharmacyCalls } from '../kind.ts'
import { usePharmacy } from '../usePharmacy.ts'
import { type PrescriptionPhoto, photos } from './photo.ts'

export async function pickPrescriptionPhoto(): Promise<string | undefined> {
  return (await pickPhoto({ side: 1000, quality: 70, problem: () => 'Ye photo nahi chal saki' }))?.url
}

export async function savePrescriptionPhoto(books: PharmacyStore, owner: string): Promise<void> {
  const image = await pickPrescriptionPhoto()
  if (!image) return
  accepted(await pharmacyCalls(books).addPhoto({ owner, image, caption: books.customers.get(owner)?.doctor ?? '' }))
  notice('Parchi save ho gayi')
}

/** The photos of a customer or of a distributor's bill; they are read only while they are shown. */
export const usePhotos = (owner: string): PrescriptionPhoto[] =>
  useFetched(photos, owner, (shop) => pharmacyCalls({ shop }).photosOf(owner)) ?? []

export function PhotoRow({ shown }: { shown: readonly PrescriptionPhoto[] }) {
  const books = usePharmacy()
  return (
    <Stack row wrap gap={8}>
      {shown.map((photo) => (
        <Thumbnail
          large
          key={photo.uid}
          source={photo.image}
          label={shortDate(photo.date)}
          onOpen={() => showPhoto(books, photo)}
        />
      ))}
    </Stack>
  )
}

function showPhoto(books: PharmacyStore, { uid, image, date, caption }: PrescriptionPhoto): Promise<unknown> {
  async function remove(close: () => void): Promise<void> {
    if (!(await confirmDelete({ title: 'Photo delete?', text: 'Ye parchi hata dein?' }))) return
    accepted(await pharmacyCalls(books).deletePhoto(uid))
    close()
  }
  return openSheet({
    title: dotted(dateText(date), caption),
    width: 860,
    content: () => <ZoomPhoto source={image} label="Parchi" />,
    foot: (close) => (
      <>
        <Button kind="danger" icon="delete" label="Delete" onPress={() => remove(close)} />
        <Button label="Band karein" autoFocus onPress={() => close()} />
      </>
    ),
  })
}
