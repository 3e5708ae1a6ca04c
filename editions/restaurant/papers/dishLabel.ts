/*
 * Prints one label with a dish's name and price, where a dish with sizes shows its starting price
 * after "from".
 */
import type { ShopController } from '#core/shop/ShopController.ts'
import { printLabels } from '#documents/labels/printLabels.tsx'
import { money } from '#kit/formats/money.ts'
import { hasSizes, type MenuItem, startingPrice } from '../dishes/menuItem.ts'

export function printDishLabel(shop: ShopController, item: MenuItem): Promise<unknown> {
  const { name, barcode } = item
  const price = `${hasSizes(item) ? 'from ' : ''}${money(startingPrice(item))}`
  // A barcode takes up room, so the texts shrink and the name gets one row instead of two.
  const [nameSize, priceSize] = barcode ? [10, 13] : [14, 20]
  const lines = [
    { text: name, size: nameSize, bold: true, centred: true, rows: barcode ? 1 : 2 },
    { text: price, size: priceSize, bold: true, centred: true },
  ]
  return printLabels(shop, `label_${name}`, [{ lines, barcode }])
}
