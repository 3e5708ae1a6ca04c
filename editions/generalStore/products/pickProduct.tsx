import { quantityText, rateText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import { nameOrBarcode } from '#core/products/nameOrBarcode.ts'
import type { Product } from '#core/products/product.ts'
import { findProducts, productsByBarcode, productTexts } from '#core/products/productSearch.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { FieldButton } from '#kit/fields/FieldButton.tsx'
import { cameraScan } from '#kit/files/cameraScan.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { openSheet } from '#kit/overlays/openSheet.tsx'
import { SearchList } from '#kit/pickers/SearchList.tsx'
import { ItemPicture } from '#kit/pictures/ItemPicture.tsx'
import { Price } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { openProductForm } from './ProductScreen.tsx'
import type { ProductDefaults } from './useProductForm.ts'

/** Lets the user find one product by name or barcode, or make a new one; nothing when he cancelled. */
export async function pickProduct(
  shop: ShopController,
  title: string,
  defaults: ProductDefaults = {},
): Promise<Product | undefined> {
  const picked = await openSheet<Product | string>({
    title,
    content: (close) => (
      <SearchList<Product>
        hint="Naam ya barcode"
        find={(text) => findProducts(shop, text)}
        texts={(product) => productTexts(shop, product)}
        foundKey={(product) => product.id}
        onPick={close}
        row={(product) => <ProductChoice product={product} />}
        none={() => 'Kuch nahi mila'}
        suffix={<FieldButton icon="barcode" label="Barcode scan karein" onPress={() => scan(shop, close)} />}
      >
        {(text) => (
          <Button icon="add" wide label={text ? `Naya product: ${text}` : 'Naya product'} onPress={() => close(text)} />
        )}
      </SearchList>
    ),
  })
  if (typeof picked !== 'string') return picked
  return openProductForm({ ...defaults, ...nameOrBarcode(picked) })
}

async function scan(shop: ShopController, close: (product: Product) => void): Promise<void> {
  const code = await cameraScan()
  const [product] = productsByBarcode(shop, code ?? '')
  if (product) close(product)
  else if (code) notice(`Nahi mila: ${code}`, true)
}

function ProductChoice({ product }: { product: Product }) {
  const { name, imageUrl, barcode, stockQuantity, unit, purchasePrice, salePrice } = product
  const stock = `Stock ${quantityText(stockQuantity, unit)}`
  return (
    <>
      <ItemPicture name={name} photo={imageUrl} size={36} />
      <TwoLineText title={name} sub={dotted(stock, `Khareed ${rateText(purchasePrice)}`, barcode)} wrapsSub />
      <Text size="lineTotal">
        <Price amount={salePrice} />
      </Text>
    </>
  )
}
