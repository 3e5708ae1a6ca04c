import { errorText } from '../../core/formats/texts.ts'
import type { ShopController } from '../../core/shop/ShopController.ts'

const printing = new WeakSet<ShopController>()

/** While a print dialog is open, or about to be: screens lock their print buttons by it. */
export const isPrinting = (shop: ShopController): boolean => printing.has(shop)

/** Runs one print at a time; another one that is asked for meanwhile is dropped. A failure is told to the user. */
export async function runPrint(shop: ShopController, print: () => Promise<void>): Promise<void> {
  if (isPrinting(shop)) return
  printing.add(shop)
  shop.changed()
  try {
    await print()
  } catch (error) {
    shop.ports.notice(`Print fail: ${errorText(error)}`, true)
  } finally {
    printing.delete(shop)
    shop.changed()
  }
}
