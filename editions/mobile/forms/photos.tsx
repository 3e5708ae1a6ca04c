import { imeiTagLabels, imeiTags } from '#core/serials/imeiRecord.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useFetched } from '#core/shop/useDocs.ts'
import { PhotoField } from '#kit/fields/PhotoField.tsx'
import { pickPhoto } from '#kit/files/pickPhoto.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { openSheet } from '#kit/overlays/openSheet.tsx'
import { Photo } from '#kit/pictures/Photo.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { mobileCalls } from '../phoneShop.ts'
import type { Photos } from '../stock/imeiTags.ts'

const noPhotos: Photos = {}

/** The stored photos of a unit or a repair job. They are read only while a screen shows them. */
export const useStoredPhotos = (ref: string | undefined): Photos => useFetched(imeiTags, ref, readPhotos) ?? noPhotos

/** In the order of the slots. */
export async function readPhotos(shop: ShopController, ref: string): Promise<Photos> {
  const slots = Object.keys(imeiTagLabels)
  const tags = (await mobileCalls(shop).imeiTagsOf(ref)).toSorted((a, b) => slots.indexOf(a.tag) - slots.indexOf(b.tag))
  return Object.fromEntries(tags.map(({ tag, data }) => [tag, data]))
}

export const photoLabel = (slot: string): string => imeiTagLabels[slot] ?? slot

const pickPhotoDataUrl = async () =>
  (await pickPhoto({ side: 1200, quality: 75, problem: () => 'Ye photo nahi chal saki' }))?.url

const showPhotoViewer = (label: string, photo: string) =>
  openSheet({ title: label, width: 720, content: () => <Photo source={photo} label={label} fit="contain" /> })

interface Props {
  slots: readonly string[]
  /** the unit or job whose stored photos are shown */
  owner?: string
  /** the slots that the user has filled or emptied since */
  changed?: Photos
  /** without it the photos can only be looked at */
  onChange?: (changed: Photos) => void
}

export function PhotoSlotGrid({ slots, owner, changed, onChange }: Props) {
  const photos = { ...useStoredPhotos(owner), ...changed }
  return (
    <Stack row wrap align="flex-start">
      {slots.map((slot) => (
        <Stack key={slot} gap={4} align="center">
          <PhotoField
            label={photoLabel(slot)}
            value={photos[slot] ?? ''}
            pick={pickPhotoDataUrl}
            onChange={onChange && ((photo) => onChange({ ...changed, [slot]: photo }))}
            onOpen={() => showPhotoViewer(photoLabel(slot), photos[slot])}
          />
          <Text size="label">{photoLabel(slot)}</Text>
        </Stack>
      ))}
    </Stack>
  )
}
