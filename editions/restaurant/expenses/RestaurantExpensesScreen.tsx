/*
 * Shows the expenses of a period with their total, their split by category and a list, and opens
 * the form that adds, changes or deletes one. The figures are worked out anew on each render from
 * the loaded rows, the period and the chosen category. Without the 'expenses' permission the list
 * can still be read and vouchers opened, but nothing leads to the form. The form sends its writes
 * through `restaurantCalls`, and a new category reaches the settings after the expense that uses
 * it.
 */
import { useState } from 'react'
import type { Expense } from '#core/closing/expense.ts'
import { changedValues } from '#core/database/documents/docFamily.ts'
import { accepted, refusalOf } from '#core/database/refusal.ts'
import { systemSource } from '#core/database/source.ts'
import { isWithin } from '#core/formats/dates.ts'
import { dotted, sameName } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { bookPeriods } from '#editions/shared/dashboard/periods.ts'
import { useSettings } from '#editions/shared/settings/useSettings.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import { Chips, textChoices } from '#kit/buttons/Chips.tsx'
import { SplitBar } from '#kit/charts/SplitBar.tsx'
import { ListRow } from '#kit/data/ListRow.tsx'
import { VirtualList } from '#kit/data/VirtualList.tsx'
import { AddField } from '#kit/fields/AddField.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { money } from '#kit/formats/money.ts'
import { type Period, periodRange } from '#kit/formats/periodRange.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { LoadingPage } from '#kit/frame/LoadingPage.tsx'
import { Page } from '#kit/frame/Page.tsx'
import type { IconKey } from '#kit/icons/IconKey.ts'
import { tileColours } from '#kit/icons/tileColours.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { openForm } from '#kit/overlays/openForm.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { restaurantCalls } from '../calls.ts'
import { fieldText, notDeleted } from '../forms.ts'
import { Amount } from '../orders/orderViews.tsx'
import { showTextSlip } from '../papers/slipChoosers.tsx'
import { expenseVoucherText } from '../papers/slipTexts.ts'
import { expensesByCategory } from '../reports/figures.ts'
import { restaurantSettings, restaurantSettingsOf, withOthers } from '../settings/settings.ts'
import { usePermission } from '../staff/access.ts'
import { dayText, timeText } from '../times.ts'

const categoryIcons: Record<string, IconKey> = {
  Gas: 'gas',
  Bijli: 'quick',
  Electricity: 'quick',
  Salary: 'salary',
  Rent: 'store',
  Kiraya: 'store',
  Sabzi: 'vegetables',
  Packing: 'takeaway',
  Repair: 'tools',
  Fuel: 'fuel',
}

/**
 * Categories are free text, so the lookup takes own keys only: a category called "constructor"
 * would otherwise find an inherited member instead of an icon. Case counts: "Gas" has its icon,
 * "gas" gets the general one.
 */
const categoryIcon = (category: string) =>
  Object.hasOwn(categoryIcons, category) ? categoryIcons[category] : 'expense'

export function RestaurantExpensesScreen() {
  const shop = useShopController()
  const all = useShop(({ expenses }) => expenses)
  const mayChange = usePermission('expenses')
  const [period, setPeriod] = useState<Period>('month')
  const [chosen, choose] = useState('')
  // The hooks stand above this return, since React needs the same hooks to run on each render.
  if (!all.loaded) return <LoadingPage title="Expenses" />
  const range = periodRange(period)
  // `filter` makes a new array, so the sort leaves the shared rows in their own order.
  const ofPeriod = all.rows
    .filter(({ dateTimestamp }) => isWithin(range, dateTimestamp))
    .sort((a, b) => b.dateTimestamp - a.dateTimestamp)
  // Totals cover the whole period, whatever category is chosen, so the sum, the bar and the chips
  // stay put while the list below is narrowed.
  const totals = [...expensesByCategory(ofPeriod)].sort((a, b) => b[1] - a[1])
  const total = totals.reduce((sum, [, amount]) => sum + amount, 0)
  // The chosen category may have no expense in another period. It then counts as '' for all,
  // instead of leaving an empty list with no chip selected. `chosen` itself is kept, so going back
  // to the first period brings the choice back.
  const category = totals.some(([name]) => name === chosen) ? chosen : ''
  const listed = ofPeriod.filter((expense) => !category || expense.category === category)
  const add = () => editExpense(shop)
  return (
    <Page
      title="Expenses"
      subtitle={`Kharchay • ${money(total)}`}
      floating={mayChange ? { label: 'Naya kharcha', icon: 'add', run: add } : undefined}
      band={<Chips label="Muddat" oneLine choices={bookPeriods} value={period} onChange={setPeriod} />}
    >
      <Stack gap={12}>
        <Card>
          <Stack gap={8}>
            <KeyValueRow label="Kul kharcha" value={<Amount value={total} />} />
            {total > 0 && (
              <SplitBar parts={totals.map(([label, amount], at) => ({ label, amount, tone: tileColours[at % 7] }))} />
            )}
            {totals.length > 1 && (
              <Chips
                label="Category"
                choices={[{ value: '', label: 'Sab' }, ...textChoices(totals.map(([name]) => name))]}
                value={category}
                onChange={choose}
              />
            )}
          </Stack>
        </Card>
        {listed.length === 0 && (
          <EmptyState
            icon="expense"
            title="Is muddat mein koi kharcha nahi"
            action={mayChange && <Button label="Kharcha likhein" kind="primary" onPress={add} />}
          />
        )}
        <Card space="none">
          <VirtualList
            label="Kharchay"
            rows={listed}
            rowKey={({ id }) => id}
            rowHeight={64}
            onOpen={mayChange ? (expense) => editExpense(shop, expense) : undefined}
          >
            {(expense) => (
              <ListRow>
                <IconBadge icon={categoryIcon(expense.category)} tone="kind" size={36} />
                <TwoLineText
                  title={expense.title}
                  sub={dotted(
                    expense.category,
                    `${dayText(expense.dateTimestamp)} ${timeText(expense.dateTimestamp)}`,
                    expense.note,
                  )}
                />
                <Amount value={expense.amount} />
                <Button
                  label="Voucher"
                  icon="printer"
                  iconOnly
                  size="small"
                  kind="quiet"
                  onPress={() => showTextSlip(shop, 'Expense voucher', expenseVoucherText(shop, expense))}
                />
              </ListRow>
            )}
          </VirtualList>
        </Card>
      </Stack>
    </Page>
  )
}

function editExpense(shop: ShopController, expense?: Expense): Promise<unknown> {
  // Drawn once when the form opens: saving again from the same form meets the same uid, and so the
  // same expense, instead of adding a second one.
  const uid = expense?.uid ?? systemSource.newUid()
  const calls = restaurantCalls(shop)
  // These are both the starting values of the form and what `save` later compares with to find the
  // changes.
  const {
    title = '',
    amount = 0,
    note = '',
    category = restaurantSettingsOf(shop).expCats[0] ?? 'Other',
  } = expense ?? {}
  return openForm({
    title: expense ? 'Kharcha edit' : 'Naya kharcha',
    width: 460,
    values: { title, amount: fieldText(amount), note, category },
    fields: ({ values, set }) => (
      <>
        <CategoryChoice value={values.category} onChange={(category) => set({ category })} />
        <TextField
          label="Detail (maslan Gas cylinder)"
          autoFocus
          value={values.title}
          onChange={(title) => set({ title })}
        />
        <NumberField label="Raqam (Rs)" value={values.amount} onChange={(amount) => set({ amount })} />
        <TextField label="Note" lines={2} value={values.note} onChange={(note) => set({ note })} />
      </>
    ),
    otherSave: expense && {
      label: 'Delete',
      // Deleting goes by the row's `id`, saving by its `uid`. Backing out of the question answers
      // with a text too, as a refusal does, and that keeps the form open.
      save: async () =>
        (await confirmDelete({ title: 'Kharcha delete?', text: `${title} • ${money(amount)}` }))
          ? refusalOf(await calls.deleteRestaurantExpense(expense.id))
          : notDeleted,
    },
    save: async (values) => {
      // A blank detail takes the category as its title, so an expense of "Gas" without a detail is
      // listed as "Gas".
      const next = {
        title: values.title.trim() || values.category,
        amount: numberIn(values.amount),
        note: values.note.trim(),
        category: values.category,
      }
      // Stops a sum of 0 or less before anything is sent.
      if (next.amount <= 0) return 'Raqam likhein'
      // An existing expense sends only what differs from the values the form opened with: from 900
      // to 950 just `amount` goes out. The operation lays this over the stored expense, so a note
      // changed elsewhere in the meantime is not put back.
      const changes = expense ? changedValues({ title, amount, note, category }, next) : next
      // The last argument says whether the expense is new. For an existing one it is false, and
      // the operation then refuses if the expense has been deleted meanwhile.
      const refusal = refusalOf(await calls.saveRestaurantExpense(uid, changes, !expense))
      // Waits for the expense to be saved, so a refused one leaves no category behind. Picking a
      // category that is already listed does no harm, as the operation skips a name it finds.
      if (!refusal && next.category !== category) accepted(await calls.addExpenseCategory(next.category))
      return refusal
    },
  })
}

function CategoryChoice({ value, onChange }: { value: string; onChange: (category: string) => void }) {
  const shop = useShopController()
  // The current value is added to the saved categories, so one that was just typed, or that the
  // settings no longer hold, still has its chip.
  const categories = withOthers(useSettings(restaurantSettings).expCats, [value])
  const [typed, setTyped] = useState('')
  /** The list gets it with the expense: of a name that was only begun nothing must stay. */
  const choose = () => {
    // A name that `sameName` takes for a known one gets the known spelling, which keeps a second
    // chip for the same category from appearing.
    const name = categories.find((known) => sameName(known, typed)) ?? typed.trim()
    if (name) onChange(name)
    setTyped('')
    // `add` needs the name at once, before a render brings the new `value`. An empty answer makes
    // it fall back on `value`.
    return name
  }
  // A click on the plus leaves the field first, which has chosen its text by then.
  const add = async () => accepted(await restaurantCalls(shop).addExpenseCategory(choose() || value))
  return (
    <>
      <Chips
        label="Category"
        choices={categories.map((name) => ({ value: name, label: name, icon: categoryIcon(name) }))}
        value={value}
        onChange={onChange}
      />
      <AddField label="Nayi category" value={typed} onChange={setTyped} onAdd={add} onLeave={choose} />
    </>
  )
}
