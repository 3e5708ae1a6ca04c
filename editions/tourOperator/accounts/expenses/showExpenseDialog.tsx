/*
 * Opens the form in which an expense is recorded or edited, with an optional picture of its
 * receipt. `startOf` turns a record into the texts that the fields hold, the form keeps them while
 * the user types, and `save` turns them back into a record entry for the `saveExpense` operation.
 * A text returned from `save` is the reason why it was not done. The picture stays in the form's
 * values until then, so picking one stores nothing by itself.
 */
import { refusalOf } from '#core/database/refusal.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { textChoices } from '#kit/buttons/Chips.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { type FormState, openForm } from '#kit/overlays/openForm.tsx'
import { openSheet } from '#kit/overlays/openSheet.tsx'
import { ZoomPhoto } from '#kit/pictures/ZoomPhoto.tsx'
import { bound } from '#kit/shapes/usePageForm.ts'
import { agencyCalls } from '../../access/agency.ts'
import { requireAgencyRight } from '../../access/agencyUser.ts'
import { EntryDayField } from '../../access/EntryDayField.tsx'
import { photoSource, pickPhotoBase64, useRecordPhoto } from '../../papers/photos.ts'
import { saveTarget } from '../../posting/batch.ts'
import { accountOf, WayFields, wayOf } from '../../travel/payments/WayFields.tsx'
import { type Expense, expenseCategories, expenses, receiptSlot } from './expense.ts'

/**
 * Without an expense it starts from an empty record's defaults, such as category Miscellaneous and
 * mode Cash. An amount of 0 becomes an empty field and 1500 becomes "1500.00". A record that has
 * just a description shows it as the title.
 */
const startOf = (expense = expenses.make()) => ({
  date: expense.expense_date,
  ...wayOf(expense.payment_mode, expense.pay_acc),
  category: expense.category,
  title: expense.title || expense.description,
  amount: expense.amount ? expense.amount.toFixed(2) : '',
  receiptNo: expense.receipt_no,
  notes: expense.notes,
  /** a newly picked one */
  picture: '',
})

type Typed = ReturnType<typeof startOf>

export async function showExpenseDialog(shop: ShopController, expense?: Expense): Promise<void> {
  requireAgencyRight(shop, expense ? 'expenses:e' : 'expenses:c')
  // Taken once as the dialog opens, not inside `save`, so a second try after a refusal goes to the
  // same target as the first.
  const target = saveTarget(expenses, expense)
  await openForm<Typed>({
    title: expense ? 'Edit Expense' : 'Record New Expense',
    subtitle: 'Auto-posts to financial ledger',
    values: startOf(expense),
    fields: (form) => <ExpenseFields form={form} expense={expense} />,
    saveLabel: 'Save Expense & Sync Ledger',
    saved: '✅ Expense ledger ke saath sync ho gaya.',
    save: async (typed) => {
      const title = typed.title.trim()
      if (!title) return 'Expense Title zaroori hai'
      // The title is written to `description` too, so an edit leaves no older text there. The
      // amount is still unchecked at this point; the operation refuses one that is not above 0,
      // and `refusalOf` brings that answer back to the form.
      const entry = {
        category: typed.category,
        title,
        description: title,
        amount: numberIn(typed.amount),
        expense_date: typed.date,
        payment_mode: typed.mode,
        pay_acc: accountOf(typed),
        receipt_no: typed.receiptNo.trim(),
        notes: typed.notes.trim(),
      }
      // An empty `picture` means that none was picked in this dialog, so the argument goes as
      // undefined, not as an empty image.
      return refusalOf(await agencyCalls(shop).saveExpense(entry, target, typed.picture || undefined))
    },
  })
}

function ExpenseFields({ form, expense }: { form: FormState<Typed>; expense?: Expense }) {
  // The expense's own category may be missing from the fixed list, and adding it keeps the
  // dropdown's value among its choices. The Set drops it when it is already there.
  const categories = new Set([...expenseCategories, ...(expense ? [expense.category] : [])])
  // The picture saved earlier, shown until a new one is picked: the form's own picture comes
  // first.
  const stored = useRecordPhoto(expense?.uid, receiptSlot)
  return (
    <>
      <Panes>
        <EntryDayField label="Date" {...bound(form, 'date')} />
        <WayFields label="Payment Mode" way={form.values} onChange={form.set} />
      </Panes>
      <Dropdown label="Category" choices={textChoices([...categories])} {...bound(form, 'category')} />
      <TextField
        label="Expense Title / Description *"
        hint="e.g. Office Electricity Bill July 2026"
        autoFocus
        {...bound(form, 'title')}
      />
      <Panes>
        <NumberField label="Amount (Rs.) *" hint="e.g. 25000" {...bound(form, 'amount')} />
        <TextField label="Receipt / Bill Ref No" hint="e.g. REC-8901" {...bound(form, 'receiptNo')} />
      </Panes>
      <TextField
        label="Notes / Extra Details"
        hint="Optional notes or recipient details…"
        lines={2}
        {...bound(form, 'notes')}
      />
      <ReceiptPicture picture={form.values.picture || stored} onPick={(picture) => form.set({ picture })} />
    </>
  )
}

function ReceiptPicture({ picture, onPick }: { picture: string; onPick: (picture: string) => void }) {
  async function pick() {
    const picked = await pickPhotoBase64(1400)
    // Leaving the picker without a photo keeps the picture that was there.
    if (picked) onPick(picked)
  }
  const view = () =>
    openSheet({
      title: 'Receipt',
      width: 720,
      content: () => <ZoomPhoto source={photoSource(picture)} label="Receipt" />,
    })
  return (
    <Stack row wrap>
      <Button
        kind="link"
        enter="skip"
        icon={picture ? 'done' : 'photo'}
        label={picture ? 'Receipt image attached' : 'Attach receipt image (optional)'}
        onPress={pick}
      />
      {picture && <Button kind="link" enter="skip" icon="eye" label="View" onPress={view} />}
    </Stack>
  )
}
