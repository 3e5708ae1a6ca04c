/*
 * Builds a workbook in a worker, which keeps the page responsive, and saves the bytes that come
 * back.
 */
import type { ShopController } from '#core/shop/ShopController.ts'
import { runInWorker } from '../background/runInWorker.ts'
import { saveFile } from '../files/saveFile.ts'
import type { WorksheetSpec } from './writeWorksheetXml.ts'

const mediaType = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet'

/** Saves sheets as a workbook that spreadsheet programs open; false when the user stopped it. */
export async function saveWorkbook(
  shop: ShopController,
  sheets: readonly WorksheetSpec[],
  name: string,
  title: string,
): Promise<boolean> {
  const open = () => new Worker(new URL('./workbook.worker.ts', import.meta.url), { type: 'module' })
  const file = await runInWorker(title, open, { sheets, shopName: shop.prefs.businessName })
  // A stopped run gives undefined and skips the saving; otherwise the result is that of saveFile.
  return file !== undefined && saveFile(new Uint8Array(file), mediaType, name, title)
}
