/*
 * Opens the payment sheet for one document and passes what is entered to the
 * receiveDocumentPayment operation. Whether it is a refund is settled once at the start and turns
 * the title, the account label and the preview. Total, paid and balance are also read once, before
 * the sheet opens.
 */
import { dotted } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { money } from '#kit/formats/money.ts'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { agencyCalls } from '../../access/agency.ts'
import { cashBankAccounts, findAccount } from '../../posting/accounts.ts'
import { documentLeft, documentPaid } from '../payments/openDues.ts'
import { openTourPaymentSheet } from '../payments/openTourPaymentSheet.tsx'
import { billedName } from './documentTexts.ts'
import { documentNumber, documentSellTotal, isRefundDocument, type LineDocument } from './lineDocument.ts'

/** Takes money against a saved document, or for a refund pays it back. */
export async function openDocumentReceiveDialog(shop: ShopController, document: LineDocument): Promise<void> {
  const isRefund = isRefundDocument(document)
  const due = documentLeft(shop, document)
  const banner = [
    billedName(shop, document),
    `Total ${money(documentSellTotal(document))}`,
    `Wasool ${money(documentPaid(shop, document))}`,
    `Baqi ${money(due)}`,
  ]
  // For a receipt the chosen account is debited and the customer credited; a refund swaps the two.
  // An account named Bank gives "Bank Dr / Customer (1100) Cr" for a receipt. A code that finds no
  // account is shown as it is.
  const posting = (code: string) => {
    const sides = [findAccount(shop, code)?.name ?? code, 'Customer (1100)']
    const [debit, credit] = isRefund ? sides.toReversed() : sides
    return `Posting: ${debit} Dr / ${credit} Cr`
  }
  await openTourPaymentSheet({
    title: `${isRefund ? 'Refund Pay' : 'Receive'} — ${documentNumber(document)}`,
    width: 520,
    due,
    accounts: cashBankAccounts(shop),
    texts: {
      amount: 'Amount (Rs.)',
      method: isRefund ? 'Paid From' : 'Received In',
      note: 'Remarks',
      noteHint: 'Ref / cheque no',
      save: '✅ Save Receiving',
    },
    saved: '✅ Wasooli ledger mein post ho gayi.',
    firstFields: () => <InfoBox>{dotted(...banner)}</InfoBox>,
    preview: (_, { method }) => (
      <Text size="small" tone="muted">
        {posting(method)}
      </Text>
    ),
    // The method is an account code. The operation reads the document again by its uid and refuses
    // an amount that is not above 0.
    save: ({ amount, method, note }) =>
      agencyCalls(shop).receiveDocumentPayment(document.uid, { amount, account: method, note }),
  })
}
