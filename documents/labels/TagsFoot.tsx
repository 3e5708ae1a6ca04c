import { useState } from 'react'
import { sumOf } from '#core/formats/sumOf.ts'
import { errorText } from '#core/formats/texts.ts'
import type { Product } from '#core/products/product.ts'
import { settingsOf } from '#core/shop/shopOptions.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Stepper } from '#kit/buttons/Stepper.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { Text } from '#kit/typography/Text.tsx'
import { barcodeTagsPdf } from './barcodeTagsPdf.ts'
import { openStickerDesigner } from './openStickerDesigner.tsx'
import { tagPages } from './stickerGrid.ts'
import { describeTagLayout } from './stickerSummary.ts'
import { tagsOf } from './tagsOf.ts'

interface Props {
  /** the chosen ones */
  products: readonly Product[]
  billQuantities?: ReadonlyMap<number, number>
  likeStock: boolean
}

const mostCopies = 54

/** How many tags there will be, on what, and the button that makes them. */
export function TagsFoot({ products, billQuantities, likeStock }: Props) {
  const shop = useShopController()
  const layout = useShop(settingsOf).stk
  const [copies, setCopies] = useState(1)
  const fixedRule = billQuantities ? 'Copies = bill qty' : likeStock && 'Copies = stock'

  const copiesOf = (product: Product): number => {
    if (billQuantities) return billQuantities.get(product.id) ?? 1
    return likeStock ? Math.max(0, Math.round(product.stockQuantity)) : copies
  }
  const tags = sumOf(products, (product) => copiesOf(product))

  async function makeTags(): Promise<void> {
    try {
      await barcodeTagsPdf(shop, tagsOf(shop, products, copiesOf))
    } catch (error) {
      notice(`PDF error: ${errorText(error)}`, true)
    }
  }

  return (
    <Stack gap={8}>
      <Button kind="link" icon="barcode" label={describeTagLayout(layout)} onPress={() => openStickerDesigner(shop)} />
      <Stack row wrap justify="space-between">
        <Stack row gap={8}>
          <Text>{fixedRule || 'Copies of each:'}</Text>
          {!fixedRule && (
            <Stepper label="Copies of each" min={1} max={mostCopies} value={copies} onChange={setCopies} />
          )}
        </Stack>
        <Text size="name">
          {`${tags} tags • ${tagPages(layout, tags)} ${layout.on && layout.roll ? 'row' : 'page(s)'}`}
        </Text>
        <Button kind="primary" icon="pdf" label="PDF banayein" disabled={tags === 0} onPress={makeTags} />
      </Stack>
    </Stack>
  )
}
