/*
 * Lays out one voucher as a printable page and opens it in the share sheet, under the voucher's
 * number. Account keys become labels and the total is also written in words; the narration appears
 * only if there is one.
 */
import { amountOrNothing, amountText } from '#core/formats/numberText.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { amountInWords } from '#kit/formats/numberWords.ts'
import { displayDate } from '../../access/dates.ts'
import { PrintNote, PrintPage } from '../../papers/PrintPage.tsx'
import { PrintTable } from '../../papers/PrintTable.tsx'
import { showTourShareSheet } from '../../papers/showTourShareSheet.tsx'
import { accountLabel } from '../../parties/accountOptions.ts'
import { type EntryVoucher, voucherTypeLabel } from './entryVoucher.ts'

export function printEntryVoucher(shop: ShopController, voucher: EntryVoucher): Promise<void> {
  const { doc_no, type, date, rows, total, narration } = voucher
  // The one `total`, which is the sum of the debits, stands under both columns. That works because
  // `saveJournal` refuses a voucher whose sides differ by more than its small tolerance. A type
  // without a label is headed "ENTRY VOUCHER".
  return showTourShareSheet(shop, {
    title: `Entry Voucher ${doc_no}`,
    stem: doc_no,
    minHeight: 600,
    page: (
      <PrintPage
        title={(voucherTypeLabel(type) ?? 'Entry Voucher').toUpperCase()}
        subtitle={`No: ${doc_no}`}
        extra={`Date: ${displayDate(date)}`}
        logo={50}
        signatures={['Prepared By', 'Checked By', 'Approved By']}
      >
        <PrintTable
          headers={['#', 'Account', 'Description', 'Debit', 'Credit']}
          flex={[1, 6, 6, 2.5, 2.5]}
          right={[3, 4]}
          rows={rows.map(({ acc, desc, dr, cr }, at) => [
            at + 1,
            accountLabel(shop, acc),
            desc,
            amountOrNothing(dr),
            amountOrNothing(cr),
          ])}
          total={['', 'Total', '', amountText(total), amountText(total)]}
        />
        <PrintNote>Amount in Words: {amountInWords(total)}</PrintNote>
        {narration && <PrintNote>Narration: {narration}</PrintNote>}
      </PrintPage>
    ),
  })
}
