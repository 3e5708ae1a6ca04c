import { accepted } from '#core/database/refusal.ts'
import { readStickerSettings, type StickerSettings } from '#core/products/stickerSettings.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { settingsOf } from '#core/shop/shopOptions.ts'
import { shopSettings, shopSettingsUid } from '#core/shop/shopSettings.ts'
import { Chip } from '#kit/buttons/Chip.tsx'
import { Chips } from '#kit/buttons/Chips.tsx'
import { Segmented } from '#kit/buttons/Segmented.tsx'
import { Stepper } from '#kit/buttons/Stepper.tsx'
import { Switch } from '#kit/buttons/Switch.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { typedNumber } from '#kit/formats/typedNumber.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { type FormState, openForm } from '#kit/overlays/openForm.tsx'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import { stickerDesigns, stickerSize } from './stickerSummary.ts'
import { TagPreview } from './TagPreview.tsx'

const presets = [
  { w: 38, h: 25 },
  { w: 40, h: 30 },
  { w: 50, h: 25 },
  { w: 50, h: 30 },
  { w: 100, h: 50 },
]

const fields = [
  ['shop', 'Dukaan naam'],
  ['name', 'Naam / article'],
  ['size', 'Size / color'],
  ['price', 'Qeemat'],
  ['mrp', 'MRP / tag price'],
  ['brand', 'Brand'],
  ['code', 'Barcode number'],
] as const

interface Values {
  layout: StickerSettings
  /** as typed; values out of range are clamped when the layout is shown and stored */
  width: string
  height: string
}

/** Lets the user set up the shop's barcode stickers, with a picture of one that follows every change. */
export async function openStickerDesigner(shop: ShopController): Promise<void> {
  const layout = settingsOf(shop).stk
  await openForm<Values>({
    title: 'Sticker settings',
    icon: 'barcode',
    width: 560,
    values: { layout, width: String(layout.w), height: String(layout.h) },
    fields: (form) => <Designer form={form} shop={shop} />,
    save: async ({ layout }) => {
      accepted(await shop.db.upsertDoc(shopSettings.write({ stk: layout }, shopSettingsUid)))
    },
    saved: 'Sticker settings save ho gayin',
  })
}

function Designer({ form: { values, set }, shop }: { form: FormState<Values>; shop: ShopController }) {
  const { layout } = values
  const change = (changed: Partial<StickerSettings>) => set({ layout: readStickerSettings({ ...layout, ...changed }) })
  const measure = (side: 'w' | 'h', typed: string) =>
    set({
      [side === 'w' ? 'width' : 'height']: typed,
      layout: readStickerSettings({ ...layout, [side]: typedNumber(typed) ?? layout[side] }),
    })
  return (
    <Stack>
      <Switch
        label="Sticker labels"
        detail="Band ho to purana A4 tag sheet (3 x 6) banta hai"
        on={layout.on}
        onChange={(on) => change({ on })}
      />
      {layout.on && (
        <>
          <TagPreview layout={layout} shopName={shop.prefs.businessName} currency={shop.prefs.currencySymbol} />
          <SectionTitle caption>Label ka size</SectionTitle>
          <Chips
            label="Label ka size"
            choices={presets.map((size) => ({ value: stickerSize(size), label: stickerSize(size) }))}
            value={stickerSize(layout)}
            onChange={(chosen) => {
              const size = presets.find((preset) => stickerSize(preset) === chosen)!
              set({ layout: { ...layout, ...size }, width: String(size.w), height: String(size.h) })
            }}
          />
          <Grid columns={[2, 2]}>
            <NumberField label="Chaurai (mm)" value={values.width} onChange={(typed) => measure('w', typed)} />
            <NumberField label="Lambai (mm)" value={values.height} onChange={(typed) => measure('h', typed)} />
          </Grid>
          <SectionTitle caption>Kaghaz</SectionTitle>
          <Segmented
            label="Kaghaz"
            wide
            choices={[
              { value: true, label: 'Label roll' },
              { value: false, label: 'A4 sheet' },
            ]}
            value={layout.roll}
            onChange={(roll) => change({ roll })}
          />
          {layout.roll && (
            <>
              <SectionTitle caption>Ek qatar mein kitne label</SectionTitle>
              <Segmented
                label="Ek qatar mein kitne label"
                wide
                choices={[1, 2, 3, 4].map((count) => ({ value: count, label: String(count) }))}
                value={layout.cols}
                onChange={(cols) => change({ cols })}
              />
            </>
          )}
          <SectionTitle caption>Design</SectionTitle>
          <Segmented
            label="Design"
            wide
            choices={Object.entries(stickerDesigns).map(([design, label]) => ({
              value: design as StickerSettings['design'],
              label,
            }))}
            value={layout.design}
            onChange={(design) => change({ design })}
          />
          <SectionTitle caption>Label par kya likhein</SectionTitle>
          <Stack row wrap gap={8}>
            {fields.map(([field, label]) => (
              <Chip
                key={field}
                label={label}
                selected={layout[field]}
                onPress={() => change({ [field]: !layout[field] })}
              />
            ))}
          </Stack>
          <Stack row gap={12} wrap>
            <span>Likhai ka size</span>
            <Stepper
              label="Likhai ka size"
              min={5}
              max={14}
              step={0.5}
              value={layout.font}
              onChange={(font) => change({ font })}
            />
            <Chip label="Naam mota" selected={layout.bold} onPress={() => change({ bold: !layout.bold })} />
          </Stack>
        </>
      )}
    </Stack>
  )
}
