import { useShop } from '../../core/shop/useShop.ts'
import { Button } from '../../kit/buttons/Button.tsx'
import { openProductForm } from '../products/openProductForm.tsx'

/** Stands in place of the products when there is none to show. */
export function NewProductButton() {
  const products = useShop((shop) => shop.products)
  if (!products.loaded) return null
  const label = products.rows.length === 0 ? 'Add your first product' : 'No product found – add new'
  return <Button icon="add" wide label={label} onPress={() => openProductForm()} />
}
