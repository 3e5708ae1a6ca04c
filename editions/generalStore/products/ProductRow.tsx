import { quantityText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import type { Product } from '#core/products/product.ts'
import { rateOf } from '#core/products/productRates.ts'
import { isLowOnStock } from '#core/products/stock/stockFigures.ts'
import { Cell } from '#kit/data/ListRow.tsx'
import { FieldButton } from '#kit/fields/FieldButton.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { ItemPicture } from '#kit/pictures/ItemPicture.tsx'
import { Price } from '#kit/typography/Money.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'

interface Props {
  product: Product
  /** has the amounts under the name in place of beside it */
  isPhone: boolean
  onMore: () => void
}

/** A product as its list shows it: picture, name, stock and rates. */
export function ProductRow({ product, isPhone, onMore }: Props) {
  const { name, category, barcode, imageUrl, salePrice } = product
  const wholesale = rateOf(product, true)
  const hasWholesale = wholesale !== salePrice
  const texts = <TwoLineText title={name} sub={dotted(category, barcode)} />
  return (
    <>
      <ItemPicture name={name} photo={imageUrl} size={52} />
      {isPhone ? (
        <Stack gap={4} grow>
          {texts}
          <Stack row gap={8}>
            <StockPill product={product} />
            <Text size="label">
              Sale{' '}
              <b>
                <Price amount={salePrice} />
              </b>
            </Text>
            {hasWholesale && (
              <Text size="label">
                W/S <Price amount={wholesale} prefix="" />
              </Text>
            )}
          </Stack>
        </Stack>
      ) : (
        <>
          {texts}
          <StockPill product={product} large />
          <Cell width={92}>
            <Text size="label">Sale</Text>
          </Cell>
          <Cell width={108}>
            <Text size="lineTotal">
              <Price amount={salePrice} />
            </Text>
          </Cell>
          <Cell width={78}>{hasWholesale && <Text size="label">W/S</Text>}</Cell>
          <Cell width={76}>{hasWholesale && <Price amount={wholesale} prefix="" />}</Cell>
        </>
      )}
      <FieldButton icon="dots_upright" label="Aur" mouseOnly onPress={onMore} />
    </>
  )
}

function StockPill({ product, large }: { product: Product; large?: boolean }) {
  const { isRental, stockQuantity, unit } = product
  if (isRental)
    return (
      <Pill tone="violet" large={large}>
        RENTAL
      </Pill>
    )
  const tone = stockQuantity <= 0 ? 'danger' : isLowOnStock(product) ? 'warning' : 'success'
  return (
    <Pill tone={tone} large={large}>
      {quantityText(stockQuantity, unit)}
    </Pill>
  )
}
