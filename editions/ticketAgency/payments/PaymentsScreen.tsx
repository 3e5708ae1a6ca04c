import { useMemo, useState } from 'react'
import { type DateRange, formatDate } from '#core/formats/dates.ts'
import { present } from '#core/formats/present.ts'
import { say } from '#core/formats/say.ts'
import { dotted } from '#core/formats/texts.ts'
import { showsAsZero } from '#core/formats/tolerances.ts'
import { Tabs } from '#kit/buttons/Tabs.tsx'
import type { Column } from '#kit/data/DataTable.tsx'
import { RecordCard } from '#kit/data/RecordCard.tsx'
import { tableOf } from '#kit/data/report.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { Avatar } from '#kit/pictures/Avatar.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { useAgency } from '../agency.ts'
import type { AgencyLedger } from '../ledger/AgencyLedger.ts'
import { entryMoment, paymentModes, roundedSum } from '../ledger/entries.ts'
import { openPaymentForm } from '../pages.tsx'
import { listActions } from '../papers/shareMenu.ts'
import { Figures, MoreButton } from '../shell/pageParts.tsx'
import { momentText, periodText, signedText } from '../texts.ts'
import { openRefundFinder } from '../tickets/ticketActions.tsx'
import type { AgencyPayment, Direction } from './payment.ts'
import { directionChoices, showPaymentActions } from './paymentActions.ts'

/** The first invoices that a payment went to, and what was left over. */
function appliedLine(ledger: AgencyLedger, payment: AgencyPayment): string {
  const applied = ledger.allocationsOf(payment)
  const advance = payment.amount - roundedSum(applied, ({ amount }) => amount)
  return dotted(
    ...applied.slice(0, 3).map(({ due, amount }) => `${due.label} ${money(amount)}`),
    applied.length > 3 && `+${applied.length - 3}`,
    !showsAsZero(advance) && `Advance ${money(advance)}`,
  )
}

const looks = {
  in: { totalLabel: 'Total Received', tone: 'success', icon: 'cash_in' },
  out: { totalLabel: 'Total Paid', tone: 'danger', icon: 'cash_out' },
} as const

const total = (payments: readonly AgencyPayment[]): number => roundedSum(payments, ({ amount }) => amount)

export function PaymentsScreen() {
  const { shop, ledger, can } = useAgency()
  const [dir, setDir] = useState<Direction>('in')
  const rows = useMemo(() => (ledger.loaded ? ledger.records.payments.where('dir', dir) : undefined), [ledger, dir])
  const { totalLabel, tone } = looks[dir]
  const showActions = (payment: AgencyPayment) => showPaymentActions(shop, payment)
  const nameOf = ({ party }: AgencyPayment) => ledger.partyName(party)
  const none = say('No payments in this period', 'Is muddat mein koi payment nahi')
  return (
    <ListPage
      title="Payments"
      subtitle={() =>
        say(
          'Payment In / Out — ledger updates automatically on posting',
          'Payment In / Out — post karte hi ledger automatic update',
        )
      }
      rows={rows}
      version={ledger}
      rowKey={({ uid }) => uid}
      search={{ hint: 'Party, ref, note...', texts: (payment) => [nameOf(payment), payment.ref, [payment.note]] }}
      period={{ dateOf: ({ date }) => date, start: 'month' }}
      figures={(found, { range }) => <PaymentFigures {...{ dir, found, range }} />}
      actions={(found, { range }) =>
        present(
          { label: 'Pay Supplier', icon: 'money_out', run: () => openPaymentForm(shop, { dir: 'out' }) },
          can('refund') && { label: 'Refund', icon: 'undo', run: () => openRefundFinder(shop) },
          ...listActions(shop, () => ({
            title: dir === 'in' ? 'Payments Received' : 'Payments Paid',
            subtitle: periodText(range),
            summary: [
              ['Entries', String(found.length)],
              [totalLabel, money(total(found))],
            ],
            sections: [paymentTable(ledger, found)],
          })),
        )
      }
      add={{ label: 'Receive Payment', icon: 'add', run: () => openPaymentForm(shop, { dir: 'in' }) }}
      columns={paymentColumns(ledger, tone, showActions)}
      rowHeight={54}
      card={(payment) => (
        <RecordCard
          leading={<Avatar name={nameOf(payment)} tone={tone} size={44} />}
          title={nameOf(payment)}
          subtitle={dotted(momentText(payment), payment.mode, payment.ref, payment.edits > 0 && 'edited')}
          trailing={
            <Text align="right">
              <Text size="name" tone={tone}>
                {signedText(dir === 'in' ? payment.amount : -payment.amount)}
              </Text>
              <Text size="label">{dir === 'in' ? 'RECEIVED' : 'PAID'}</Text>
            </Text>
          }
          actions={<Text size="label">{appliedLine(ledger, payment)}</Text>}
        />
      )}
      onOpen={showActions}
      onMore={showActions}
      empty={{ icon: 'payments', title: none, notFound: none }}
    >
      <InfoBox>
        <b>{say('Why is a payment applied automatically?', 'Payment khud kyun lag jati hai?')}</b>{' '}
        {say(
          'When you post a payment, the app applies it automatically to the oldest pending ticket (money belongs to the whole account, not one ticket). That is why pending goes down by itself. Each payment shows which ticket it was applied to; extra money becomes an Advance and is applied to the next ticket automatically.',
          'Jab aap payment post karte hain to app usay khud-ba-khud sab se purane pending ticket par laga deti hai (paisa kisi ticket ke naam nahi, poore khaate ke naam hota hai). Isi liye pending apne aap kam ho jata hai. Har payment ke saath likha hota hai ke wo kis ticket mein lagi; zyada paisa Advance ban kar agle ticket par khud lag jata hai.',
        )}
      </InfoBox>
      <Tabs label="Payment" choices={directionChoices()} value={dir} onChange={setDir} />
    </ListPage>
  )
}

interface FiguresProps {
  dir: Direction
  found: readonly AgencyPayment[]
  range: DateRange
}

function PaymentFigures({ dir, found, range }: FiguresProps) {
  const { totalLabel, tone, icon } = looks[dir]
  return (
    <Figures
      tiles={[
        {
          icon,
          tone,
          label: totalLabel,
          value: <Money amount={total(found)} />,
          valueTone: tone,
          sub: `${found.length} entries`,
        },
        ...paymentModes.map((mode) => {
          const sum = total(found.filter((payment) => payment.mode === mode))
          return sum > 0 && { icon: 'payments', label: mode, value: <Money amount={sum} />, sub: periodText(range) }
        }),
      ]}
    />
  )
}

function paymentColumns(
  ledger: AgencyLedger,
  tone: 'success' | 'danger',
  showActions: (payment: AgencyPayment) => void,
): Column<AgencyPayment>[] {
  const more = (payment: AgencyPayment) => (
    <MoreButton name={ledger.voucherNo(payment)} onPress={() => showActions(payment)} />
  )
  const amountOf = ({ amount }: AgencyPayment) => (
    <Text size="name" tone={tone}>
      <Money amount={amount} />
    </Text>
  )
  return [
    {
      label: 'Date',
      width: 108,
      cell: (payment) => (
        <TwoLineText title={dateText(payment.date)} sub={formatDate(entryMoment(payment), 'hh:mm a')} />
      ),
    },
    {
      label: 'Party',
      flex: 3,
      cell: (payment) => <TwoLineText title={ledger.partyName(payment.party)} sub={ledger.voucherNo(payment)} />,
    },
    { label: 'Mode', width: 80, cell: ({ mode }) => mode },
    {
      label: 'Ref / note',
      flex: 2.5,
      cell: ({ ref, note, edits }) => dotted(ref, note, edits > 0 && `(edited ${edits}x)`),
    },
    {
      label: say('Applied to', 'Kahan lagi'),
      flex: 4,
      cell: (payment) => <Text size="label">{appliedLine(ledger, payment)}</Text>,
    },
    { label: say('Amount', 'Raqam'), flex: 2, align: 'right', cell: amountOf },
    { label: 'Action', width: 56, align: 'right', cell: more },
  ]
}

const paymentTable = (ledger: AgencyLedger, payments: readonly AgencyPayment[]) =>
  tableOf(payments, [
    ['Date', momentText],
    ['No.', (payment) => ledger.voucherNo(payment)],
    ['Party', ({ party }) => ledger.partyName(party)],
    ['Mode', ({ mode }) => mode],
    ['Ref / note', ({ ref, note }) => dotted(ref, note)],
    [say('Amount', 'Raqam'), ({ amount }) => amount, 'sum'],
  ])
