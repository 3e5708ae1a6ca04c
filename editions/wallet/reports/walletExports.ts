import { formatDate } from '#core/formats/dates.ts'
import { errorText } from '#core/formats/texts.ts'
import { exportBackup } from '#core/shop/backup/backup.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { saveFile } from '#documents/files/saveFile.ts'
import { outputReport } from '#documents/reports/exportReport.ts'
import { saveWorkbook } from '#documents/workbook/saveWorkbook.ts'
import { notice } from '#kit/overlays/notice.ts'
import { walletBook } from '../book/shopWallet.ts'
import { walletShopName } from '../slips/walletPapers.ts'
import { type WalletPeriod, walletReport, walletSheetHeader, walletSheetRow } from './walletReport.ts'

const fileDate = (at: number) => formatDate(at, 'yyyyMMdd')

export function exportWalletPdf(shop: ShopController, period: WalletPeriod, isProfit: boolean): Promise<boolean> {
  return outputReport(shop, walletReport(walletBook(shop), period, isProfit), 'pdf', {
    fileName: `Tallivo_${isProfit ? 'Munafa' : 'EasyPaisa'}_${fileDate(Date.now())}`,
    letterhead: { name: walletShopName(shop) },
  })
}

const rowsPerSlice = 4000

/** Oldest first. Years of rows are written in slices, so that the page keeps answering. */
export async function exportWalletSheet(shop: ShopController, { range, txs }: WalletPeriod): Promise<boolean> {
  const book = walletBook(shop)
  const rows: string[][] = []
  for (let end = txs.length; end > 0; end -= rowsPerSlice) {
    for (const tx of txs.slice(Math.max(0, end - rowsPerSlice), end).reverse()) rows.push(walletSheetRow(book, tx))
    await new Promise((next) => setTimeout(next))
  }
  const title = 'EasyPaisa report'
  const sheet = { name: title, header: walletSheetHeader, rows, titleLines: [[`${walletShopName(shop)} - ${title}`]] }
  const name = `Tallivo_EasyPaisa_${fileDate(range.start)}_${fileDate(range.end)}.xlsx`
  return saveWorkbook(shop, [sheet], name, title)
}

export async function exportWalletBackup(shop: ShopController): Promise<void> {
  notice('Backup ban raha hai...')
  try {
    const { bytes, name } = await exportBackup(shop)
    const fileName = name.replace('quorvane_backup', 'Tallivo_backup')
    if (saveFile(new Uint8Array(bytes), 'application/octet-stream', fileName))
      notice('Backup file tayyar - sambhal kar rakhein (Drive / WhatsApp).')
    else notice('Backup nahi ban saka.', true)
  } catch (error) {
    notice(`Backup error: ${errorText(error)}`, true)
  }
}
