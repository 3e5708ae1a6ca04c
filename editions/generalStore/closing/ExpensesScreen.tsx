import type { Expense } from '#core/closing/expense.ts'
import { accepted } from '#core/database/refusal.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import { wayText } from '#core/khata/partyPayment.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { RemoveButton } from '#kit/buttons/RemoveButton.tsx'
import type { PeriodChoice } from '#kit/fields/DateRangeBar.tsx'
import { dateTimeText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { mainShellPeriods } from '#kit/formats/periodRange.ts'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { uiText } from '#kit/texts/uiText.ts'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import type { EntryProps } from '#shell/menu/MenuEntry.ts'
import { useOpenedRecord } from '#shell/menu/useMenu.ts'
import { expenseIcon, openExpenseForm } from './openExpenseForm.tsx'

const [today, , week, month, all] = mainShellPeriods
const periods: readonly PeriodChoice[] = [
  today,
  week,
  month,
  // also what is dated ahead
  { ...all, range: () => ({ start: 0, end: Number.POSITIVE_INFINITY }) },
]

/** What the shop has spent besides its goods. As `new` it opens with the form for one more. */
export function ExpensesScreen({ sub }: EntryProps) {
  const shop = useShopController()
  const expenses = useShop((shop) => shop.expenses)
  const language = useShop((shop) => shop.prefs.language)
  const open = (expense?: Expense) => openExpenseForm(shop, expense)
  useOpenedRecord(sub, () => open())
  return (
    <ListPage
      title={uiText('expenses', language)}
      rows={expenses.loaded ? expenses.rows : undefined}
      rowKey={(expense) => expense.id}
      onOpen={open}
      onMore={(expense) => deleteExpense(shop, expense)}
      search={{
        hint: 'Kharcha dhoondein',
        texts: ({ title, category, note }) => [title, [category, note]],
      }}
      period={{ dateOf: ({ dateTimestamp }) => dateTimestamp, choices: periods, start: 'month' }}
      figures={(found, { period }) => (
        <StatTile
          form="kpi"
          icon="expense"
          label={`Expenses (${period})`}
          value={<Money amount={sumOf(found, ({ amount }) => amount)} decimals={2} />}
          valueTone="danger"
        />
      )}
      row={(expense) => <ExpenseRow expense={expense} onDelete={() => deleteExpense(shop, expense)} />}
      rowHeight={66}
      add={{ label: 'Naya kharcha', icon: 'add', run: () => open() }}
      empty={{ icon: 'expense', title: 'Abhi koi kharcha nahi likha' }}
    />
  )
}

function ExpenseRow({ expense, onDelete }: { expense: Expense; onDelete: () => void }) {
  const { title, category, dateTimestamp, note, amount } = expense
  return (
    <>
      <IconBadge icon={expenseIcon(category)} tone="danger" />
      <TwoLineText
        title={title}
        sub={
          <>
            {dotted(category, dateTimeText(dateTimestamp), wayText(expense))}
            {note && <br />}
            {note}
          </>
        }
        wrapsSub
      />
      <Text size="lineTotal">
        <Money amount={amount} />
      </Text>
      <RemoveButton label="Delete" onPress={onDelete} />
    </>
  )
}

async function deleteExpense(shop: ShopController, { id, title, amount, dateTimestamp }: Expense): Promise<void> {
  // of two alike it is this one
  const text = dotted(title, money(amount), dateTimeText(dateTimestamp))
  if (await confirmDelete({ title: 'Delete expense?', text })) {
    accepted(await shop.db.deleteExpense(id))
  }
}
