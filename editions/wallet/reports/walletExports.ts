import { formatDate } from '#core/formats/dates.ts'
import { errorText } from '#core/formats/texts.ts'
import { exportBackup } from '#core/shop/backup/backup.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { saveFile } from '#documents/files/saveFile.ts'
import { outputReport } from '#documents/reports/exportReport.ts'
import { notice } from '#kit/overlays/notice.ts'
import { walletBook } from '../book/shopWallet.ts'
import { walletShopName } from '../slips/walletPapers.ts'
import { type WalletPeriod, walletCsvHeader, walletCsvLine, walletReport } from './walletReport.ts'

const fileDate = (at: number) => formatDate(at, 'yyyyMMdd')

export function exportWalletPdf(shop: ShopController, period: WalletPeriod, isProfit: boolean): Promise<boolean> {
  return outputReport(shop, walletReport(walletBook(shop), period, isProfit), 'pdf', {
    fileName: `Tallivo_${isProfit ? 'Munafa' : 'EasyPaisa'}_${fileDate(Date.now())}`,
    letterhead: { name: walletShopName(shop) },
  })
}

const linesPerSlice = 4000

/** Oldest first. Years of lines are written in slices, so that the page keeps answering. */
export async function exportWalletCsv(shop: ShopController, { range, txs }: WalletPeriod): Promise<boolean> {
  const book = walletBook(shop)
  const slices = [`\ufeff${walletCsvHeader}\n`]
  for (let end = txs.length; end > 0; end -= linesPerSlice) {
    const slice = txs.slice(Math.max(0, end - linesPerSlice), end).reverse()
    slices.push(slice.map((tx) => `${walletCsvLine(book, tx)}\n`).join(''))
    await new Promise((next) => setTimeout(next))
  }
  const name = `Tallivo_EasyPaisa_${fileDate(range.start)}_${fileDate(range.end)}.csv`
  return saveFile(new Blob(slices), 'text/csv', name, 'EasyPaisa report')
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
