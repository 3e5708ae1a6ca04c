/*
 * Two dialogs for the cash in hand: one sets what was in the drawer before the first entry, the
 * other records cash put in or taken out. The opening figure is written to the cash document among
 * the accounts, while a movement becomes a wallet entry of type `cash`. Both hand a refusal back
 * to the form as the result of `save`.
 */
import { refusalOf } from '#core/database/refusal.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { cashId, walletTxs } from '#editions/shared/wallet/walletTx.ts'
import { Segmented } from '#kit/buttons/Segmented.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { moneyIn, numberFieldText } from '#kit/formats/typedNumber.ts'
import { notice } from '#kit/overlays/notice.ts'
import { openForm } from '#kit/overlays/openForm.tsx'
import { bound } from '#kit/shapes/usePageForm.ts'
import { isDayLocked, walletBook } from '../book/shopWallet.ts'
import { walletCalls } from '../data.ts'
import { walletAccounts } from './walletAccount.ts'

export async function editOpeningCash(shop: ShopController): Promise<void> {
  await openForm({
    title: 'Opening cash',
    subtitle: 'Pehli entry se pehle galle mein kitna cash tha',
    width: 420,
    values: { amount: numberFieldText(walletBook(shop).openingCash) },
    fields: (form) => <NumberField label="Opening cash" hint="0" {...bound(form, 'amount')} />,
    save: async ({ amount }) => {
      // Name and kind go along each time, so the first save makes a complete document when there
      // is none yet.
      const cash = { name: 'Cash in hand', kind: 'cash', openingBalance: moneyIn(amount) }
      return refusalOf(await shop.db.upsertDoc(walletAccounts.write(cash, cashId)))
    },
  })
}

/**
 * The value is the sign by which the typed amount is multiplied.
 */
const directions = [
  { value: 1, label: 'Jama (dala)' },
  { value: -1, label: 'Nikala' },
]

/** The owner puts cash into the drawer or takes some out. */
export async function addCashAdjustment(shop: ShopController): Promise<void> {
  // Asked before the form opens, so nobody types for a closed day. `addWalletTx` checks again on
  // saving, as the day may be closed in the meantime.
  if (isDayLocked(shop, Date.now()))
    return notice('Aaj ki closing ho chuki hai. Pehle Daily Closing mein din dobara kholein.', true)
  // Made once per dialog and outside `save`, so a second press sends the same id and does not
  // store a second entry.
  const uid = walletTxs.newId()
  await openForm({
    title: 'Cash Jama / Nikala',
    width: 420,
    values: { sign: 1, amount: '', note: '' },
    fields: (form) => (
      <>
        <Segmented
          wide
          label="Jama ya nikala"
          choices={directions}
          value={form.values.sign}
          onChange={(sign) => form.set({ sign })}
        />
        <NumberField label="Raqam" size="cash" autoFocus {...bound(form, 'amount')} />
        <TextField label="Note (optional)" {...bound(form, 'note')} />
      </>
    ),
    save: async ({ sign, amount, note }) => {
      // 500 typed under "Nikala" is stored as -1 * 500 = -500.
      const values = { type: 'cash', amount: sign * moneyIn(amount), note: note.trim() }
      return refusalOf(await walletCalls(shop).addWalletTx(uid, values))
    },
  })
}
