/*
 * Opens the shared payment sheet for one supplier, with his remaining payable as the amount due,
 * and hands what was entered to the paySupplier operation.
 */
import { systemSource } from '#core/database/source.ts'
import { dayKey } from '#core/formats/dates.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { agencyCalls } from '../../access/agency.ts'
import { remainingPayable, type Supplier } from '../../parties/supplier.ts'
import { openTourPaymentSheet } from '../../travel/payments/openTourPaymentSheet.tsx'
import { PayableTiles } from './PayableTiles.tsx'

/** Pays a supplier on any day, in cash or from a bank of choice. */
export async function showSupplierPaymentDialog(shop: ShopController, { uid, name }: Supplier): Promise<void> {
  // Made once per opened dialog, not once per save. If the same payment is sent again, paySupplier
  // recognises the key and returns the stored payment's id instead of paying twice; a key made
  // inside save would defeat that.
  const key = systemSource.newUid()
  await openTourPaymentSheet({
    title: 'Pay Supplier',
    subtitle: `${name} • auto-posts to ledger`,
    width: 520,
    due: remainingPayable(shop, uid),
    without: ['ref'],
    texts: {
      amount: 'Amount (Rs.)',
      method: 'Payment Mode',
      date: 'Payment Date',
      note: 'Notes / Reference',
      noteHint: 'e.g. Cheque #1234 / partial payment',
      save: 'Pay & Sync Ledger',
      noAmount: 'Amount zaroori hai',
    },
    firstFields: () => <PayableTiles supplierId={uid} labels={['TOTAL PAYABLE', 'PAID', 'REMAINING']} />,
    // The sheet's names are mapped to those of the payout here, and the chosen date is reduced to
    // its day key.
    save: ({ amount, method, note, date, account }) =>
      agencyCalls(shop).paySupplier(uid, { amount, mode: method, notes: note, date: dayKey(date), account, key }),
  })
}
