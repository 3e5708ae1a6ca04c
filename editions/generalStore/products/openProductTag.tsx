import type { Product } from '#core/products/product.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { Barcode } from '#documents/codes/Code.tsx'
import { BarcodeTagsScreen } from '#documents/labels/BarcodeTagsScreen.tsx'
import { tagBarcode } from '#documents/labels/tagsOf.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { openPage } from '#kit/frame/openPage.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { openSheet } from '#kit/overlays/openSheet.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { Price } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'

/** Shows the tag of one product, with the way to print it. */
export async function openProductTag(shop: ShopController, product: Product): Promise<void> {
  const code = tagBarcode(product)
  const print = await openSheet<boolean>({
    title: 'Barcode tag',
    width: 380,
    content: (close) => (
      <Stack gap={16}>
        <Card flat>
          <Stack gap={8} align="center">
            <Text size="caption">{shop.prefs.businessName}</Text>
            <Text size="bar" align="center">
              {product.name}
            </Text>
            <Text size="kpi">
              <Price amount={product.salePrice} />
            </Text>
            <Barcode text={code} width={280} height={80} />
            <Text size="small">{code}</Text>
          </Stack>
        </Card>
        <Button kind="primary" icon="printer" label="Tags print karein" wide onPress={() => close(true)} />
      </Stack>
    ),
  })
  if (print) await openPage(<BarcodeTagsScreen billQuantities={new Map([[product.id, 1]])} />)
}
