import { systemSource } from '#core/database/source.ts'
import { dayKey } from '#core/formats/dates.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { agencyCalls } from '../../access/agency.ts'
import { remainingPayable, type Supplier } from '../../parties/supplier.ts'
import { accounts, cashBankAccounts } from '../../posting/accounts.ts'
import { openTourPaymentSheet } from '../../travel/payments/openTourPaymentSheet.ts'
import { PayableTiles } from './PayableTiles.tsx'

/** Pays a supplier on any day, in cash or from a bank of choice. */
export async function showSupplierPaymentDialog(shop: ShopController, { uid, name }: Supplier): Promise<void> {
  const banks = cashBankAccounts(shop)
    .filter(({ code }) => code !== accounts.cash)
    .map(({ code, name }) => ({ value: code, label: `${code} — ${name}` }))
  const key = systemSource.newUid()
  await openTourPaymentSheet({
    title: 'Pay Supplier',
    subtitle: `${name} • auto-posts to ledger`,
    width: 520,
    due: remainingPayable(shop, uid),
    without: ['ref'],
    more: { bank: banks.at(0)?.value ?? accounts.bank },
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
    moreFields: ({ values, set }) =>
      values.method !== 'Cash' &&
      banks.length > 1 && (
        <Dropdown label="Bank Account" choices={banks} value={values.bank} onChange={(bank) => set({ bank })} />
      ),
    save: ({ amount, method, note, date, bank }) => {
      const account = method === 'Cash' ? accounts.cash : bank
      return agencyCalls(shop).paySupplier(uid, { amount, mode: method, notes: note, date: dayKey(date), account, key })
    },
  })
}
