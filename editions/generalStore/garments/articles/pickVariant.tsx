/*
 * Asks which size and colour of an article is meant and gives the chosen product. The article's
 * products are read once and sorted by size; a lone one is returned at once, otherwise a sheet
 * opens and its close function travels down to the tiles, so a press ends the sheet with that
 * product. The chosen colour is the sheet's own state and narrows the tiles. Stock, alert and
 * price on the tiles come from the list read at the start, while the cart marks and the setting
 * for negative stock come from the shop through hooks.
 */
import { useState } from 'react'
import { quantityText } from '#core/formats/numberText.ts'
import { compareSizes } from '#core/products/garmentSizes.ts'
import type { Product } from '#core/products/product.ts'
import { type ArticleProduct, articleProducts } from '#core/products/variants.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShop } from '#core/shop/useShop.ts'
import { Chip } from '#kit/buttons/Chip.tsx'
import { Chips } from '#kit/buttons/Chips.tsx'
import { moveByArrow } from '#kit/keyboard/panes.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { openSheet } from '#kit/overlays/openSheet.tsx'
import { ItemPicture } from '#kit/pictures/ItemPicture.tsx'
import { Price } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { photoOf } from './useArticles.ts'

/** Lets the user pick one size and colour of an article, if it has more than one; undefined when cancelled. */
export async function pickVariant(shop: ShopController, article: string): Promise<Product | undefined> {
  // Colour plays no part in the order: products of the same size stay in the order in which
  // articleProducts gave them, because the sort is stable.
  const variants = articleProducts(shop, article).sort((a, b) => compareSizes(a.variant.size, b.variant.size))
  // An article without products does not end here: it opens a sheet without tiles, which can just
  // be cancelled.
  if (variants.length === 1) return variants[0].product
  return openSheet<Product>({
    title: article,
    content: (close) => <Variants article={article} variants={variants} onPick={close} />,
  })
}

interface Props {
  article: string
  variants: readonly ArticleProduct[]
  onPick: (product: Product) => void
}

function Variants({ article, variants, onPick }: Props) {
  // A product without a colour adds the empty string here, so '' counts as a colour of its own and
  // sorts first.
  const colours = [...new Set(variants.map(({ variant }) => variant.color))].sort()
  // Undefined stands for all colours together. It can't be '' because that is the value of
  // products without a colour.
  const [colour, setColour] = useState(colours.length === 1 ? colours[0] : undefined)
  const photo = photoOf(variants)
  const shown = variants.filter(({ variant }) => colour === undefined || variant.color === colour)
  // False when the one colour is '' and also when there are no products; a choice of colours would
  // tell nothing then.
  const isChoice = colours.length > 1 || Boolean(colours[0])
  const maySell = useShop((shop) => shop.prefs.allowNegativeStock)
  // Skips sold-out tiles, which are disabled and could not take the focus.
  const first = shown.find(({ product }) => maySell || product.stockQuantity > 0)
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: hears the arrows of the buttons inside
    <div onKeyDown={moveByArrow}>
      <Stack gap={12}>
        <Stack row>
          <ItemPicture name={article} photo={photo} size={42} />
          <Text tone="muted">{colour === undefined ? 'Pehle color chunein, ya size dabayein' : 'Size chunein'}</Text>
        </Stack>
        {isChoice && (
          <Chips
            label="Color"
            choices={colours.map((value) => ({ value, label: value || '-' }))}
            value={colour}
            onChange={setColour}
          />
        )}
        <Grid columns={[4, 5]} gap={8}>
          {shown.map((one) => (
            <VariantTile
              key={one.product.id}
              {...one}
              isFirst={one === first}
              isOut={!maySell && one.product.stockQuantity <= 0}
              withColour={colour === undefined}
              onPick={onPick}
            />
          ))}
        </Grid>
      </Stack>
    </div>
  )
}

interface TileProps extends ArticleProduct {
  /**
   * True while tiles of several colours stand side by side, so that each has to name its own.
   */
  withColour: boolean
  isOut: boolean
  /** has the focus when the sheet opens */
  isFirst: boolean
  onPick: (product: Product) => void
}

function VariantTile({ product, variant, withColour, isOut, isFirst, onPick }: TileProps) {
  const isInCart = useShop((shop) => shop.cart.lines.some((line) => line.product.id === product.id))
  // Equal counts as low: with an alert of 5, a stock of 5 is already shown in the danger tone.
  // Sold-out tiles skip that tone and show their own word instead.
  const isLow = product.stockQuantity <= product.lowStockAlert
  return (
    <Chip
      form="tile"
      selected={isInCart}
      disabled={isOut}
      autoFocus={isFirst}
      onPress={() => onPick(product)}
      label={
        <Stack gap={0} align="center">
          <Text as="span" size="lineTotal">
            {variant.size || '-'}
          </Text>
          {withColour && variant.color && (
            <Text as="span" size="label">
              {variant.color}
            </Text>
          )}
          <Text as="span" size="small">
            <Price amount={product.salePrice} />
          </Text>
          <Text as="span" size="label" tone={!isOut && isLow ? 'danger' : undefined}>
            {isOut ? 'Khatam' : `${quantityText(product.stockQuantity)} pcs`}
          </Text>
        </Stack>
      }
    />
  )
}
