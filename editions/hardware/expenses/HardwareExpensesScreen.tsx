/*
 * Shows the shop's expenses for a chosen period beside the profit they reduce. The period is the
 * screen's only own state; from it come one date range, the expenses inside it and the profit
 * total, and these feed the tiles, the list, the category shares and the exported report. Adding
 * and changing go through `quickExpenseDialog`, deleting through a confirmation. Nothing here
 * updates the rows by hand: the figures are worked out from the books at each render.
 */
import { useState } from 'react'
import { accepted } from '#core/database/refusal.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import { exportReport } from '#documents/reports/exportReport.ts'
import { SharesCard } from '#editions/shared/dashboard/dashboardCards.tsx'
import { bookPeriods } from '#editions/shared/dashboard/periods.ts'
import { datedIn, periodTotals } from '#editions/shopTemplate/dashboard/periodTotals.ts'
import { useBooks } from '#editions/shopTemplate/useBooks.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Chip } from '#kit/buttons/Chip.tsx'
import { ChipGroup, Chips } from '#kit/buttons/Chips.tsx'
import { RemoveButton } from '#kit/buttons/RemoveButton.tsx'
import { ListRow } from '#kit/data/ListRow.tsx'
import { VirtualList } from '#kit/data/VirtualList.tsx'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { type Period, periodName, periodRange } from '#kit/formats/periodRange.ts'
import { LoadingPage } from '#kit/frame/LoadingPage.tsx'
import { Page } from '#kit/frame/Page.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { type HardwareStore, type hardware, hardwareDb } from '../kind.ts'
import { expenseReport } from '../reports/hardwareReports.ts'
import {
  type BooksExpense,
  expenseCategories,
  expenseCategoryLabel,
  expenseCategoryOf,
  sourceLabel,
} from './expense.ts'
import { quickExpenseDialog } from './quickExpenseDialog.tsx'

/**
 * Used for the tile, the list's subtitle and each category share, so the three agree as long as
 * they get the same rows. No rows give the sum of an empty list.
 */
const totalOf = (expenses: readonly BooksExpense[]) => sumOf(expenses, ({ amount }) => amount)

export function HardwareExpensesScreen() {
  const books = useBooks<typeof hardware>()
  const isPhone = useIsPhone()
  // Kept in the component, so the screen starts at the current month again whenever it is mounted
  // anew.
  const [period, setPeriod] = useState<Period>('month')
  const title = isPhone ? 'Kharche' : 'Dukaan ke Kharche'
  // This early return has to stay below the hooks, because React needs the same hooks in the same
  // order at each render. The title is set above it so that the loading page can show it as well.
  if (!books.loaded) return <LoadingPage title={title} />
  // One range serves the expenses, the profit and the report. If one of them used another range,
  // `left` would subtract expenses of different days than the profit covers. The name is added for
  // the subtitle and travels along to the report.
  const range = { ...periodRange(period), name: periodName(period) }
  const expenses = datedIn(books.expenses.rows, range)
  const spent = totalOf(expenses)
  const { profit } = periodTotals(books, range)
  // A profit of 50,000 with 6,400 spent leaves 43,600. Zero still shows in the success tone; only
  // a negative rest turns to danger.
  const left = profit - spent
  // Both parts are built once and placed below in an order that depends on the device: on a phone
  // the categories with their quick chips come first, elsewhere the list does.
  const list = <ExpenseList books={books} expenses={expenses} />
  const categories = <Categories books={books} expenses={expenses} />
  return (
    <Page
      title={title}
      subtitle={dotted(range.name, !isPhone && 'asal munafa = profit - kharcha')}
      actions={[
        { label: 'PDF / Excel', icon: 'pdf', run: () => exportReport(books.shop, expenseReport.make(books, range)) },
      ]}
      floating={{ label: 'Naya kharcha', icon: 'add', run: () => quickExpenseDialog(books) }}
      band={<Chips label="Muddat" choices={bookPeriods} value={period} onChange={setPeriod} oneLine />}
    >
      <Stack>
        <Grid columns={[3, 3]}>
          <StatTile label="Profit (maal par)" value={<Money amount={profit} />} />
          <StatTile label="Kharcha" value={<Money amount={spent} />} sub={`${expenses.length} entries`} />
          <StatTile label="Asal munafa" value={<Money amount={left} />} valueTone={left >= 0 ? 'success' : 'danger'} />
        </Grid>
        <Panes shares={[6, 4]} stackBelow={isPhone ? Infinity : 0} gap={12}>
          {isPhone ? categories : list}
          {isPhone ? list : categories}
        </Panes>
      </Stack>
    </Page>
  )
}

/**
 * `expenses` holds just the rows of the chosen period, already filtered by the screen.
 */
interface Props {
  books: HardwareStore
  expenses: readonly BooksExpense[]
}

function Categories({ books, expenses }: Props) {
  // `Map.groupBy` compares keys by identity, which works because `expenseCategoryOf` returns the
  // very objects of the constant list. An unknown key falls into the last category: 100 under
  // `other` and 50 under a key not in the list make one share of 150. The sort runs on the freshly
  // mapped array, so the books' rows keep their order.
  const shares = [...Map.groupBy(expenses, ({ cat }) => expenseCategoryOf(cat))]
    .map(([{ label, tone }, own]) => ({ label, tone, amount: totalOf(own) }))
    .sort((a, b) => b.amount - a.amount)
  return (
    <Stack>
      <SectionCard title="Jaldi add karein">
        <ChipGroup label="Jaldi add karein">
          {expenseCategories.map(({ key, label, icon }) => (
            <Chip key={key} label={label} icon={icon} onPress={() => quickExpenseDialog(books, key)} />
          ))}
        </ChipGroup>
      </SectionCard>
      <SharesCard title="Kis cheez par kitna" empty="Abhi koi kharcha nahi" shares={shares} />
    </Stack>
  )
}

function ExpenseList({ books, expenses }: Props) {
  // Without a category the dialog falls back to its own default, while the chips in `Categories`
  // pass theirs.
  const add = <Button icon="add" label="Naya kharcha" onPress={() => quickExpenseDialog(books)} />
  return (
    <SectionCard title="Kharche" subtitle={`${expenses.length} • ${money(totalOf(expenses))}`} flush>
      {expenses.length === 0 && <EmptyState icon="expense" title="Koi kharcha nahi" action={add} />}
      <VirtualList
        label="Kharche"
        rows={expenses}
        rowKey={({ uid }) => uid}
        rowHeight={52}
        onOpen={(expense) => quickExpenseDialog(books, expense.cat, expense)}
        onMore={(expense) => askToDelete(books, expense)}
      >
        {(expense) => {
          // Goes through the lookup and not the raw `cat`, so a row with an unknown key still gets
          // an icon, a tone and a label.
          const { icon, tone, label } = expenseCategoryOf(expense.cat)
          return (
            <ListRow>
              <IconBadge icon={icon} tone={tone} size={34} />
              <TwoLineText
                wrapsSub
                title={dotted(label, expense.note)}
                sub={dotted(dateText(expense.date), sourceLabel(expense.method))}
              />
              <Text size="lineTotal">
                <Money amount={expense.amount} />
              </Text>
              <RemoveButton label="Delete" onPress={() => askToDelete(books, expense)} />
            </ListRow>
          )
        }}
      </VirtualList>
    </SectionCard>
  )
}

/**
 * Reached both from the remove button and from the row's `onMore`. The expense is deleted only
 * after the user confirms; otherwise the function ends without touching the database.
 */
async function askToDelete({ shop }: HardwareStore, { uid, cat, amount }: BooksExpense): Promise<void> {
  // Category and amount are shown in the question so that the user can tell which row is meant.
  const text = dotted(expenseCategoryLabel(cat), money(amount))
  if (await confirmDelete({ title: 'Kharcha delete karein?', text }))
    accepted(await hardwareDb(shop).deleteExpense(uid))
}
