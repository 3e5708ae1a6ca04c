/*
 * Lists the office expenses with search, filters, totals and row actions. The rows come from
 * useDocs, pass through ListPage's search and filters, and what is found feeds the tiles as well
 * as the table or cards. Adding and editing go through showExpenseDialog, and deleting goes
 * through a confirmation to the agency's operations. The rights on expenses decide which of these
 * a user is offered.
 */
import { accepted } from '#core/database/refusal.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import type { Column } from '#kit/data/DataTable.tsx'
import { RecordCard } from '#kit/data/RecordCard.tsx'
import { money } from '#kit/formats/money.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import type { ListFilter } from '#kit/shapes/useFoundRows.ts'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { useOpenedRecord } from '#shell/menu/useMenu.ts'
import { agencyCalls, useAgency } from '../../access/agency.ts'
import { hasAgencyRight } from '../../access/agencyUser.ts'
import { monthFilter, openRowMenu, type RowAction, RowActions } from '../../access/listParts.tsx'
import type { Route } from '../../access/routes.ts'
import { type Expense, expenseCategories, expenses, expenseTitle } from './expense.ts'
import { showExpenseDialog } from './showExpenseDialog.tsx'

export function ExpensesScreen({ sub }: Route) {
  const { shop, can } = useAgency()
  const list = useDocs(expenses)
  // Shared by the add button and by the route, so both open the same empty dialog.
  const add = () => showExpenseDialog(shop)
  // Only the sub-route 'new' opens the dialog; any other value is passed as undefined.
  useOpenedRecord(sub === 'new' ? sub : undefined, add)
  // Serves both for a list without expenses and for a search that finds none.
  const none = 'Koi expense record nahi.'
  return (
    <ListPage<Expense>
      title="Office Expenses"
      subtitle={() => 'Kiraya, bijli, salary waghera — har kharcha khud ledger mein post hota hai'}
      rows={list.rows}
      loadingOlder={!list.loaded}
      rowKey={({ uid }) => uid}
      search={{
        hint: 'Search by expense title, category, or receipt no…',
        // Category and notes form one nested group, apart from the title and the receipt number.
        texts: (expense) => [expenseTitle(expense), expense.receipt_no, [expense.category, expense.notes]],
      }}
      filters={[
        monthFilter(list.values('expense_date'), (expense) => expense.expense_date),
        categoryFilter(list.values('category')),
      ]}
      figures={(found, { filters: [month] }) => <Figures found={found} month={month} />}
      add={can('expenses:c') ? { label: 'Record New Expense', icon: 'add', run: add } : undefined}
      columns={columns(shop)}
      minWidth={960}
      rowHeight={56}
      cap={300}
      card={(expense) => (
        <RecordCard
          leading={<IconBadge icon="expense" tone="danger" size={40} />}
          title={expenseTitle(expense)}
          subtitle={`${expense.expense_date} • ${referenceOf(expense)}`}
          trailing={<Text size="lineTotal">{money(expense.amount)}</Text>}
          figures={[
            { label: 'Category', value: expense.category },
            { label: 'Mode', value: expense.payment_mode },
          ]}
          actions={<RowActions actions={actionsOf(shop, expense)} />}
        />
      )}
      onOpen={can('expenses:e') ? (expense) => showExpenseDialog(shop, expense) : undefined}
      onMore={(expense) => openRowMenu(expenseTitle(expense), actionsOf(shop, expense))}
      empty={{ icon: 'expense', title: none, notFound: none }}
    />
  )
}

/**
 * Categories found in stored expenses are added to the fixed ones, so an expense whose category is
 * not in the fixed list can still be filtered. The Set drops duplicates and keeps the fixed
 * categories first. The "All categories" choice has no `keeps`, so it excludes nothing.
 */
const categoryFilter = (used: readonly string[]): ListFilter<Expense> => ({
  label: 'Category',
  form: 'dropdown',
  choices: [
    { value: '', label: 'All categories' },
    ...[...new Set([...expenseCategories, ...used])].map((value) => ({
      value,
      label: value,
      keeps: ({ category }: Expense) => category === value,
    })),
  ],
})

/**
 * Adds up the found rows only, so the tiles change with search and filters. `month` is the value
 * of the first filter handed to ListPage, so monthFilter must stay first in that array.
 */
function Figures({ found, month }: { found: readonly Expense[]; month: string }) {
  const total = sumOf(found, ({ amount }) => amount)
  // Every mode other than exactly 'Cash' falls to the bank tile, which shows the total minus this
  // sum. With 5,000 in cash, 3,000 by cheque and 2,000 by bank, both tiles show 5,000, and
  // together they always make up the total outflow.
  const cash = sumOf(found, ({ amount, payment_mode }) => (payment_mode === 'Cash' ? amount : 0))
  return (
    <Grid>
      <StatTile form="badge" icon="money_out" tone="danger" label="Total Outflow" value={money(total)} sub={month} />
      <StatTile
        form="badge"
        icon="cash_out"
        tone="warning"
        label="Cash Outflows"
        value={money(cash)}
        sub="Cash in Hand"
      />
      <StatTile
        form="badge"
        icon="bank"
        tone="info"
        label="Bank / Cheque Outflows"
        value={money(total - cash)}
        sub="Bank Account"
      />
      <StatTile
        form="badge"
        icon="expense"
        label="Total Entries"
        value={`${found.length} Records`}
        sub="Expense vouchers"
      />
    </Grid>
  )
}

/**
 * An empty receipt number gives a fixed text, so the second line of the cell and of the card is
 * never blank.
 */
const referenceOf = ({ receipt_no }: Expense) => (receipt_no ? `REC: ${receipt_no}` : 'NO REF')

/**
 * A function of the shop and not a constant, because the action cells need the shop to check
 * rights and to open dialogs.
 */
const columns = (shop: ShopController): Column<Expense>[] => [
  {
    label: 'Date / Ref',
    width: 150,
    cell: (expense) => <TwoLineText title={expense.expense_date} sub={referenceOf(expense)} />,
    // Sorts by the date alone; the reference in the same cell has no influence.
    sortBy: ({ expense_date }) => expense_date,
  },
  { label: 'Category', width: 200, cell: ({ category }) => <Pill tone="kind">{category}</Pill> },
  { label: 'Expense', cell: (expense) => <TwoLineText wrapsSub title={expenseTitle(expense)} sub={expense.notes} /> },
  {
    label: 'Mode',
    width: 130,
    // Tests for 'Cash' just as the tiles do, so the rows with a success pill are those counted as
    // cash outflow.
    cell: ({ payment_mode }) => <Pill tone={payment_mode === 'Cash' ? 'success' : 'info'}>{payment_mode}</Pill>,
  },
  {
    label: 'Amount',
    width: 130,
    align: 'right',
    cell: ({ amount }) => <Text size="name">{money(amount)}</Text>,
    // Sorts by the number, since as formatted text 900 would come after 1,000.
    sortBy: ({ amount }) => amount,
  },
  {
    label: 'Actions',
    width: 100,
    align: 'right',
    cell: (expense) => <RowActions actions={actionsOf(shop, expense)} />,
  },
]

/**
 * An action the user has no right to becomes false in the list instead of being left out. The
 * table, the cards and the row menu all take their actions from here, so a change reaches the
 * three of them.
 */
const actionsOf = (shop: ShopController, expense: Expense): RowAction[] => [
  hasAgencyRight(shop, 'expenses:e') && { label: 'Edit', icon: 'edit', run: () => showExpenseDialog(shop, expense) },
  hasAgencyRight(shop, 'expenses:d') && { label: 'Delete', icon: 'delete', run: () => askToDelete(shop, expense) },
]

/**
 * Declining the confirmation ends it without any call. The title and amount in the question let
 * the user check that it is the right expense.
 */
async function askToDelete(shop: ShopController, expense: Expense): Promise<void> {
  const text = `${expenseTitle(expense)} • ${money(expense.amount)}`
  // The outcome goes through `accepted`, because the operation may answer with a refusal.
  if (await confirmDelete({ title: 'Expense delete + ledger reverse?', text }))
    accepted(await agencyCalls(shop).deleteExpense(expense.uid))
}
