/*
 * Shows an order's proof photos and lets the user add, approve and delete them. A picked file is
 * compressed in a worker, turned into a data URL and stored as a document of its own. The list is
 * fetched per order through useProofPhotos, and a tap on a photo opens a sheet whose answer
 * decides what is changed.
 */
import { accepted } from '#core/database/refusal.ts'
import { errorText } from '#core/formats/texts.ts'
import { useFetched } from '#core/shop/useDocs.ts'
import { runInWorker } from '#documents/background/runInWorker.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { pickFile } from '#kit/files/pickFile.ts'
import { dataUrl } from '#kit/files/pickPhoto.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { openSheet } from '#kit/overlays/openSheet.tsx'
import { Photo } from '#kit/pictures/Photo.tsx'
import { Thumbnail } from '#kit/pictures/Thumbnail.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { PrintKhata } from '../khata/PrintKhata.ts'
import { deleteRecord } from '../recordForms.ts'
import { type PrintProofPhoto, proofPhotos } from './proofPhoto.ts'

interface Props {
  khata: PrintKhata
  /** the order's uid */
  order: string
}

/** The design proofs of an order. They are read from the database only while this is shown. */
export function ProofPhotos({ khata, order }: Props) {
  const photos = useProofPhotos(order)
  // One approved photo is enough to mark the whole order, even if newer proofs are still open.
  const isApproved = photos.some(({ ok }) => ok)
  return (
    <SectionCard
      title="Design / proof photos"
      trailing={
        isApproved && (
          <Pill tone="success" icon="check">
            Customer OK
          </Pill>
        )
      }
    >
      <Stack row wrap gap={8}>
        {photos.map((photo) => (
          <Thumbnail
            key={photo.uid}
            source={photo.data}
            label={photo.ok ? `${photo.label} ✓` : photo.label}
            approved={photo.ok}
            onOpen={() => showProofPhoto(khata, photo)}
          />
        ))}
        <Thumbnail label="Photo add" onOpen={() => pickProofPhoto(khata, order)} />
      </Stack>
    </SectionCard>
  )
}

/**
 * Until the fetch has a result the list is empty, so the card at first shows just the tile for
 * adding.
 */
const useProofPhotos = (order: string): PrintProofPhoto[] =>
  useFetched(proofPhotos, order, (shop) => new PrintKhata(shop).db.proofPhotosOf(order)) ?? []

async function pickProofPhoto({ db }: PrintKhata, order: string): Promise<void> {
  const file = await pickFile('image/*')
  if (!file) return
  try {
    // The URL is written out inside new Worker because bundlers find the worker's file by this
    // pattern; moved into a variable, it may not be bundled.
    const openWorker = () => new Worker(new URL('./proof.worker.ts', import.meta.url), { type: 'module' })
    const jpeg = await runInWorker('Photo tayyar ho rahi hai', openWorker, file)
    // No result ends quietly, while a result of zero bytes is the worker's sign that the file is
    // no picture, which the user is told.
    if (!jpeg) return
    if (jpeg.byteLength === 0) return notice('Ye photo nahi chal saki', true)
    // The blob is typed as JPEG because the data field reads back as empty unless the text starts
    // as a base64 JPEG or PNG data URL.
    accepted(await db.addProofPhoto(order, await dataUrl(new Blob([jpeg], { type: 'image/jpeg' }))))
    // Bytes are shown as whole kilobytes: 153,600 / 1024 gives 150 KB.
    notice(`Photo add ho gayi (${Math.round(jpeg.byteLength / 1024)} KB)`)
  } catch (error) {
    notice(`Photo error: ${errorText(error)}`, true)
  }
}

async function showProofPhoto(khata: PrintKhata, { uid, label, data, ok }: PrintProofPhoto): Promise<void> {
  // The sheet only reports the choice, and the changes run after it has closed. Closing it with
  // "Band" gives no value, so neither branch below runs.
  const chosen = await openSheet<'turn' | 'delete'>({
    title: `Proof ${label}`,
    width: 720,
    content: () => <Photo source={data} label={`Proof ${label}`} fit="contain" fallback="Ye photo nahi chal saki" />,
    foot: (close) => (
      <>
        <Button kind="danger" label="Delete" onPress={() => close('delete')} />
        <Button kind="quiet" label="Band" autoFocus onPress={() => close()} />
        <Button kind="primary" label={ok ? 'OK hata dein' : 'Customer ne OK kiya'} onPress={() => close('turn')} />
      </>
    ),
  })
  // The new value is the opposite of the one shown when the sheet opened, so the result matches
  // the button's label even if the record changed in the meantime.
  if (chosen === 'turn') accepted(await khata.db.changeRecord(proofPhotos.name, uid, { ok: !ok }))
  if (chosen === 'delete')
    await deleteRecord(khata, proofPhotos, uid, { title: 'Photo delete?', text: 'Ye photo hata di jaye gi.' })
}
