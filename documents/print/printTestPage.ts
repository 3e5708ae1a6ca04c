import { formatDate } from '#core/formats/dates.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { runPrint } from './printing.ts'
import { printTextSlip } from './printTextSlip.ts'
import { centred, slipPaper } from './slipText.ts'

/** Shows whether the printer writes, how wide, and on which paper. */
export const printTestPage = (shop: ShopController): Promise<unknown> =>
  runPrint(shop, () => {
    const { paperSize, businessName } = shop.prefs
    return printTextSlip([printerTestPageText(paperSize, businessName)], paperSize, 'Test page')
  })

export function printerTestPageText(paper: string, shopName: string, now = Date.now()): string {
  const { columns } = slipPaper(paper)
  return [
    '='.repeat(columns),
    centred(shopName.trim() || 'Tallivo', columns),
    centred('PRINTER TEST PAGE', columns),
    '-'.repeat(columns),
    `Paper : ${paper}`,
    `Time  : ${formatDate(now, 'yyyy-MM-dd HH:mm')}`,
    '-'.repeat(columns),
    centred('Yeh saaf parha ja raha hai', columns),
    centred('to printer theek hai.', columns),
    '='.repeat(columns),
  ].join('\n')
}
