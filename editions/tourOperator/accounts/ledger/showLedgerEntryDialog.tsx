/*
 * Opens the form for a manual ledger entry, where one side is cash or a bank and the other an
 * account of the user's choice. The user thinks in money in or out; `postingOf` turns that into a
 * debit and a credit account. The preview in the form and the final save both go through it, so
 * the user sees the posting that will be sent. The form holds the entry as typed, and the amount
 * becomes a number only in `postingOf`.
 */
import { refusalOf } from '#core/database/refusal.ts'
import { amountText } from '#core/formats/numberText.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { Chips } from '#kit/buttons/Chips.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { amountInWords } from '#kit/formats/numberWords.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { type FormState, openForm } from '#kit/overlays/openForm.tsx'
import { bound } from '#kit/shapes/usePageForm.ts'
import { Card } from '#kit/surfaces/Card.tsx'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { agencyCalls } from '../../access/agency.ts'
import { requireAgencyRight } from '../../access/agencyUser.ts'
import { EntryDayField } from '../../access/EntryDayField.tsx'
import { AccountPicker } from '../../parties/AccountPicker.tsx'
import { accountLabel, cashBankOptions } from '../../parties/accountOptions.ts'
import { accounts, isCashOrBank, modeForAccount } from '../../posting/accounts.ts'
import type { Posting } from '../../posting/postings.ts'

/**
 * `cash` and `counter` are account keys and keep their meaning in both directions; which of them
 * is debited follows from `direction` alone.
 */
interface Entry {
  direction: 'in' | 'out'
  cash: string
  counter: string
  amount: string
  ref: string
  desc: string
  date: string
}

/**
 * Just the wording depends on the direction. Switching it leaves the chosen accounts and the typed
 * amount as they are.
 */
const words = {
  in: {
    direction: 'Credit (Inflow) — paisa aaya',
    cash: 'Received In (Cash / Bank)',
    counter: 'Received From (Customer / Account)',
    example: 'e.g. Advance received for hotel voucher',
  },
  out: {
    direction: 'Debit (Outflow) — paisa gaya',
    cash: 'Paid From (Cash / Bank)',
    counter: 'Paid To (Supplier / Account)',
    example: 'e.g. Payment to Makkah hotel supplier',
  },
}

const directions = (['in', 'out'] as const).map((value) => ({ value, label: words[value].direction }))

/**
 * Money in debits the cash account and credits the other one; money out swaps them. With 1,000
 * received from a client into cash, cash is the debit and the client the credit, each for 1,000.
 */
function postingOf({ direction, cash, counter, amount }: Entry): Posting {
  const [debit, credit] = direction === 'in' ? [cash, counter] : [counter, cash]
  return { debit, credit, amount: numberIn(amount) }
}

/** One movement of money between a cash or bank account and any other. From a cash account's statement it starts there. */
export async function showLedgerEntryDialog(shop: ShopController, account = ''): Promise<void> {
  requireAgencyRight(shop, 'ledger:c')
  // An account that is neither cash nor bank becomes the other side, against the standard cash
  // account. Opened from a client's statement, the form thus needs no account picked. With cash or
  // a bank given, the other side starts empty.
  const [cash, counter] = isCashOrBank(account) ? [account, ''] : [accounts.cash, account]
  await openForm<Entry>({
    title: 'New Ledger Entry',
    values: { direction: 'in', cash, counter, amount: '', ref: '', desc: '', date: '' },
    fields: (form) => <EntryFields shop={shop} form={form} />,
    saveLabel: '✅ Post Entry',
    saved: '✅ Ledger entry post ho gayi.',
    // Nothing is checked here. A refusal by the operation comes back through `refusalOf` as the
    // result of the save.
    save: async (entry) => {
      // The mode follows from the cash or bank account, whichever direction the money goes, so the
      // user is not asked for it.
      const details = {
        desc: entry.desc.trim(),
        ref: entry.ref.trim(),
        date: entry.date,
        mode: modeForAccount(entry.cash),
      }
      return refusalOf(await agencyCalls(shop).postManualEntry({ ...postingOf(entry), ...details }))
    },
  })
}

function EntryFields({ shop, form }: { shop: ShopController; form: FormState<Entry> }) {
  const { values, set } = form
  const text = words[values.direction]
  // Worked out anew on each render, so the preview follows each change of direction, account or
  // amount.
  const { debit, credit, amount } = postingOf(values)
  // A side that is not chosen yet shows a dash, as there is no key to look up.
  const label = (key: string) => (key ? accountLabel(shop, key) : '—')
  return (
    <>
      <Chips
        label="Direction"
        choices={directions}
        value={values.direction}
        onChange={(direction) => set({ direction })}
      />
      <Panes shares={[3, 2]}>
        <Dropdown label={text.cash} choices={cashBankOptions(shop)} {...bound(form, 'cash')} />
        <EntryDayField label="Date" {...bound(form, 'date')} />
      </Panes>
      <AccountPicker label={text.counter} withoutCash {...bound(form, 'counter')} />
      <Panes>
        <NumberField label="Amount (Rs.)" {...bound(form, 'amount')} />
        <TextField label="Reference" hint="RCP-001 / cheque no" {...bound(form, 'ref')} />
      </Panes>
      <TextField label="Description *" hint={text.example} {...bound(form, 'desc')} />
      <Card flat space="small">
        <Text size="label">POSTING PREVIEW</Text>
        <KeyValueRow label={`Dr: ${label(debit)}`} value={amountText(amount)} />
        <KeyValueRow label={`Cr: ${label(credit)}`} value={amountText(amount)} />
        {amount > 0 && (
          <Text size="small" tone="muted">
            {amountInWords(amount)}
          </Text>
        )}
      </Card>
    </>
  )
}
