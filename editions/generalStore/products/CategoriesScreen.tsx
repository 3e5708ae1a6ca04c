import { productCategories } from '#core/products/categoriesAndBrands.ts'
import { useShop } from '#core/shop/useShop.ts'
import { counted } from '#kit/formats/numberWords.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { ItemPicture } from '#kit/pictures/ItemPicture.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { openProductForm } from './ProductScreen.tsx'
import { ProductsScreen } from './ProductsScreen.tsx'

/** The product categories; each opens the list of its products. */
export function CategoriesScreen() {
  const products = useShop((shop) => shop.products)
  const names = useShop(productCategories)
  const sizes = Map.groupBy(products.rows, ({ category }) => category.trim().toLowerCase())
  return (
    <ListPage
      title="Product Categories"
      rows={products.loaded ? names : undefined}
      rowKey={(name) => name}
      onOpen={(name) => openPage(<ProductsScreen category={name} />)}
      search={{ hint: 'Category dhoondein', texts: (name) => [name] }}
      row={(name) => (
        <>
          <ItemPicture name={name} size={42} />
          <TwoLineText title={name} sub={counted(sizes.get(name.toLowerCase())?.length ?? 0, 'product')} />
        </>
      )}
      rowHeight={62}
      foot={(found) => <b>{found.length} categories</b>}
      add={{ label: 'Add Product', icon: 'add', run: () => openProductForm() }}
      empty={{
        icon: 'categories',
        title: 'Abhi koi category nahi',
        text: 'Product add karein, uski category yahan aa jayegi.',
      }}
    />
  )
}
