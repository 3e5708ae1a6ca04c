import { accepted } from '#core/database/refusal.ts'
import { dotted } from '#core/formats/texts.ts'
import { filledRows } from '#core/receipts/receipt.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { sendPaper } from '#editions/shared/papers/paper.tsx'
import { closedDayText } from '#editions/shared/wallet/walletClosing.ts'
import {
  isMoneyKind,
  type WalletTx,
  walletPaidNow,
  walletTxLabel,
  walletTxTitle,
} from '#editions/shared/wallet/walletTx.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { showFeedbackAnimation } from '#kit/feedback/showFeedbackAnimation.ts'
import { dateTimeText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { openSheet } from '#kit/overlays/openSheet.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { customerAccountText } from '../accounts/bankCatalogue.ts'
import { isDayLocked, walletBook } from '../book/shopWallet.ts'
import { type WalletBook, walletAccountLabel } from '../book/walletBook.ts'
import { counterKinds } from '../book/walletTxProblem.ts'
import { walletCalls } from '../data.ts'
import { printWalletSlip, txNow, walletSlipPaper } from '../slips/walletPapers.ts'
import { openWalletEntryForm } from './openWalletEntryForm.tsx'
import { WalletTxForm } from './WalletTxForm.tsx'

const actions = {
  print: printWalletSlip,
  async share(shop: ShopController, tx: WalletTx) {
    if (await sendPaper(shop, walletSlipPaper(shop, tx)))
      showFeedbackAnimation({
        kind: 'receiptSent',
        title: 'Slip bhej di!',
        detail: money(tx.amount),
        note: tx.customerName,
      })
  },
  edit: (shop: ShopController, tx: WalletTx) =>
    counterKinds.includes(tx.type)
      ? openPage(<WalletTxForm edited={tx} />)
      : openWalletEntryForm(shop, tx.type, { edited: tx }),
  async delete(shop: ShopController, tx: WalletTx) {
    const text = 'Ye transaction hamesha ke liye delete ho jayegi.'
    if (!(await confirmDelete({ title: 'Delete?', text }))) return
    accepted(await walletCalls(shop).deleteWalletTx(tx.uid))
    notice('Transaction delete ho gayi')
  },
}

/** Shows all of a transaction, and prints, shares, edits or deletes it. */
export async function openWalletTxActions(shop: ShopController, uid: string): Promise<void> {
  const book = walletBook(shop)
  const tx = book.transactions.get(uid)
  if (!tx) return
  const isLocked = isDayLocked(shop, tx.createdAt)
  const chosen = await openSheet<keyof typeof actions>({
    title: walletTxTitle(tx),
    content: () => (
      <Stack gap={4}>
        {detailRows(book, txNow(shop, tx)).map(([label, value]) => (
          <KeyValueRow key={label} label={label} value={value} />
        ))}
        {isLocked && (
          <InfoBox tone="warning" icon="lock">
            {closedDayText}
          </InfoBox>
        )}
      </Stack>
    ),
    foot: (close) => (
      <Stack grow>
        <Grid columns={[2, 2]} gap={8}>
          {(isMoneyKind(tx.type) || tx.type === 'wasooli') && (
            <>
              <Button kind="primary" icon="printer" label="Print" onPress={() => close('print')} />
              <Button kind="send" icon="share" label="Share" onPress={() => close('share')} />
            </>
          )}
          {tx.type !== 'cash' && <Button icon="edit" label="Edit" disabled={isLocked} onPress={() => close('edit')} />}
          <Button kind="danger" icon="delete" label="Delete" disabled={isLocked} onPress={() => close('delete')} />
        </Grid>
      </Stack>
    ),
  })
  if (chosen) await actions[chosen](shop, tx)
}

function detailRows(book: WalletBook, tx: WalletTx) {
  const { type } = tx
  const unlessZero = (amount: number) => (amount ? money(amount) : '')
  return filledRows([
    ['Qisam', walletTxLabel(tx)],
    ['Account', type === 'cash' ? '' : walletAccountLabel(book, tx.accountId, tx.accountName)],
    ['Kahan gaye', type === 'self' ? walletAccountLabel(book, tx.toAccountId, tx.toAccountName) : ''],
    ['Raqam', money(Math.abs(tx.amount))],
    ['Charges', unlessZero(tx.charges)],
    ['Laagat / fee', unlessZero(tx.cost)],
    ['Commission', unlessZero(tx.commission)],
    ['Udhaar', tx.udhaar > 0 ? `${money(tx.udhaar)} (abhi mile ${money(walletPaidNow(tx))})` : ''],
    ['Munafa', type === 'cash' || type === 'wasooli' ? '' : money(tx.profit)],
    ['Kharcha', tx.cat],
    ['Customer', tx.customerName],
    ['Mobile / A/C', tx.phone],
    [type === 'buy' ? 'Kis se aaya' : 'Kis mein gaya', dotted(customerAccountText(tx), tx.custTitle)],
    ['CNIC', tx.cnic.replace(/^(\d{5})(\d{7})(\d)$/, '$1-$2-$3')],
    ['TID', tx.tid],
    ['Note', tx.note],
    ['Waqt', dateTimeText(tx.createdAt)],
  ])
}
