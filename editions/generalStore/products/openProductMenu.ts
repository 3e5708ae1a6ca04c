import { accepted } from '#core/database/refusal.ts'
import { quantityText } from '#core/formats/numberText.ts'
import type { Product } from '#core/products/product.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { chooseOption } from '#kit/overlays/chooseOption.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { openProductTag } from './openProductTag.tsx'
import { openQuickStock } from './openQuickStock.tsx'
import { openProductForm } from './ProductScreen.tsx'

/** What can be done with a product besides selling it. */
export async function openProductMenu(shop: ShopController, product: Product): Promise<void> {
  const { name, isRental, stockQuantity, unit } = product
  const chosen = await chooseOption({
    title: name,
    subtitle: isRental ? 'Rental' : `Stock: ${quantityText(stockQuantity, unit)}`,
    options: [
      { key: 'edit', label: 'Edit karein', icon: 'edit' },
      { key: 'stock', label: 'Stock add / kam karein', icon: 'stocks' },
      { key: 'tag', label: 'Barcode tag', icon: 'barcode' },
      { key: 'delete', label: 'Delete', icon: 'delete', danger: true },
    ],
  })
  if (chosen === 'edit') openProductForm({ id: product.id })
  if (chosen === 'stock') await openQuickStock(shop, product)
  if (chosen === 'tag') await openProductTag(shop, product)
  if (chosen === 'delete') await deleteProduct(shop, product)
}

async function deleteProduct(shop: ShopController, { id, name }: Product): Promise<void> {
  const wanted = await confirmDelete({
    title: 'Delete product?',
    text: `"${name}" delete ho jayega. Purani sales/report mehfooz rahengi.`,
  })
  if (wanted) accepted(await shop.db.deleteProduct(id))
}
