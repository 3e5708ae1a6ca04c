/*
 * Asks for an expense in one short form and writes it through the hardware database, either as a
 * new record or as changes to an existing one. The amount is text while it is typed and is parsed
 * for the check, the record and the closing notice.
 */
import { changedValues } from '#core/database/documents/docFamily.ts'
import { refusalOf } from '#core/database/refusal.ts'
import { paymentMethods } from '#editions/shopTemplate/parties/payment.ts'
import { Chips } from '#kit/buttons/Chips.tsx'
import { DateField } from '#kit/fields/DateField.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { money } from '#kit/formats/money.ts'
import { numberFieldText, numberIn } from '#kit/formats/typedNumber.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { openForm } from '#kit/overlays/openForm.tsx'
import { bound } from '#kit/shapes/usePageForm.ts'
import { type HardwareStore, hardwareDb } from '../kind.ts'
import { type BooksExpense, expenseCategories, expenses, sourceLabel } from './expense.ts'

const categories = expenseCategories.map(({ key, label, icon }) => ({ value: key, label, icon }))
/**
 * The payment methods are relabelled from the payer's side, so cash reads Galla here.
 */
const sources = paymentMethods.map(({ value }) => ({ value, label: sourceLabel(value) }))

/** The form of an `expense`, or of a new one of this category. */
export async function quickExpenseDialog(books: HardwareStore, category = 'chai', expense?: BooksExpense) {
  const db = hardwareDb(books.shop)
  // Made once per dialog, not per save, so a second try after a refusal uses the same uid.
  const newId = expenses.newId()
  // These defaults fill in only what is undefined. An existing expense keeps its own category and
  // `category` matters for a new one.
  const { cat = category, method = 'cash', date = Date.now(), note = '' } = expense ?? {}
  const saved = await openForm({
    title: expense ? 'Kharcha badlein' : 'Naya kharcha',
    icon: 'expense',
    values: { cat, method, date, note, amount: numberFieldText(expense?.amount) },
    fields: (form) => (
      <>
        <Chips label="Kharche ki qisam" choices={categories} {...bound(form, 'cat')} />
        <NumberField label="Raqam (Rs.)" {...bound(form, 'amount')} />
        <TextField label="Tafseel (jaise bijli bill October, chai 3 cup)" {...bound(form, 'note')} />
        <Panes stackBelow={0}>
          <Dropdown label="Kahan se diya" choices={sources} {...bound(form, 'method')} />
          <DateField label="Tareekh" value={form.values.date} onChange={(date) => form.set({ date })} />
        </Panes>
      </>
    ),
    async save(typed) {
      // Answers before any database call; `checkAmount` refuses with the same text.
      if (numberIn(typed.amount) <= 0) return 'Raqam likhein'
      const values = { ...typed, amount: numberIn(typed.amount), note: typed.note.trim() }
      // Sends just the fields that differ. `by` is not among the values, so a change leaves the
      // first author in place.
      if (expense) return refusalOf(await db.changeExpense(expense.uid, changedValues(expense, values)))
      return refusalOf(await db.addExpense(newId, { ...values, by: books.shop.account.email }))
    },
  })
  // Falsy when the form was closed without saving, and then no notice appears. `saved.amount` is
  // still the typed text.
  if (saved) notice(`Kharcha save: ${money(numberIn(saved.amount))}`)
}
