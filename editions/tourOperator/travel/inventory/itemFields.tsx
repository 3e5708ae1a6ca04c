/*
 * Turns an item into the text that form fields edit and back into values to save, and supplies the
 * inputs that two dialogs share. The typed values belong to the calling dialog: each input reads
 * them from its props and reports a change through the set function. Nothing is stored from here,
 * so checks on names, rates and stock are left to the save operation.
 */
import { Button } from '#kit/buttons/Button.tsx'
import { textChoices } from '#kit/buttons/Chips.tsx'
import { Segmented } from '#kit/buttons/Segmented.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { numberFieldText, numberIn } from '#kit/formats/typedNumber.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { pickPhotoBase64 } from '../../papers/photos.ts'
import { type InventoryItem, inventoryItems } from './item.ts'
import { ItemThumbnail } from './itemParts.tsx'

// What the buy dialog and the item dialog have in common.

const categories = ['SIM Card', 'Vaccine Card', 'Ihram', 'Bags', 'Zamzam & Dates', 'Books', 'Documents', 'Other']
const units = ['pcs', 'set', 'pair', 'box', 'pack', 'kg', 'litre', 'dozen']

/** The fields as they begin. The buy rate stays empty for a user who may not see costs. */
export function typedItem(stored: InventoryItem | undefined, showsCost: boolean) {
  // A new item starts with a low-stock alert of 5, and its other fields take their defaults, such
  // as the unit 'pcs'.
  const item = stored ?? inventoryItems.make({ low_alert: 5 })
  const { name, kind, category, unit, photo } = item
  return {
    ...{ name, kind, category, unit, photo },
    buyRate: showsCost ? numberFieldText(item.buy_rate) : '',
    saleRate: numberFieldText(item.sale_rate),
    lowAlert: String(item.low_alert),
  }
}

type TypedItem = ReturnType<typeof typedItem>

/**
 * The way back from typedItem, with the three number texts read by numberIn. The sku, barcode,
 * supplier and average cost are not among the keys, so saving these values leaves the stored ones
 * alone.
 */
export const itemValuesOf = ({ name, kind, category, unit, photo, buyRate, saleRate, lowAlert }: TypedItem) => ({
  name,
  kind,
  category,
  unit,
  photo,
  buy_rate: numberIn(buyRate),
  sale_rate: numberIn(saleRate),
  low_alert: numberIn(lowAlert),
})

/**
 * A change names just the keys it alters, so one input cannot overwrite what was typed in another.
 */
interface Props {
  values: TypedItem
  set: (change: Partial<TypedItem>) => void
}

/** The photo is stored in the item, which every device keeps in memory. */
const longestPhoto = 260_000

/**
 * The limit counts base64 characters, four for every three bytes, so 260,000 characters hold about
 * 195,000 bytes of picture. A longer photo brings a notice and leaves the earlier one in place; a
 * pick without a result changes nothing.
 */
export function ItemPhotoPicker({ values, set }: Props) {
  async function pick(camera: boolean) {
    const photo = await pickPhotoBase64(480, camera)
    if (photo && photo.length > longestPhoto) notice('Photo bohat bari hai — chhoti photo lein.', true)
    else if (photo) set({ photo })
  }
  const small = { size: 'small', enter: 'skip' } as const
  return (
    <Stack row>
      <ItemThumbnail item={values} size={88} />
      <Stack gap={8} grow>
        <TwoLineText
          title="Item ki photo"
          sub="Camera se kheenchein ya gallery se lagayein — POS aur stock list mein yehi dikhegi"
          wrapsSub
        />
        <Stack row gap={8} wrap>
          <Button {...small} label="Camera" icon="photo" onPress={() => pick(true)} />
          <Button {...small} label="Gallery" icon="upload" onPress={() => pick(false)} />
          {values.photo && <Button {...small} label="Hatao" kind="quiet" onPress={() => set({ photo: '' })} />}
        </Stack>
      </Stack>
    </Stack>
  )
}

/**
 * This changes the typed kind only. Whether stored goods may become a service is decided on
 * saving, where stock on hand forbids it.
 */
export const KindToggle = ({ values, set }: Props) => (
  <Stack justify="end">
    <Segmented<typeof values.kind>
      label="Qism"
      wide
      tall
      choices={[
        { value: 'stock', label: 'Stock item' },
        { value: 'service', label: 'Service' },
      ]}
      value={values.kind}
      onChange={(kind) => set({ kind })}
    />
  </Stack>
)

/** The usual ones, and the item's own when it is none of them. */
const choicesWith = (usual: string[], own: string) => textChoices(own && !usual.includes(own) ? [...usual, own] : usual)

/**
 * A category outside the usual list, such as 'SIM', is added after 'Other', so that opening the
 * form does not lose it. An empty category adds no choice.
 */
export const CategoryField = ({ values: { category }, set }: Props) => (
  <Dropdown
    label="Category"
    mayBeEmpty
    choices={choicesWith(categories, category)}
    value={category}
    onChange={(category) => set({ category })}
  />
)

export const UnitField = ({ values: { unit }, set }: Props) => (
  <Dropdown label="Unit" choices={choicesWith(units, unit)} value={unit} onChange={(unit) => set({ unit })} />
)
