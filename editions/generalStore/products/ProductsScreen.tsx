import { productCategories } from '#core/products/categoriesAndBrands.ts'
import type { Product } from '#core/products/product.ts'
import { findProducts, productTexts } from '#core/products/productSearch.ts'
import { daysToExpiry } from '#core/products/stock/daysToExpiry.ts'
import { stockValue } from '#core/products/stock/stockFigures.ts'
import { settingsOf } from '#core/shop/shopOptions.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { money } from '#kit/formats/money.ts'
import { counted } from '#kit/formats/numberWords.ts'
import { useIsPhone } from '#kit/frame/widths.ts'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import type { ListFilter } from '#kit/shapes/useFoundRows.ts'
import { uiText } from '#kit/texts/uiText.ts'
import { openProductMenu } from './openProductMenu.ts'
import { ProductRow } from './ProductRow.tsx'
import { openProductForm } from './ProductScreen.tsx'
import { categoryFilter, isRunningLow, isSoldOut } from './productFilters.ts'
import { usePreparedSearch } from './usePreparedSearch.ts'

interface Props {
  /** begins with the products of this category */
  category?: string
}

/** The catalogue: what the shop sells and lends, with its stock and rates. */
export function ProductsScreen({ category }: Props) {
  const shop = useShopController()
  const products = useShop((shop) => shop.products)
  const categories = useShop(productCategories)
  const { expiryDays } = useShop(settingsOf)
  const language = useShop((shop) => shop.prefs.language)
  const isPhone = useIsPhone()
  usePreparedSearch()
  return (
    <ListPage
      title={uiText('products', language)}
      rows={products.loaded ? products.rows : undefined}
      rowKey={(product) => product.id}
      onOpen={(product) => openProductForm({ id: product.id })}
      onMore={(product) => openProductMenu(shop, product)}
      search={{
        hint: 'Naam, barcode, brand ya rack se dhoondein',
        texts: (product) => productTexts(shop, product),
        find: (text) => findProducts(shop, text, Number.POSITIVE_INFINITY),
        scans: true,
      }}
      filters={[stockFilter(expiryDays), { ...categoryFilter(categories), start: category?.toLowerCase() }]}
      row={(product) => (
        <ProductRow product={product} isPhone={isPhone} onMore={() => openProductMenu(shop, product)} />
      )}
      rowHeight={isPhone ? 88 : 63}
      foot={(found) => <Sums products={found} />}
      add={{ label: uiText('add_product', language), icon: 'add', run: () => openProductForm() }}
      empty={{
        icon: 'product',
        title: 'No products yet',
        text: `Tap "${uiText('add_product', language)}" to create your first item.`,
        notFound: 'Nothing found',
      }}
    />
  )
}

function Sums({ products }: { products: readonly Product[] }) {
  const value = stockValue(
    products,
    useShop((shop) => shop.tallies),
  )
  return (
    <>
      <b>{counted(products.length, 'product')}</b>
      <span>
        Stock: khareed <b>{money(value.purchase)}</b> • sale <b>{money(value.sale)}</b>
      </span>
    </>
  )
}

const stockFilter = (expiryDays: number): ListFilter<Product> => ({
  label: 'Stock',
  choices: [
    { value: 'all', label: 'Sab' },
    { value: 'low', label: 'Low Stock', keeps: isRunningLow },
    { value: 'out', label: 'Out of Stock', keeps: isSoldOut },
    { value: 'expired', label: 'Expired', keeps: (product) => (daysToExpiry(product) ?? 0) < 0 },
    {
      value: 'soon',
      label: 'Jald expire',
      keeps: (product) => {
        const days = daysToExpiry(product)
        return days !== undefined && days >= 0 && days <= expiryDays
      },
    },
    { value: 'rental', label: 'Rental', keeps: (product) => product.isRental },
  ],
})
