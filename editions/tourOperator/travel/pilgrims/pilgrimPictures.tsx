/*
 * Shows and collects the pictures of a pilgrim: a portrait and a fixed set of papers, each under
 * its own slot. Lists read the stored pictures through useRecordPhoto. In the form, a newly taken
 * picture goes to the form's owner through onTake and comes back in taken, where it covers the
 * stored one. Nothing here writes to the database; saveMutamer stores the photos by slot.
 */
import { Button } from '#kit/buttons/Button.tsx'
import { PhotoField } from '#kit/fields/PhotoField.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { openSheet } from '#kit/overlays/openSheet.tsx'
import { Avatar } from '#kit/pictures/Avatar.tsx'
import { Photo } from '#kit/pictures/Photo.tsx'
import { ZoomPhoto } from '#kit/pictures/ZoomPhoto.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { RowActions } from '../../access/listParts.tsx'
import { photoSource, pickPhotoBase64, useRecordPhoto } from '../../papers/photos.ts'
import type { Pilgrim } from './pilgrim.ts'

/**
 * Slot names are the keys under which pictures are stored and read, so a renamed slot would no
 * longer find its earlier pictures.
 */
export const passportSlot = 'pp'
const portraitSlot = 'photo'

/**
 * Drives both the buttons in the list and the tiles in the form, so a paper added here appears in
 * both. The portrait is left out because it has a field of its own.
 */
const papers = [
  { slot: passportSlot, label: 'Passport Copy', icon: 'passport' },
  { slot: 'cnic', label: 'CNIC / ID Card', icon: 'card' },
  { slot: 'other', label: 'Other Documents', icon: 'note' },
]

type Paper = (typeof papers)[number]

/** The small print of a paper has to stay readable. */
const pickFor = (slot: string, camera: boolean) => pickPhotoBase64(slot === portraitSlot ? 480 : 1400, camera)

const showPicture = (title: string, picture: string) =>
  openSheet({ title, width: 720, content: () => <ZoomPhoto source={photoSource(picture)} label={title} /> })

/**
 * Shows an avatar made from the name where there is no portrait to show.
 */
export function PilgrimPortrait({ pilgrim: { uid, name } }: { pilgrim: Pilgrim }) {
  const source = photoSource(useRecordPhoto(uid, portraitSlot))
  return <Photo source={source} size={36} fallback={<Avatar name={name} />} />
}

/** A button for each paper that is stored. */
export const PaperButtons = ({ owner }: { owner: string }) =>
  papers.map((paper) => <PaperButton key={paper.slot} owner={owner} {...paper} />)

/**
 * A component of its own for each paper, so that each can call the picture hook. Without a stored
 * picture it shows nothing.
 */
function PaperButton({ owner, slot, label, icon }: Paper & { owner: string }) {
  const picture = useRecordPhoto(owner, slot)
  return picture && <RowActions actions={[{ label, icon, run: () => showPicture(label, picture) }]} />
}

/** The pictures of a pilgrim's form. */
export interface FormPictures {
  /** none for a new pilgrim */
  owner?: string
  /** by slot: those taken in the form, and an empty text for one that was removed */
  taken: Record<string, string | undefined>
  /**
   * The owner of the form has to put the picture into taken under this slot, or the fields go on
   * showing the old one.
   */
  onTake: (slot: string, picture: string) => void
}

/**
 * Without a picture, onTake is not called: an empty text would mean that the stored picture is to
 * be removed.
 */
export async function takePicture({ onTake }: FormPictures, slot: string, camera: boolean): Promise<void> {
  const picture = await pickFor(slot, camera)
  if (picture) onTake(slot, picture)
}

/**
 * Uses ?? because an empty text in taken must win. With a stored picture, a taken '' shows none,
 * while a slot missing from taken shows the stored one.
 */
function usePicture({ owner, taken }: FormPictures, slot: string): string {
  const stored = useRecordPhoto(owner, slot)
  return taken[slot] ?? stored
}

/**
 * The field itself picks from files and reports through onChange, which may also pass an empty
 * text on. The two buttons go through takePicture, which passes on real pictures only.
 */
export function PortraitField({ pictures }: { pictures: FormPictures }) {
  const picture = usePicture(pictures, portraitSlot)
  // Gives a handler for each button: false for upload, true for the camera.
  const take = (camera: boolean) => () => takePicture(pictures, portraitSlot, camera)
  return (
    <Stack row align="center">
      <PhotoField
        label={picture ? 'Photo' : 'No photo'}
        value={photoSource(picture)}
        pick={() => pickFor(portraitSlot, false)}
        onChange={(picked) => pictures.onTake(portraitSlot, picked)}
      />
      <Stack gap={8}>
        <Button size="small" enter="skip" icon="upload" label="Upload Image" onPress={take(false)} />
        <Button size="small" enter="skip" icon="photo" label="Take Photo" onPress={take(true)} />
      </Stack>
    </Stack>
  )
}

export const PaperFields = ({ pictures }: { pictures: FormPictures }) => (
  <>
    <Text size="heading">Photo & Document Attachments</Text>
    <Panes>
      {papers.map((paper) => (
        <PaperTile key={paper.slot} pictures={pictures} {...paper} />
      ))}
    </Panes>
  </>
)

/**
 * Status and View go by the picture in the form, so one just taken counts as attached and can be
 * viewed before the form is saved. A new picture replaces the one shown; the tile has no link to
 * remove it.
 */
function PaperTile({ pictures, slot, label }: Paper & { pictures: FormPictures }) {
  const picture = usePicture(pictures, slot)
  const link = (text: string, run: () => unknown) => <Button kind="link" enter="skip" label={text} onPress={run} />
  return (
    <Card>
      <Stack gap={8} align="flex-start">
        <Text size="name">{label}</Text>
        <Pill tone={picture ? 'success' : 'neutral'}>{picture ? 'Attached' : 'Not attached'}</Pill>
        <Stack row wrap gap={8}>
          {link('Upload', () => takePicture(pictures, slot, false))}
          {link('Scan', () => takePicture(pictures, slot, true))}
          {picture && link('View', () => showPicture(label, picture))}
        </Stack>
      </Stack>
    </Card>
  )
}
