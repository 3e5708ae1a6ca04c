/*
 * Lets the user tick products and hands the ticked ones to the foot of the page, with the bill's
 * quantities or the wish for as many copies as the stock. The ticks are one set of product ids,
 * changed by a row, by All or None and by the article chips. The search narrows the list and what
 * All or None touches, but ticks on hidden products stay.
 */
import { useState } from 'react'
import type { Product } from '#core/products/product.ts'
import { findProducts } from '#core/products/productSearch.ts'
import { variantOf } from '#core/products/variants.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { Checkbox } from '#kit/buttons/Checkbox.tsx'
import { ListRow } from '#kit/data/ListRow.tsx'
import { VirtualList } from '#kit/data/VirtualList.tsx'
import { SearchField } from '#kit/fields/SearchField.tsx'
import { Page } from '#kit/frame/Page.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { Price } from '#kit/typography/Money.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { ArticleChips } from './ArticleChips.tsx'
import { openStickerDesigner } from './openStickerDesigner.tsx'
import { TagsFoot } from './TagsFoot.tsx'
import { tagBarcode } from './tagsOf.ts'

interface Props {
  /** pieces of a purchase by product id: each gets a tag */
  billQuantities?: ReadonlyMap<number, number>
  /** the products that are ticked at the start; they are listed first */
  productIds?: readonly number[]
}

/** Chooses products and makes barcode tags for them. */
export function BarcodeTagsScreen({ billQuantities, productIds }: Props) {
  const shop = useShopController()
  const products = useShop((shop) => shop.products)
  const [search, setSearch] = useState('')
  // Set once at the first render: later props change neither the ticks nor the order of the list.
  // `productIds` goes before the bill even when it is empty, and with neither the set starts
  // empty.
  const [given] = useState<ReadonlySet<number>>(() => new Set(productIds ?? billQuantities?.keys()))
  const [selected, setSelected] = useState(given)
  const [likeStock, setLikeStock] = useState(false)
  // Taken from all products, not from `found`, so that a product ticked under an earlier search
  // still gets its tag.
  const chosen = products.rows.filter(({ id }) => selected.has(id))
  const matching = findProducts(shop, search, Number.POSITIVE_INFINITY)
  // Given products come first, but only those that match the search. Each half keeps the order of
  // the search result.
  const found = [...matching.filter(({ id }) => given.has(id)), ...matching.filter(({ id }) => !given.has(id))]
  // The length is checked because `every` is true for an empty list, and the button would offer
  // None with nothing found.
  const allChosen = found.length > 0 && found.every(({ id }) => selected.has(id))

  function toggle({ id }: Product): void {
    // A copy, as React skips the render when it is given the same set again.
    const next = new Set(selected)
    // `delete` returns false when the id was not in the set, and only then is it added.
    if (!next.delete(id)) next.add(id)
    setSelected(next)
  }

  /** Only what the search has found. */
  function toggleAll(): void {
    const listed = new Set(found.map(({ id }) => id))
    // With 1, 2 and 9 ticked and 1 and 2 listed, None leaves 9. With only 9 ticked, All gives 9, 1
    // and 2.
    setSelected(new Set(allChosen ? [...selected].filter((id) => !listed.has(id)) : [...selected, ...listed]))
  }

  return (
    <Page
      title="Barcode tags"
      actions={[
        { label: 'Sticker settings', icon: 'adjust', run: () => openStickerDesigner(shop) },
        {
          label: allChosen ? 'None' : 'All',
          icon: allChosen ? 'clear_all' : 'check',
          run: toggleAll,
        },
      ]}
      band={
        <Stack gap={8} grow>
          <SearchField
            label="Product talash karein"
            hint="Naam ya barcode"
            value={search}
            onChange={setSearch}
            isPrivate={false}
          />
          <ArticleChips
            search={search}
            likeStock={likeStock}
            onLikeStock={billQuantities ? undefined : () => setLikeStock(!likeStock)}
            onArticle={(members) => setSelected(new Set([...selected, ...members.map(({ id }) => id)]))}
          />
        </Stack>
      }
      bottom={<TagsFoot products={chosen} billQuantities={billQuantities} likeStock={likeStock} />}
    >
      {found.length === 0 ? (
        <EmptyState icon="search" title="Koi product nahi mila" />
      ) : (
        <Card space="none">
          <VirtualList rows={found} rowKey={({ id }) => id} rowHeight={52} label="Products" onOpen={toggle}>
            {(product) => (
              <ListRow>
                <Checkbox
                  label={product.name}
                  hideLabel
                  checked={selected.has(product.id)}
                  onChange={() => toggle(product)}
                />
                <TagName product={product} />
                <Price amount={product.salePrice} />
              </ListRow>
            )}
          </VirtualList>
        </Card>
      )}
    </Page>
  )
}

/** Colour and size stand in the second line: at the end of a long name they would be cut off. */
function TagName({ product }: { product: Product }) {
  const variant = variantOf(useShopController(), product)
  // Missing and empty facts are dropped, so that no bullet stands without a text beside it.
  const facts = [variant?.color, variant?.size, tagBarcode(product)].filter(Boolean)
  return <TwoLineText title={variant?.article ?? product.name} sub={facts.join(' • ')} wrapsSub />
}
