import { amountText, rateText } from '#core/formats/numberText.ts'
import { errorText } from '#core/formats/texts.ts'
import { extrasOf } from '#core/products/packsAndExtras.ts'
import type { Product } from '#core/products/product.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { Checkbox } from '#kit/buttons/Checkbox.tsx'
import { Segmented } from '#kit/buttons/Segmented.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { openForm } from '#kit/overlays/openForm.tsx'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import { saveFile } from '../files/saveFile.ts'
import { makePdf } from '../pdf/makePdf.ts'
import type { ShelfTag, ShelfTagSize } from './drawShelfTags.ts'
import { tagBarcode } from './tagsOf.ts'

interface Options {
  size: ShelfTagSize
  urdu: boolean
  mrp: boolean
  barcode: boolean
}

/** Asks how the price tags of these products should look and saves them as a PDF. */
export async function printShelfTags(shop: ShopController, products: readonly Product[]): Promise<void> {
  await openForm<Options>({
    title: `Shelf price tag (${products.length})`,
    icon: 'barcode',
    width: 420,
    values: { size: 'medium', urdu: true, mrp: true, barcode: true },
    saveLabel: 'PDF banayein',
    save: (options) => saveShelfTags(shop, products, options),
    fields: ({ values, set }) => (
      <Stack>
        <SectionTitle>Tag ka size</SectionTitle>
        <Segmented label="Tag ka size" wide choices={sizes} value={values.size} onChange={(size) => set({ size })} />
        <SectionTitle>Tag par kya likhein</SectionTitle>
        <Checkbox label="Urdu naam" checked={values.urdu} onChange={(urdu) => set({ urdu })} />
        <Checkbox label="MRP (jab qeemat us se kam ho)" checked={values.mrp} onChange={(mrp) => set({ mrp })} />
        <Checkbox label="Barcode" checked={values.barcode} onChange={(barcode) => set({ barcode })} />
      </Stack>
    ),
  })
}

const sizes: { value: ShelfTagSize; label: string }[] = [
  { value: 'small', label: 'Chhota' },
  { value: 'medium', label: 'Darmiyana' },
  { value: 'large', label: 'Bara' },
]

/** Returns why there is no file. */
async function saveShelfTags(shop: ShopController, products: readonly Product[], options: Options) {
  if (products.length === 0) return 'Pehle products chunein.'
  const title = 'Shelf price tags'
  try {
    const pdf = await makePdf(title, 'shelfTags', {
      shopName: shop.prefs.businessName.trim() || 'Tallivo',
      size: options.size,
      withBarcode: options.barcode,
      tags: products.map((product) => shelfTag(shop, product, options)),
    })
    if (pdf) saveFile(pdf, 'application/pdf', `Shelf_Tags_${Date.now()}.pdf`, title)
  } catch (error) {
    return `PDF nahi bana: ${errorText(error)}`
  }
}

function shelfTag(shop: ShopController, product: Product, { urdu, mrp }: Options): ShelfTag {
  const extras = extrasOf(shop, product)
  const packetPrice = extras?.mrp ?? 0
  return {
    name: product.name,
    urdu: urdu ? (extras?.urdu.trim() ?? '') : '',
    rack: extras?.rack ?? '',
    price: `${shop.prefs.currencySymbol} ${rateText(product.salePrice)}`,
    mrp: mrp && packetPrice > product.salePrice ? `MRP ${amountText(packetPrice)}` : '',
    barcode: tagBarcode(product),
  }
}
