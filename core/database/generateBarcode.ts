import { products } from '../records/product.ts'
import type { Tx } from './Tx.ts'

/**
 * A barcode that no product carries: thirteen digits that every scanner reads, beginning with 2, which is kept free for
 * a shop's own numbers.
 */
export function generateBarcode(tx: Tx): string {
  for (;;) {
    const random = BigInt(`0x${tx.newUid()}`) % 10n ** 11n
    const digits = `2${String(random).padStart(11, '0')}`
    const barcode = digits + checkDigit(digits)
    if (!tx.find(products, 'barcode', barcode)) return barcode
  }
}

function checkDigit(digits: string): number {
  const sum = [...digits].reduce((sum, digit, place) => sum + Number(digit) * (place % 2 ? 3 : 1), 0)
  return (10 - (sum % 10)) % 10
}
