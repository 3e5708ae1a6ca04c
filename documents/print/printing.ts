import { errorText } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'

const printing = new WeakSet<ShopController>()

/** While a print dialog is open, or about to be: screens lock their print buttons by it. */
export const isPrinting = (shop: ShopController): boolean => printing.has(shop)

/** Runs one print at a time. False when it was dropped because another one runs, or failed and the user was told. */
export async function runPrint(shop: ShopController, print: () => Promise<void>): Promise<boolean> {
  if (isPrinting(shop)) return false
  printing.add(shop)
  shop.changed()
  try {
    await print()
    return true
  } catch (error) {
    shop.ports.notice(`Print fail: ${errorText(error)}`, true)
    return false
  } finally {
    printing.delete(shop)
    shop.changed()
  }
}

const pause = 500
const mostPauses = 60

/**
 * For a paper that may not be lost, such as a kitchen ticket or the next customer's bill: it waits for the print that is
 * under way.
 */
export async function printInTurn(shop: ShopController, title: string, print: () => Promise<void>): Promise<boolean> {
  for (let pauses = 0; isPrinting(shop); pauses++) {
    if (pauses === mostPauses) {
      shop.ports.notice(`Print fail: printer masroof hai (${title})`, true)
      return false
    }
    await new Promise((resolve) => setTimeout(resolve, pause))
  }
  return runPrint(shop, print)
}
