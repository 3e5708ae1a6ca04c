/*
 * Shows the expenses and item purchases of a chosen period, with totals, spending by category and
 * the actions to add, open or share them. The date range picks the records out of the ledger, and
 * the cards, category shares and shared document work on that one result; the Unpaid tile alone
 * reads the expenses of the whole ledger. What a person may do or see is decided by `can` and
 * `seesProfit`, while changes go through the forms and menus opened from here.
 */
import { type ReactNode, useMemo, useState } from 'react'
import type { DateRange } from '#core/formats/dates.ts'
import { present } from '#core/formats/present.ts'
import { say } from '#core/formats/say.ts'
import { dotted } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { SharesCard } from '#editions/shared/dashboard/dashboardCards.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import { Chips } from '#kit/buttons/Chips.tsx'
import { ListRow } from '#kit/data/ListRow.tsx'
import { RecordCard } from '#kit/data/RecordCard.tsx'
import { tableOf } from '#kit/data/report.ts'
import { VirtualList } from '#kit/data/VirtualList.tsx'
import { DateRangeBar } from '#kit/fields/DateRangeBar.tsx'
import { money } from '#kit/formats/money.ts'
import { periodRange } from '#kit/formats/periodRange.ts'
import { LoadingPage } from '#kit/frame/LoadingPage.tsx'
import { Page } from '#kit/frame/Page.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { Avatar } from '#kit/pictures/Avatar.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { signTone } from '#kit/theme/styling.ts'
import { Money } from '#kit/typography/Money.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { useDateRange } from '#shell/home/useDateRange.ts'
import { accessOf, useAgency } from '../agency.ts'
import { ledgerOf } from '../ledger/AgencyLedger.ts'
import { roundedSum } from '../ledger/entries.ts'
import { type PeriodRecords, recordsIn, summaryOf } from '../ledger/periodFigures.ts'
import { openItemBuyForm } from '../pages.tsx'
import { type AgencyDocument, listActions } from '../papers/shareMenu.ts'
import { avatarTone, Figures } from '../shell/pageParts.tsx'
import { momentText, periodText } from '../texts.ts'
import { type AgencyExpense, buyProfit, type ItemBuy } from './expense.ts'
import { showExpenseActions, showExpenseForm, showItemBuyActions, showsBuyRate } from './expenseActions.tsx'

/**
 * Both totals add up whatever list they are given, so the caller decides whether a figure covers
 * the period or the whole ledger.
 */
const totalOf = (expenses: readonly AgencyExpense[]) => roundedSum(expenses, ({ amount }) => amount)
const unpaidOf = (expenses: readonly AgencyExpense[]) => totalOf(expenses.filter(({ paid }) => !paid))
/**
 * Derives the tone from the letters, so a category keeps its tone in the list and in the summary
 * without one being stored. "Tea" gives 84 + 101 + 97 = 282; a name with the same letters in
 * another order gives the same number.
 */
const categoryTone = (category: string) => avatarTone(roundedSum([...category], (letter) => letter.charCodeAt(0)))

export function ExpensesScreen() {
  const { shop, ledger, can, seesProfit } = useAgency()
  const [range, setRange] = useDateRange(() => periodRange('month'))
  // The memo compares the ledger by identity, so changed records reach this screen when a new
  // ledger object arrives, not when the old one is altered in place.
  const records = useMemo(() => recordsIn(ledger, range), [ledger, range])
  const title = say('Expenses', 'Kharchay')
  // This return has to stay below the hooks above, because React needs the same hooks in the same
  // order in each render. The memo therefore also runs on a ledger that is still loading.
  if (!ledger.loaded) return <LoadingPage title={title} />
  const summary = summaryOf(records)
  // Expenses of 120 and 80 for Tea and 500 for Rent become Rent 500, then Tea 200. Equal totals
  // keep the order in which their categories first appear in the records, as the sort is stable.
  const shares = [...Map.groupBy(records.expenses, ({ category }) => category)]
    .map(([label, spent]) => ({ label, amount: totalOf(spent), tone: categoryTone(label) }))
    .sort((a, b) => b.amount - a.amount)
  // Buying an item asks for the "parties" permission and a new expense for "expenses", so one
  // button can be there without the other. Profit and net stand behind `seesProfit`, since they
  // reveal what the office earns.
  return (
    <Page
      title={title}
      subtitle={say('Office expenses — included in P&L automatically', 'Office kharche — P&L mein automatic shamil')}
      actions={present(
        can('parties') && {
          label: say('Buy (item)', 'Buy (saman)'),
          icon: 'purchase',
          run: () => openItemBuyForm(shop),
        },
        ...listActions(shop, () => expensesDocument(shop, records, range)),
      )}
      floating={
        can('expenses')
          ? { label: say('New Expense', 'Naya Expense'), icon: 'add', run: () => showExpenseForm(shop) }
          : undefined
      }
    >
      <Stack>
        <Figures
          tiles={[
            {
              icon: 'expense',
              tone: 'danger',
              label: 'Expenses',
              value: <Money amount={summary.expenses} />,
              sub: periodText(range),
            },
            {
              icon: 'pending',
              tone: 'warning',
              label: 'Unpaid',
              value: <Money amount={unpaidOf(ledger.records.expenses.rows)} />,
              sub: say('still to pay', 'abhi dena hai'),
            },
            seesProfit && {
              icon: 'profit',
              tone: 'success',
              label: 'Profit',
              value: <Money amount={summary.profit} />,
              sub: `tickets ${money(summary.ticketProfit)} + ${say('items', 'saman')} ${money(summary.itemProfit)}`,
            },
            seesProfit && {
              icon: 'wallet_green',
              label: say('Net (profit - expenses)', 'Net (profit - kharcha)'),
              value: <Money amount={summary.net} />,
              valueTone: signTone(summary.net),
              sub: say('actual net', 'asli bacha hua'),
            },
          ]}
        />
        <DateRangeBar value={range} onChange={setRange} />
        <Panes shares={[3, 2]} stackBelow={760}>
          <ExpensesCard expenses={records.expenses} period={periodText(range)} />
          <Stack>
            <SharesCard
              title="Category summary"
              subtitle={say('Spending by category', 'Kis cheez par kitna kharch hua')}
              empty={say('No expenses', 'Koi kharcha nahi')}
              shares={shares}
            />
            <PurchasesCard buys={records.buys} />
          </Stack>
        </Panes>
      </Stack>
    </Page>
  )
}

/**
 * Lists the period's expenses with a filter of its own. The filter is state of this card, so the
 * tiles, the category summary and the shared document are not narrowed by it.
 */
function ExpensesCard({ expenses, period }: { expenses: readonly AgencyExpense[]; period: string }) {
  const { shop } = useAgency()
  // Three states in one value: undefined for all, true for paid, false for unpaid. It starts
  // undefined, so the full list shows first.
  const [paid, setPaid] = useState<boolean>()
  // The test must be for undefined and not for a falsy value, or choosing Unpaid would show the
  // whole list.
  const shown = paid === undefined ? expenses : expenses.filter((expense) => expense.paid === paid)
  const choices = [
    { value: undefined, label: say('All', 'Sab') },
    { value: true, label: 'Paid' },
    { value: false, label: 'Unpaid' },
  ]
  // The entry count follows the filter, while the period text does not. The list and its rows both
  // state a height of 60; change them together, or the space reserved for a row no longer fits it.
  return (
    <SectionCard
      title={say('Expenses', 'Kharchay')}
      subtitle={`${shown.length} entries • ${period}`}
      trailing={<Chips<boolean | undefined> label="Filter" choices={choices} value={paid} onChange={setPaid} oneLine />}
      flush={shown.length > 0}
    >
      {shown.length === 0 && <Text tone="muted">{say('No expenses', 'Koi kharcha nahi')}</Text>}
      <VirtualList
        label="Expenses"
        rows={shown}
        rowKey={({ uid }) => uid}
        rowHeight={60}
        onOpen={(expense) => showExpenseActions(shop, expense)}
      >
        {(expense) => (
          <ListRow height={60}>
            <Avatar name={expense.category} tone={categoryTone(expense.category)} size={40} />
            <TwoLineText
              title={expense.category}
              sub={dotted(momentText(expense), expense.desc, expense.paidFrom)}
              wrapsSub
            />
            {!expense.paid && <Pill tone="warning">UNPAID</Pill>}
            <Text size="name">
              <Money amount={expense.amount} />
            </Text>
          </ListRow>
        )}
      </VirtualList>
    </SectionCard>
  )
}

/**
 * Shows the purchases as cards whose figures depend on the person and on the purchase. The buy
 * rate and the paid sum follow `showsBuyRate`, judged card by card, while profit follows
 * `seesProfit` alone.
 */
function PurchasesCard({ buys }: { buys: readonly ItemBuy[] }) {
  const { shop, ledger, can, seesProfit } = useAgency()
  // `isGood` picks the success tone, and `bad` is the tone for the other case: danger for a loss,
  // warning for a supplier not yet paid in full.
  const amount = (value: number, isGood: boolean, bad: 'danger' | 'warning') => (
    <Text size="small" tone={isGood ? 'success' : bad}>
      <Money amount={value} />
    </Text>
  )
  // Bought at 8000 and sold at 10000, a card shows a profit of 2000 in the success tone; with 5000
  // paid so far, Paid gets the warning tone until it reaches 8000. For own use the sale is 0, so
  // the card says so in place of a rate, and its profit of 0 counts as good. An empty `soldTo`
  // skips the buyer's name and leaves the supplier alone.
  return (
    <SectionCard
      title={say('Purchases (Buy / items)', 'Purchases (Buy / saman)')}
      subtitle={say(
        'Car rent, hotel, visa — buy rate, sale rate, profit and paid',
        'Car rent, hotel, visa — buy rate, sale rate, profit aur paid',
      )}
      trailing={can('parties') && <Button size="small" label="+ Buy" onPress={() => openItemBuyForm(shop)} />}
    >
      {buys.length === 0 && (
        <Text tone="muted">{say('No item entries in this period', 'Is muddat mein koi saman entry nahi')}</Text>
      )}
      <VirtualList
        label="Purchases"
        form="cards"
        rows={buys}
        rowKey={({ uid }) => uid}
        rowHeight={150}
        onOpen={(buy) => showItemBuyActions(shop, buy)}
      >
        {(buy) => (
          <RecordCard
            title={`${buy.ref} ${buy.item}`}
            subtitle={dotted(
              momentText(buy),
              present(ledger.partyName(buy.supplier), buy.soldTo && ledger.partyName(buy.soldTo)).join(' > '),
              buy.detail,
            )}
            figures={present<{ label: string; value: ReactNode }>(
              showsBuyRate(shop, buy) && { label: 'Buy rate', value: <Money amount={buy.buy} /> },
              {
                label: 'Sale rate',
                value: buy.sale > 0 ? <Money amount={buy.sale} /> : say('own use', 'apna use'),
              },
              seesProfit && { label: 'Profit', value: amount(buyProfit(buy), buyProfit(buy) >= 0, 'danger') },
              showsBuyRate(shop, buy) && {
                label: 'Paid',
                value: amount(ledger.itemPaid(buy), ledger.itemPaid(buy) >= buy.buy, 'warning'),
              },
            )}
          />
        )}
      </VirtualList>
    </SectionCard>
  )
}

/**
 * Builds the document behind the share actions. It is called from an action and not while
 * rendering, so it takes access and ledger from the shop instead of through the `useAgency` hook.
 */
function expensesDocument(shop: ShopController, { expenses, buys }: PeriodRecords, range: DateRange): AgencyDocument {
  const { seesProfit } = accessOf(shop)
  const ledger = ledgerOf(shop)
  const spent = tableOf(
    expenses,
    [
      ['Date', momentText],
      ['Category', ({ category }) => category],
      ['Detail', ({ desc }) => desc],
      ['Paid from', ({ paidFrom }) => paidFrom],
      ['Status', ({ paid }) => (paid ? 'Paid' : 'Unpaid')],
      ['Amount', ({ amount }) => amount, 'sum'],
    ],
    say('Expenses', 'Kharchay'),
  )
  // A column stands for the whole table, so Buy and Paid depend on `seesProfit` alone. Someone
  // without it finds no buy rate here even for own-use purchases, although the cards on the screen
  // show it for those.
  const bought = tableOf(
    buys,
    [
      ['Date', momentText],
      ['Item', ({ item }) => item],
      ['Supplier', ({ supplier }) => ledger.partyName(supplier)],
      seesProfit && ['Buy', ({ buy }) => buy, 'amount'],
      ['Sale', ({ sale }) => sale, 'amount'],
      seesProfit && ['Profit', buyProfit, 'amount'],
      seesProfit && ['Paid', (buy) => ledger.itemPaid(buy), 'amount'],
    ],
    say('Purchases (items)', 'Purchases (saman)'),
  )
  // The summary counts and adds the expenses only; purchases appear just in their own section.
  // Unpaid is limited to the period here, so it can be lower than the Unpaid tile on the screen.
  return {
    title: 'Expenses',
    subtitle: periodText(range),
    summary: [
      ['Entries', String(expenses.length)],
      ['Total', money(totalOf(expenses))],
      ['Unpaid', money(unpaidOf(expenses))],
    ],
    sections: [spent, bought],
  }
}
