/*
 * Builds the share sheet for a cash voucher: a title, a file stem, a short plain text and a
 * printable page, all from the same voucher. The direction of the money picks one of two word
 * sets, and those words run through every part. printVoucherOf starts from a single payment
 * record, finds its voucher with voucherOf and goes the same way.
 */
import type { ShopController } from '#core/shop/ShopController.ts'
import { money } from '#kit/formats/money.ts'
import { displayDate } from '../../access/dates.ts'
import { agencyDisplayName } from '../../papers/letterhead.ts'
import { AmountBox, PrintPage } from '../../papers/PrintPage.tsx'
import { PrintTable } from '../../papers/PrintTable.tsx'
import { showTourShareSheet } from '../../papers/showTourShareSheet.tsx'
import { againstLines, type CashVoucher, type PaymentRecord, voucherOf } from './cashVouchers.ts'

const receiptWords = { kind: 'Receipt', series: 'RV', party: 'Received From', by: 'Received By', signer: 'Customer' }
const paymentWords = { kind: 'Payment', series: 'PV', party: 'Paid To', by: 'Paid By', signer: 'Receiver' }

export function printCashVoucher(shop: ShopController, voucher: CashVoucher): Promise<void> {
  const { no, party, note, amount } = voucher
  // A receipt with no 7 becomes "Receipt Voucher 7" with the stem "RV_7", a payment "Payment
  // Voucher 7" with "PV_7".
  const words = voucher.isReceipt ? receiptWords : paymentWords
  // An empty mode counts as Cash, in the text and in the table alike.
  const [date, mode] = [displayDate(voucher.date), voucher.mode || 'Cash']
  const details = [
    [words.party, party],
    ['Date', date],
    ['Mode', mode],
    ...(note ? [['Note', note]] : []),
    [words.by, voucher.by],
  ]
  return showTourShareSheet(shop, {
    title: `${words.kind} Voucher ${no}`,
    stem: `${words.series}_${no}`,
    minHeight: 560,
    text: [`${words.kind} ${no}`, party, `${money(amount)} (${mode})`, date, `— ${agencyDisplayName(shop)}`].join('\n'),
    page: (
      <PrintPage
        title={`${words.kind} Voucher`}
        subtitle={no}
        signatures={['Prepared By', `${words.signer} Signature`, 'Authorized']}
      >
        <PrintTable headers={['Detail', 'Value']} flex={[1, 3]} rows={details} />
        <PrintTable headers={['Against']} rows={againstLines(shop, voucher).map((line) => [line])} />
        <AmountBox amount={amount} />
      </PrintPage>
    ),
  })
}

/** Shows the whole voucher that a payment record belongs to. */
export const printVoucherOf = (shop: ShopController, record: PaymentRecord): Promise<void> =>
  printCashVoucher(shop, voucherOf(shop, record))
