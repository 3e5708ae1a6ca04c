import { useShop } from '../../core/shop/useShop.ts'
import { Button } from '../../kit/buttons/Button.tsx'
import { openProductForm } from '../products/openProductForm.tsx'

/** Shown when no product matches. The new product's form starts with the search text. */
export function NewProductButton({ typed }: { typed: string }) {
  const products = useShop((shop) => shop.products)
  if (!products.loaded) return null
  const isCode = /^\d{4,}$/.test(typed.trim())
  const label = products.rows.length === 0 ? 'Add your first product' : 'No product found – add new'
  return (
    <Button
      icon="add"
      wide
      label={label}
      onPress={() => openProductForm(isCode ? { barcode: typed.trim() } : { name: typed.trim() })}
    />
  )
}
