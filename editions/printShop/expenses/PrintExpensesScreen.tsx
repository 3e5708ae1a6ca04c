/*
 * Lists the shop's expenses by period, with a card of the largest categories, an export and a form
 * to add, edit or delete one. The card, the subtitle and the report work from the rows the list
 * hands them, so their totals agree. Saving and deleting go through the shared record functions,
 * and the screen keeps no copy of the data.
 */
import { dotted } from '#core/formats/texts.ts'
import { exportReport } from '#documents/reports/exportReport.ts'
import { Chips } from '#kit/buttons/Chips.tsx'
import { ProgressBar } from '#kit/charts/ProgressBar.tsx'
import { type Report, tableOf } from '#kit/data/report.ts'
import { DateField } from '#kit/fields/DateField.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { namedChoices } from '#kit/fields/namedChoices.ts'
import { TextField } from '#kit/fields/TextField.tsx'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { numberFieldText, numberIn } from '#kit/formats/typedNumber.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { openForm } from '#kit/overlays/openForm.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import { bound } from '#kit/shapes/usePageForm.ts'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { type PrintKhata, useKhata } from '../khata/PrintKhata.ts'
import { methodLabels } from '../payments/payment.ts'
import { PaymentMethodPicker } from '../payments/paymentParts.tsx'
import { deleteRecord, saveRecord } from '../recordForms.ts'
import { listPeriod } from '../reports/periodFigures.ts'
import { amountsBy, expenseColumns, totalAmount } from '../reports/recordColumns.ts'
import { expenseCategories, expenses, type PrintExpense } from './expense.ts'

/**
 * Pairs of category and sum, largest first: Ink 500 and Kiraya 2000 come out as Kiraya, Ink. The
 * card relies on this order when it cuts the list, and the report prints it as it is.
 */
const byCategory = (listed: readonly PrintExpense[]) => amountsBy(listed, ({ cat }) => cat).sort((a, b) => b[1] - a[1])

export function PrintExpensesScreen() {
  const khata = useKhata()
  return (
    <ListPage
      title="Kharcha"
      subtitle={(found, { period }) => dotted(period, money(totalAmount(found)))}
      rows={khata.all(expenses)}
      loadingOlder={!khata.loaded}
      version={khata}
      rowKey={({ uid }) => uid}
      onOpen={(expense) => showPrintExpenseForm(khata, expense)}
      period={listPeriod()}
      figures={(found) => <LargestCategories listed={found} />}
      row={({ cat, date, method, note, amount }) => (
        <>
          <IconBadge icon="expense" tone="warning" size={36} />
          <TwoLineText title={cat} sub={dotted(dateText(date), methodLabels[method], note)} />
          <Text size="heading">
            <Money amount={amount} />
          </Text>
        </>
      )}
      actions={(found, { period }) => [
        { label: 'Export', icon: 'share', run: () => exportReport(khata.shop, expensesReport(found, period)) },
      ]}
      add={{ label: 'Naya kharcha', icon: 'add', run: () => showPrintExpenseForm(khata) }}
      empty={{ icon: 'expense', title: 'Koi kharcha nahi' }}
    />
  )
}

function LargestCategories({ listed }: { listed: readonly PrintExpense[] }) {
  // Covers the whole list, while only the six largest categories get a bar, so the bars shown need
  // not add up to it. Sums of 2000 and 500 give parts of 0.8 and 0.2. An empty list gives no
  // categories, so nothing is divided by its total of 0.
  const total = totalAmount(listed)
  return (
    <SectionCard
      title="Kul kharcha"
      trailing={
        <Text size="lineTotal">
          <Money amount={total} />
        </Text>
      }
    >
      {listed.length === 0 && <Text tone="muted">Abhi koi kharcha nahi</Text>}
      <Grid columns={[1, 3]}>
        {byCategory(listed)
          .slice(0, 6)
          .map(([name, sum]) => (
            <div key={name}>
              <KeyValueRow label={name} value={<Money amount={sum} />} />
              <ProgressBar part={sum / total} label={name} />
            </div>
          ))}
      </Grid>
    </SectionCard>
  )
}

/**
 * The total row is written by position: its five cells have to match `expenseColumns`, with the
 * amount last. Whoever adds or moves a column there must change this row too. In the second
 * section, `amounts` names the money column by its index, counted from 0.
 */
const expensesReport = (listed: readonly PrintExpense[], period: string): Report => ({
  title: 'Kharcha',
  subtitle: period,
  summary: [['Kul kharcha', money(totalAmount(listed))]],
  sections: [
    { ...tableOf(listed, expenseColumns), total: ['', 'KUL', '', '', totalAmount(listed)] },
    { title: 'Qisam ke hisaab se', headers: ['Qisam', 'Raqam'], rows: byCategory(listed), amounts: [1] },
  ],
})

/**
 * One form for both cases: without `expense` it creates a record, with it the same fields edit
 * that record and a delete action is offered.
 */
function showPrintExpenseForm(khata: PrintKhata, expense?: PrintExpense): Promise<unknown> {
  // The defaults fill in a new expense: the first category, cash and the moment at which the form
  // opens.
  const { cat = expenseCategories[0], method = 'cash', note = '', date = Date.now() } = expense ?? {}
  return openForm({
    title: expense ? 'Kharcha edit' : 'Naya kharcha',
    width: 480,
    values: { cat, method, note, date, amount: numberFieldText(expense?.amount) },
    // The category choices are built from the category the form opened with, not from the one now
    // selected, so they do not change while the user picks.
    fields: (form) => (
      <>
        <Chips
          label="Qisam"
          choices={namedChoices(expenseCategories, cat)}
          value={form.values.cat}
          onChange={(cat) => form.set({ cat })}
        />
        <NumberField label="Raqam" required {...bound(form, 'amount')} />
        <PaymentMethodPicker value={form.values.method} onChange={(method) => form.set({ method })} />
        <TextField label="Detail (optional)" {...bound(form, 'note')} />
        <DateField label="Tareekh" value={form.values.date} onChange={(date) => form.set({ date })} />
      </>
    ),
    // Answers either the saving itself or the message to show. An amount of 0 or less, which
    // includes an empty field, is refused.
    save(typed) {
      const amount = numberIn(typed.amount)
      // `amount` and `note` have to follow the spread: `typed.amount` is still the text from the
      // field, and the number must replace it.
      return amount > 0
        ? saveRecord(khata, expenses, expense, { ...typed, amount, note: typed.note.trim() })
        : 'Raqam likhein'
    },
    onDelete:
      expense &&
      (() =>
        deleteRecord(khata, expenses, expense.uid, {
          title: 'Kharcha delete?',
          text: `${money(expense.amount)} hata diya jaye ga.`,
        })),
  })
}
