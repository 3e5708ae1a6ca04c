import { type Expense, expenses } from '#core/closing/expense.ts'
import { refusalOf } from '#core/database/refusal.ts'
import { quantityText } from '#core/formats/numberText.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { Chips } from '#kit/buttons/Chips.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { moneyIn } from '#kit/formats/typedNumber.ts'
import type { IconKey } from '#kit/icons/IconKey.ts'
import { openForm } from '#kit/overlays/openForm.tsx'
import { PaymentDay, PaymentWay } from './PaymentWay.tsx'

/** Writes down an expense, or changes the given one. */
export async function openExpenseForm(shop: ShopController, expense?: Expense): Promise<void> {
  const { title, category, method, note, dateTimestamp: date } = expense ?? expenses.make({})
  await openForm({
    title: expense ? 'Kharcha badlein' : 'Naya kharcha',
    icon: 'expense',
    values: { title, category, method, note, date, amount: expense ? quantityText(expense.amount) : '' },
    fields: ({ values, set }) => (
      <>
        <TextField label="Title * (e.g. Bijli bill)" value={values.title} onChange={(title) => set({ title })} />
        <NumberField label="Amount" required value={values.amount} onChange={(amount) => set({ amount })} />
        <PaymentWay value={values.method} onChange={(method) => set({ method })} />
        <Chips
          label="Category"
          choices={expenseCategories.map(({ name, icon }) => ({ value: name, label: name, icon }))}
          value={values.category}
          onChange={(category) => set({ category })}
        />
        <TextField label="Note" value={values.note} onChange={(note) => set({ note })} />
        <PaymentDay value={values.date} onChange={(date) => set({ date })} />
      </>
    ),
    save: async ({ title, amount, category, method, note, date }) => {
      const spent = moneyIn(amount)
      if (!title.trim() || spent <= 0) return 'Title aur amount likhein'
      const typed = { title: title.trim(), amount: spent, category, method, note: note.trim() }
      return refusalOf(await shop.db.saveExpense({ ...expense, ...typed, dateTimestamp: date || Date.now() }))
    },
  })
}

/** What a shop spends money on besides its goods. */
const expenseCategories: readonly { name: string; icon: IconKey }[] = [
  { name: 'General', icon: 'expense' },
  { name: 'Bijli / Gas', icon: 'bill' },
  { name: 'Kiraya', icon: 'store' },
  { name: 'Tankhwah', icon: 'salary' },
  { name: 'Chai / Khana', icon: 'food' },
  { name: 'Petrol / Safar', icon: 'fuel' },
  { name: 'Marammat', icon: 'repair' },
]

export const expenseIcon = (category: string): IconKey =>
  expenseCategories.find(({ name }) => name === category)?.icon ?? 'expense'
