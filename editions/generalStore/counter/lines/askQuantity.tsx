/*
 * Asks for the quantity of one product in a small form, for a product already in the cart as well
 * as for a new one. The form counts the way the line is shown: a line of 24 in cartons of 12 opens
 * as 2 Carton, and typing 3 makes it 36 units through setShownQuantity. The quick choices are also
 * used by the form that edits a line.
 */
import { quantityText } from '#core/formats/numberText.ts'
import { isLooseUnit, quickQuantities } from '#core/products/looseUnit.ts'
import type { Product } from '#core/products/product.ts'
import { addToCart, cartLineOf } from '#core/sales/cart/cart.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { Chips } from '#kit/buttons/Chips.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { typedNumber } from '#kit/formats/typedNumber.ts'
import { openForm } from '#kit/overlays/openForm.tsx'
import { setShownQuantity } from './cartLines.ts'
import { ItemInfo } from './ItemInfo.tsx'
import { countedPack, lineView } from './lineView.ts'

/** Asks for a quantity, then adds the product to the cart or changes its line. */
export async function askQuantity(shop: ShopController, product: Product): Promise<void> {
  const line = cartLineOf(shop, product.id)
  // A line with loose units beside its packs has no counted pack, so 25 in cartons of 12 is asked
  // for in the product's unit.
  const unit = (line && countedPack(line)?.name) ?? product.unit
  await openForm({
    title: product.name,
    width: 420,
    values: { quantity: line ? quantityText(lineView(line).quantity) : '' },
    saveLabel: 'OK',
    closesAtOnce: true,
    fields: ({ values, set }) => (
      <>
        <ItemInfo product={product} />
        <QuickQuantities unit={unit} value={values.quantity} onChange={(quantity) => set({ quantity })} />
        <NumberField label={`Quantity (${unit})`} value={values.quantity} onChange={(quantity) => set({ quantity })} />
      </>
    ),
    save: ({ quantity }) => {
      const wanted = typedNumber(quantity)
      if (wanted === undefined) return 'Quantity likhein.'
      // The cart is looked up again, because the line may have come or gone while the form was
      // open. For a product without a line, zero or less counts as done and adds nothing.
      const isDone = cartLineOf(shop, product.id)
        ? setShownQuantity(shop, product.id, wanted)
        : wanted <= 0 || addToCart(shop, product, wanted)
      return isDone ? undefined : 'Itna stock nahi.'
    },
  })
}

interface Props {
  unit: string
  value: string
  onChange: (quantity: string) => void
}

const choices = quickQuantities.map((quantity) => ({ value: String(quantity), label: quantityText(quantity) }))

/** The usual weights and measures with one press; pieces are typed. */
export function QuickQuantities({ unit, value, onChange }: Props) {
  if (!isLooseUnit(unit)) return null
  return <Chips label={`Quantity (${unit})`} oneLine choices={choices} value={value} onChange={onChange} />
}
