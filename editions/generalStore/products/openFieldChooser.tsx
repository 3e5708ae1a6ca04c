import {
  productFieldPresets,
  productFieldSwitches,
  productFieldSwitchesUid,
  productFields,
} from '#core/products/productFields.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { productFieldsOf } from '#core/shop/shopOptions.ts'
import { useShop } from '#core/shop/useShop.ts'
import { Chips } from '#kit/buttons/Chips.tsx'
import { Switch } from '#kit/buttons/Switch.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { openSheet } from '#kit/overlays/openSheet.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'

type Field = (typeof productFields)[number]

const labels: Record<Field, string> = {
  urdu: 'Urdu naam',
  brand: 'Company / Brand',
  margin: 'Munafa %',
  dealer: 'Dealer rate',
  mrp: 'MRP',
  minrate: 'Kam se kam rate',
  rack: 'Rack / jagah',
  maxstock: 'Zyada se zyada stock',
  wholesale: 'Wholesale rate',
  expiry: 'Expiry',
  pack: 'Carton / Packet',
  wsqty: 'Itni qty par Wholesale',
  tax: 'Tax & Discount',
  photo: 'Photo',
  desc: 'Tafseel (description)',
  rental: 'Rental item',
}

const older: readonly Field[] = ['wholesale', 'expiry', 'pack', 'photo', 'rental']

const presets = [
  { value: 'saada', label: 'Saada' },
  { value: 'darmiyana', label: 'Darmiyana' },
  { value: 'sab', label: 'Sab kuch' },
] as const

/** Lets the user choose which fields the product form shows; each change applies at once. */
export const openFieldChooser = (shop: ShopController): Promise<void> =>
  openSheet({ title: 'Product form ke khane', width: 460, content: () => <ProductFieldChooser shop={shop} /> })

function ProductFieldChooser({ shop }: { shop: ShopController }) {
  const on = useShop(productFieldsOf)
  // the garment shop's own switches are in the same list
  const others = on.filter((key) => !(key in labels))
  const choose = (keys: readonly string[]) =>
    shop.db.upsertDoc(productFieldSwitches.write({ on: [...keys, ...others] }, productFieldSwitchesUid))
  // kept in the form's order, so that a preset is recognised in whatever order its fields were chosen
  const wanted = productFields.filter((field) => on.includes(field))
  const preset = presets.find(({ value }) => sameKeys(productFieldPresets[value], wanted))
  return (
    <Stack gap={12}>
      <InfoBox>Jo khana roz kaam aata hai sirf wohi rakhein. Band khane ka likha hua data mehfooz rehta hai.</InfoBox>
      <Chips
        label="Form"
        choices={[...presets]}
        value={preset?.value}
        onChange={(name) => name && choose(productFieldPresets[name])}
      />
      <Text size="label">Naam, category, rates, stock aur barcode hamesha rehte hain.</Text>
      <Stack gap={8}>
        {productFields.map((field) => (
          <Switch
            key={field}
            label={
              <>
                {wanted.includes(field) ? <b>{labels[field]}</b> : labels[field]}{' '}
                {!older.includes(field) && <Pill tone="info">Naya</Pill>}
              </>
            }
            on={wanted.includes(field)}
            onChange={(on) => choose(on ? [...wanted, field] : wanted.filter((other) => other !== field))}
          />
        ))}
      </Stack>
    </Stack>
  )
}

const sameKeys = (a: readonly string[], b: readonly string[]) =>
  a.length === b.length && a.every((key) => b.includes(key))
