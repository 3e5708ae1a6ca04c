import type { ImeiRecord } from '#core/serials/imeiRecord.ts'
import { useShop } from '#core/shop/useShop.ts'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { numberFieldText, numberIn } from '#kit/formats/typedNumber.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { ToggleChips } from '../forms/fields.tsx'
import { PhotoSlotGrid } from '../forms/photos.tsx'
import { mobileFeatures } from '../settings/mobileSettings.ts'
import type { Photos } from '../stock/imeiTags.ts'

/** What is noted about a used phone and its seller, as it is typed. */
interface UsedPhoneDetails {
  sFather: string
  sAddress: string
  battery: string
  withItems: string[]
  /** only the slots that were changed in the form */
  photos: Photos
}

export const usedPhoneDetails = (unit?: ImeiRecord): UsedPhoneDetails => ({
  sFather: unit?.sFather ?? '',
  sAddress: unit?.sAddress ?? '',
  battery: numberFieldText(unit?.battery ?? 0),
  withItems: unit?.withItems ?? [],
  photos: {},
})

/** The details as a unit stores them. */
export const storedDetails = ({ sFather, sAddress, battery, withItems, photos }: UsedPhoneDetails) => ({
  sFather: sFather.trim(),
  sAddress: sAddress.trim(),
  battery: numberIn(battery),
  withItems,
  photos,
})

export const phoneSlots = ['phone1', 'phone2']
const usedSlots = [...phoneSlots, 'cnic1', 'cnic2', 'seller']
const items = ['Box', 'Charger', 'Cable', 'Handsfree', 'Bill / raseed']

interface Props {
  values: UsedPhoneDetails
  set: (change: Partial<UsedPhoneDetails>) => void
  /** bought from a person; of a supplier's phone only photos are kept */
  used: boolean
  unitUid?: string
}

export function UsedPhoneDetailsForm({ values, set, used, unitUid }: Props) {
  const features = useShop(mobileFeatures)
  if (!features.on) return null
  return (
    <>
      {used && (
        <>
          <Panes>
            <TextField
              label="Walid ka naam"
              isPrivate
              value={values.sFather}
              onChange={(sFather) => set({ sFather })}
            />
            <NumberField
              max={100}
              label="Battery health %"
              value={values.battery}
              onChange={(battery) => set({ battery })}
            />
          </Panes>
          <TextField
            label="Pata (address)"
            isPrivate
            value={values.sAddress}
            onChange={(sAddress) => set({ sAddress })}
          />
          <ToggleChips
            label="Saath kya aaya"
            items={items}
            value={values.withItems}
            onChange={(withItems) => set({ withItems })}
          />
        </>
      )}
      {features.photos && (
        <>
          <Text size="label">{used ? 'Photos (mobile + CNIC + bechne wala)' : 'Photos'}</Text>
          <PhotoSlotGrid
            slots={used ? usedSlots : phoneSlots}
            owner={unitUid}
            changed={values.photos}
            onChange={(photos) => set({ photos })}
          />
        </>
      )}
    </>
  )
}
