/*
 * Holds the expense form and the menus that open from an expense or an item purchase. The menus
 * are lists in which an action the person may not use is replaced by false, and their entries lead
 * to documents, to the forms or to the agency's calls. A permission is checked when a menu is
 * built, and the expense form checks again when it is opened. `showsBuyRate` is the shared rule on
 * who sees a cost, used here and by the purchase form and cards.
 */
import { changedValues } from '#core/database/documents/docFamily.ts'
import { accepted, refusalOf } from '#core/database/refusal.ts'
import { say } from '#core/formats/say.ts'
import { dotted } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { binder } from '#editions/shared/airTickets/ticketFields.tsx'
import { settingsOf } from '#editions/shared/settings/settingsDocument.ts'
import { Switch } from '#kit/buttons/Switch.tsx'
import { DateField } from '#kit/fields/DateField.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { namedChoices } from '#kit/fields/namedChoices.ts'
import { TextField } from '#kit/fields/TextField.tsx'
import { money } from '#kit/formats/money.ts'
import { moneyIn, numberFieldText } from '#kit/formats/typedNumber.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { openForm } from '#kit/overlays/openForm.tsx'
import { accessOf, agencyCalls, requirePermission } from '../agency.ts'
import { openItemBuyForm } from '../pages.tsx'
import { expenseDocument, itemDocument } from '../papers/moneyDocuments.ts'
import { documentActions } from '../papers/shareMenu.ts'
import { agencyProfile } from '../settings/profile.ts'
import { chooseAction, ModeField, type RecordAction } from '../shell/pageParts.tsx'
import { type AgencyExpense, type ExpenseValues, expenses, type ItemBuy } from './expense.ts'

/** Adds an expense, or edits the given one. */
export async function showExpenseForm(shop: ShopController, expense?: AgencyExpense): Promise<void> {
  // Stands first so that nothing is prepared or opened without permission. Changing an expense
  // needs "edit", adding one needs "expenses".
  requirePermission(shop, expense ? 'edit' : 'expenses')
  const uid = expense?.uid ?? expenses.newId()
  // The expense's own category is handed over with the configured ones, as it may no longer be
  // among them.
  const known = namedChoices(settingsOf(shop, agencyProfile).expenseCats, expense?.category)
  // A new expense starts with the first known category. If there is none, the category is empty,
  // and the form opens with the field for a new name.
  const {
    category = known[0]?.value ?? '',
    desc = '',
    paidFrom = 'Cash',
    paid = true,
    date = 0,
    amount,
  }: Partial<AgencyExpense> = expense ?? {}
  const start = { category, desc, paidFrom, paid, date, amount: numberFieldText(amount), newCategory: '' }
  // `newCategory` is taken out because it belongs to the form and not to the stored expense. Its
  // trimmed text counts only when the category is empty: an empty category with " Tea " typed is
  // stored as "Tea", while a chosen category wins over any leftover text.
  const expenseOf = ({ newCategory, ...typed }: typeof start): ExpenseValues => ({
    ...typed,
    date: typed.date || Date.now(),
    category: typed.category || newCategory.trim(),
    desc: typed.desc.trim(),
    amount: moneyIn(typed.amount),
  })
  // The empty value marks the choice of a new category. The form shows the name field for it, and
  // `expenseOf` falls back on that name, so all three must agree on the empty text.
  const categories = [...known, { value: '', label: say('+ New category', '+ Nayi category') }]
  const calls = agencyCalls(shop)
  await openForm({
    title: expense ? 'Expense edit' : say('New Expense', 'Naya Expense'),
    icon: 'expense',
    values: start,
    fields: ({ values, set }) => {
      const bind = binder(values, set)
      return (
        <>
          <Dropdown label="Category" choices={categories} {...bind('category')} />
          {!values.category && (
            <TextField label={say('New category name', 'Nayi category ka naam')} {...bind('newCategory')} />
          )}
          <TextField label="Detail" hint={say('Electricity bill / tea', 'Bijli bill / chai-paani')} {...bind('desc')} />
          <Panes stackBelow={300}>
            <NumberField label={say('Amount', 'Raqam')} required {...bind('amount')} />
            <DateField label="Date" {...bind('date')} value={values.date || Date.now()} />
          </Panes>
          <ModeField label={say('Paid from', 'Kahan se diya')} {...bind('paidFrom')} />
          <Switch
            label={
              values.paid ? say('Paid', 'Paid (ada ho gaya)') : say('Unpaid (still to pay)', 'Unpaid (abhi dena hai)')
            }
            on={values.paid}
            onChange={(paid) => set({ paid })}
          />
        </>
      )
    },
    // Start and typed values both go through `expenseOf`, so the comparison is between stored
    // forms and a newly named category counts as a change of `category`. The outcome is handed
    // back to the form through `refusalOf`, unlike the menu actions, which use `accepted`.
    save: async (typed) =>
      refusalOf(
        await (expense
          ? calls.editExpense(uid, changedValues(expenseOf(start), expenseOf(typed)))
          : calls.addExpense(uid, expenseOf(typed))),
      ),
    saved: say('Expense saved', 'Expense save ho gaya'),
  })
}

/**
 * Gives false without the "delete" permission, so callers can put the result straight into their
 * list of actions.
 */
const deleteAction = (
  shop: ShopController,
  kind: 'expense' | 'buy',
  uid: string,
  title: string,
  text: string,
): RecordAction =>
  accessOf(shop).can('delete') && {
    label: 'Delete',
    icon: 'delete',
    kind: 'danger',
    // The call is made only after the question is confirmed; otherwise the action ends without a
    // change.
    async run() {
      if (await confirmDelete({ title, text })) accepted(await agencyCalls(shop).softDeleteDoc(kind, uid))
    },
  }

/**
 * Marking as paid needs "expenses" and not "edit", so someone who enters expenses can settle them
 * without changing their other values.
 */
export function showExpenseActions(shop: ShopController, expense: AgencyExpense): Promise<void> {
  const { can } = accessOf(shop)
  const { uid, paid } = expense
  const title = dotted(expense.category, money(expense.amount))
  return chooseAction(title, [
    ...documentActions(shop, () => expenseDocument(shop, expense)),
    can('expenses') && {
      label: paid ? say('Mark as unpaid', 'Unpaid mark karein') : say('Mark as paid', 'Paid mark karein'),
      icon: paid ? 'undo' : 'check',
      // Sends the wanted state, the opposite of what the menu was opened with, and not a request
      // to toggle. Running it twice from the same menu asks for the same state twice.
      run: async () => accepted(await agencyCalls(shop).markExpensePaid(uid, !paid)),
    },
    can('edit') && { label: 'Edit', icon: 'edit', run: () => showExpenseForm(shop, expense) },
    deleteAction(shop, 'expense', uid, say('Delete expense?', 'Expense delete karein?'), title),
  ])
}

/** The buy rate of something that is sold on tells the profit. */
export const showsBuyRate = (shop: ShopController, { sale }: ItemBuy): boolean => sale <= 0 || accessOf(shop).seesProfit

/**
 * The title leaves out the buy rate for those who may not see it, by the same rule as the cards.
 */
export function showItemBuyActions(shop: ShopController, buy: ItemBuy): Promise<void> {
  const title = dotted(buy.item, showsBuyRate(shop, buy) && money(buy.buy))
  // Taken by position: the first document action is used for printing and the second for sending.
  // The last argument chooses the paper, true for the sale receipt and false for the purchase
  // voucher, so both actions use the receipt once there is a sale.
  const [print, send] = documentActions(shop, () => itemDocument(shop, buy, buy.sale > 0))
  // Each entry copies a print action and replaces its label and icon. The second takes its action
  // from a fresh set built with false, because `print` is tied to the sale receipt here.
  const askWhich = () =>
    chooseAction(buy.item, [
      { ...print, label: say('Sale Receipt (for customer)', 'Sale Receipt (customer ke liye)'), icon: 'invoice' },
      {
        ...documentActions(shop, () => itemDocument(shop, buy, false))[0],
        label: say('Purchase Voucher (for supplier)', 'Purchase Voucher (supplier ke liye)'),
        icon: 'purchase',
      },
    ])
  // The question comes up only when both papers are possible. With a sale of 10000, someone who
  // sees profit chooses between them, and someone who doesn't gets the receipt directly, as the
  // voucher belongs to the supplier's side. With a sale of 0 there is no customer paper, so the
  // voucher is printed at once.
  return chooseAction(title, [
    buy.sale > 0 && showsBuyRate(shop, buy) ? { ...print, run: askWhich } : print,
    send,
    accessOf(shop).can('edit') && { label: 'Edit', icon: 'edit', run: () => openItemBuyForm(shop, { edit: buy }) },
    deleteAction(shop, 'buy', buy.uid, say('Delete item entry?', 'Saman entry delete karein?'), title),
  ])
}
