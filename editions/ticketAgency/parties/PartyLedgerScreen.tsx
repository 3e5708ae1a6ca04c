/*
 * Shows one party's account in three views: the running ledger for a period, and the open entries
 * to receive or to pay. The page holds the picked period and the view; the ledger table cuts its
 * rows from that period, while the open entries and the balance on top are those of the account as
 * it stands now. Lines lead back to the ticket, purchase or payment they came from. The statement
 * offered for sharing gets the same party, side and period as the ledger on screen.
 */
import { useMemo, useState } from 'react'
import { allTime, formatDate } from '#core/formats/dates.ts'
import { amountOrNothing, amountText } from '#core/formats/numberText.ts'
import { present } from '#core/formats/present.ts'
import { say } from '#core/formats/say.ts'
import { dotted } from '#core/formats/texts.ts'
import { isPositive } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { daysSince, windowRows } from '#editions/shared/ledger/ledger.ts'
import { Tabs } from '#kit/buttons/Tabs.tsx'
import { type Column, DataTable } from '#kit/data/DataTable.tsx'
import { RecordCard } from '#kit/data/RecordCard.tsx'
import { DateRangeBar } from '#kit/fields/DateRangeBar.tsx'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { periodRange } from '#kit/formats/periodRange.ts'
import { LoadingPage } from '#kit/frame/LoadingPage.tsx'
import { Page } from '#kit/frame/Page.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import type { Tone } from '#kit/theme/styling.ts'
import { Money } from '#kit/typography/Money.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { useDateRange } from '#shell/home/useDateRange.ts'
import { useAgency } from '../agency.ts'
import { showItemBuyActions } from '../expenses/expenseActions.tsx'
import type { AgencyLedger } from '../ledger/AgencyLedger.ts'
import { type AccountSide, agingBuckets, agingLabels, hasDays, type PendingInvoice } from '../ledger/account.ts'
import { midnight } from '../ledger/entries.ts'
import { ledgerEntryCode, ledgerRows, type PartyLedgerRow, rowTexts, ticketOfRow } from '../ledger/ledgerRows.ts'
import { documentActions } from '../papers/shareMenu.ts'
import { statementDocument } from '../papers/statement.ts'
import { showPaymentActions } from '../payments/paymentActions.ts'
import { agencyBalanceText } from '../texts.ts'
import { buyerOwes, routeCode } from '../tickets/ticket.ts'
import { showTicketActions } from '../tickets/ticketActions.tsx'
import { partyTypes, type Side } from './party.ts'
import { paymentActions, showPartyActions } from './partyActions.ts'

/**
 * The last two names are also the fields of the account, which is how the page picks the side to
 * show with account[view].
 */
type View = 'ledger' | 'receivable' | 'payable'

/** A party's account, or one side of it: its ledger, and what is still open. */
export function PartyLedgerScreen({ partyId, side }: { partyId: string; side: Side }) {
  const { shop, ledger } = useAgency()
  // Starts at 0 and ends with today, which the check below treats as "All".
  const [picked, setPicked] = useDateRange(() => ({ start: 0, end: periodRange('today').end }))
  const [view, setView] = useState<View>('ledger')
  const isPhone = useIsPhone()
  // Stands after the page's hooks, so that each drawing calls the same hooks in the same order
  // whether or not the ledger has loaded.
  if (!ledger.loaded) return <LoadingPage title={ledger.partyName(partyId)} />

  const account = ledger.accountOf(partyId, side)
  const { party, receivable, payable, balance } = account
  // "All" also holds what is dated ahead, so that the ledger ends on the party's balance.
  const isWhole = !hasDays(account) || (picked.start <= 0 && picked.end === periodRange('today').end)
  // A period that was really narrowed, such as one ending yesterday, stays as picked. An account
  // without days takes the whole time, and its date bar is hidden too.
  const range = isWhole ? allTime : picked
  const views: { value: View; label: string }[] = [
    { value: 'ledger', label: say('Ledger', 'Khata') },
    { value: 'receivable', label: `${say('To receive', 'Lena baqi')} (${receivable.open.length})` },
    { value: 'payable', label: `${say('To pay', 'Dena baqi')} (${payable.open.length})` },
  ]
  // An account whose party has no uid offers its documents alone, since payments and the party
  // menu need a party on record.
  const actions = present(
    ...(party.uid ? paymentActions(shop, party) : []),
    ...documentActions(shop, () => statementDocument(shop, partyId, side, range)),
    party.uid && {
      label: say('More', 'Aur'),
      icon: 'dots',
      iconOnly: true,
      run: () => showPartyActions(shop, party, side, true),
    },
  )
  return (
    <Page
      title={ledger.partyName(partyId)}
      subtitle={dotted(partyTypes[side === 'sup' ? 'supplier' : party.type].label, party.code, party.phone, party.city)}
      actions={actions}
      fills={!isPhone}
    >
      <Stack grow gap={8}>
        <Panes shares={[2, 3]} stackBelow={760}>
          <div>
            <Text size="label">Balance</Text>
            <Text size="kpi" tone={balance === 0 ? 'success' : 'warning'}>
              {agencyBalanceText(balance)}
            </Text>
          </div>
          {view === 'ledger' && hasDays(account) && <DateRangeBar value={picked} onChange={setPicked} />}
        </Panes>
        <Tabs label={say('Ledger', 'Khata')} choices={views} value={view} onChange={setView} />
        {view === 'ledger' ? (
          <LedgerLines partyId={partyId} side={side} {...range} fill={!isPhone} />
        ) : (
          <OpenInvoices side={account[view]} fill={!isPhone} />
        )}
      </Stack>
    </Page>
  )
}

/**
 * A line knows just the uid of its record, so the three collections are tried in turn: ticket,
 * purchase, payment. A uid found in none of them opens nothing.
 */
function openLedgerEntry(shop: ShopController, { records }: AgencyLedger, uid: string): unknown {
  const [ticket, buy, payment] = [records.tickets.get(uid), records.buys.get(uid), records.payments.get(uid)]
  if (ticket) return showTicketActions(shop, ticket)
  return buy ? showItemBuyActions(shop, buy) : payment && showPaymentActions(shop, payment)
}

/**
 * Zero, and anything too small to count as positive, reads as DB. A balance of -500 is CR.
 */
const debitOrCredit = (balance: number) => (isPositive(-balance) ? 'CR' : 'DB')

/** A sale that was paid on the spot never became an open invoice, and does not age. */
function invoiceAge(row: PartyLedgerRow): number {
  // A purchase sold for 10,000 with 4,000 received still owes 6,000 and ages from its date; with
  // all 10,000 received it owes 0 and its age stays 0. Rows of another kind owe 0 here.
  const owed =
    row.kind === 'tix_sale'
      ? buyerOwes(row.record)
      : row.kind === 'buy_sale'
        ? row.record.sale - row.record.received
        : 0
  // A row dated ahead would give negative days, so the age stops at 0.
  return isPositive(owed) ? Math.max(0, daysSince(row.date, Date.now())) : 0
}

/** The texts of one line. Without a row it is the balance brought into the period. */
function displayLine(ledger: AgencyLedger, row: PartyLedgerRow | undefined) {
  // Holds an empty text for the columns a line may leave out, so a cell can read its key without a
  // check. Code and description are missing here because each line sets them itself.
  const blank = { date: '', no: '', reference: '', pnr: '', passport: '', debit: '', credit: '', days: '' }
  if (!row) return { ...blank, code: 'OB', description: 'OPENING BALANCE' }
  const code = ledgerEntryCode(row)
  const { ref, name, detail } = rowTexts(ledger, row)
  const ticket = ticketOfRow(row)
  // Used for lines that belong to a ticket, where the description names the passenger and would
  // not tell a refund or a receipt from the sale.
  const prefix = code === 'RFD' ? '(RFD.) ' : code === 'BR' ? 'RECEIVED • ' : ''
  // A line of a ticket shows the ticket's number, PNR and passport, and falls back to the invoice
  // number when the ticket has no reference. Other lines leave those columns blank and describe
  // themselves by name and detail; receipts and payments are worded as "Receipt", with the number
  // if there is one.
  const own = ticket
    ? {
        no: ticket.no > 0 ? String(ticket.no) : '',
        reference: ticket.ref || ledger.invoiceNo(ticket),
        pnr: ticket.pnr,
        passport: ticket.passport,
        description: `${prefix}${ticket.pax} ${routeCode(ticket)} PNR:${ticket.pnr}`.toUpperCase(),
      }
    : {
        reference: code === 'BR' || code === 'BP' ? (ref ? `Receipt #${ref}` : 'Receipt') : ref,
        description: dotted(name, detail).toUpperCase(),
      }
  // The opening entry of an account is a row of its own kind and is shown without a date.
  const date = row.kind === 'open' ? '' : formatDate(row.date, 'dd-MM-yy')
  // The age is given for invoices alone, and a settled one shows 0 rather than a blank.
  const days = code === 'INV' ? String(invoiceAge(row)) : ''
  // The order of the spreads matters: the line's own texts have to come after the blanks to
  // replace them.
  return { ...blank, ...own, code, date, days, debit: amountOrNothing(row.debit), credit: amountOrNothing(row.credit) }
}

/**
 * A code that is not listed here is drawn in plain ink.
 */
const codeTones: Partial<Record<string, Tone>> = { INV: 'kind', RFD: 'violet', BP: 'danger', PUR: 'amber' }

/**
 * Start and end come as two numbers and not as one range object, so the memo below compares them
 * by value and is not upset by a new object with the same dates.
 */
interface LinesProps {
  partyId: string
  side: Side
  start: number
  end: number
  fill: boolean
}

function LedgerLines({ partyId, side, start, end, fill }: LinesProps) {
  const { shop, ledger } = useAgency()
  const part = useMemo(
    () => windowRows(ledgerRows(ledger, partyId, side), { start, end }),
    [ledger, partyId, side, start, end],
  )
  // The opening balance can have either sign, so its size is tested. The result is a number
  // because it also shifts the line numbers.
  const carried = isPositive(Math.abs(part.opening)) ? 1 : 0
  // An undefined row stands for the balance brought into the period, and its running balance is
  // the opening one. Without an opening balance the entries start at once.
  const lines = useMemo(
    () =>
      (carried ? [undefined, ...part.rows] : part.rows).map((row) => ({ row, balance: row?.balance ?? part.opening })),
    [part, carried],
  )
  type Line = (typeof lines)[number]
  // Makes a column that shows one text of the line. The look is spread in before the cell, so it
  // can set width, alignment and total but not replace the cell.
  const column = (
    label: string,
    key: keyof ReturnType<typeof displayLine>,
    look: Partial<Column<Line>>,
  ): Column<Line> => ({
    label,
    ...look,
    cell: ({ row }) => {
      const line = displayLine(ledger, row)
      return (
        <Text size="label" tone={codeTones[line.code] ?? 'ink'}>
          {line.code === 'BR' ? <b>{line[key]}</b> : line[key]}
        </Text>
      )
    },
  })
  // The line brought forward has no number and the first entry is 1 either way: with a carried
  // line it stands at index 1, and 1 + 1 - 1 gives 1. Debit and credit totals come from the
  // period's figures, and the opening line has no amount in either column.
  const columns: Column<Line>[] = [
    { label: '#', width: 34, cell: ({ row }, at) => row && at + 1 - carried },
    column('Vch', 'code', { width: 32 }),
    column('Date', 'date', { width: 64 }),
    column('Inv', 'no', { width: 42 }),
    column('Reference', 'reference', { width: 92 }),
    column('PNR', 'pnr', { width: 64 }),
    column('Passport', 'passport', { width: 78 }),
    column('Description', 'description', { total: `TOTAL (${part.rows.length})` }),
    column('Debit', 'debit', { width: 84, align: 'right', total: amountText(part.debit) }),
    column('Credit', 'credit', { width: 84, align: 'right', total: amountText(part.credit) }),
    {
      label: 'Balance',
      width: 84,
      align: 'right',
      // Shown without a sign; the DB/CR column beside it tells the direction, for the lines as for
      // the total.
      cell: ({ balance }) => <b>{amountText(Math.abs(balance))}</b>,
      total: amountText(Math.abs(part.closing)),
    },
    { label: 'DB/CR', width: 40, cell: ({ balance }) => debitOrCredit(balance), total: debitOrCredit(part.closing) },
    column('Days', 'days', { width: 34, align: 'right' }),
  ]
  // Without a row the defaults of the destructuring word the card as the opening balance, and just
  // the balance figure remains. A row with no credit shows its debit, even if that is 0.
  const card = ({ row, balance }: Line) => {
    const { ref = '', name = 'Opening balance', text = '', detail = '' } = row ? rowTexts(ledger, row) : {}
    return (
      <RecordCard
        title={`${ref} ${name}`}
        subtitle={dotted(row && row.kind !== 'open' && dateText(row.date), text, detail)}
        figures={present(
          row &&
            (row.credit > 0
              ? { label: 'Credit', value: money(row.credit) }
              : { label: 'Debit', value: money(row.debit) }),
          { label: 'Balance', value: `${money(Math.abs(balance))} ${debitOrCredit(balance)}` },
        )}
      />
    )
  }
  // Lines are keyed by position, because the line brought forward has no record to take a key
  // from. For the same reason opening it does nothing.
  return (
    <>
      <DataTable
        {...{ columns, card, fill }}
        label={say('Ledger', 'Khata')}
        rows={lines}
        rowKey={(_, at) => at}
        rowHeight={30}
        minWidth={1080}
        dense
        surface
        empty={say('No entries in this period', 'Is muddat mein koi entry nahi')}
        onOpen={({ row }) => row && openLedgerEntry(shop, ledger, row.record.uid)}
      />
      {fill && (
        <Text size="label">
          {say(
            'Up / Down = select line • Enter / click = open • DB = receivable, CR = payable',
            'Up / Down = line chunein • Enter / click = kholein • DB = lena, CR = dena',
          )}
        </Text>
      )}
    </>
  )
}

/**
 * Lateness is judged first, so a partly paid invoice that is past due reads OVERDUE and not
 * PARTIAL. The due date is compared with midnight, not with the present hour, so the badge does
 * not change in the course of a day.
 */
function InvoiceBadge({ due, paid }: PendingInvoice) {
  if (due < midnight(Date.now())) return <Pill tone="danger">OVERDUE</Pill>
  return paid > 0 ? <Pill tone="warning">PARTIAL</Pill> : <Pill tone="info">UNPAID</Pill>
}

function OpenInvoices({ side, fill }: { side: AccountSide; fill: boolean }) {
  const { shop, ledger } = useAgency()
  // Bucket amounts and labels are matched by position, so both lists must keep the same order. The
  // row key joins id, kind and date, which keeps entries of the same id apart when one of the
  // others differs. The id also serves as the uid by which the entry's record is opened.
  return (
    <>
      <Grid columns={[2, 5]} gap={8}>
        {agingBuckets(side, Date.now()).map((amount, at) => (
          <StatTile key={agingLabels[at]} label={`${agingLabels[at]} ${say('days', 'din')}`} value={money(amount)} />
        ))}
        <StatTile label="Advance" value={money(side.advance)} />
      </Grid>
      <DataTable<PendingInvoice>
        label="Pending"
        surface
        fill={fill}
        rows={side.open}
        rowKey={({ id, kind, date }) => id + kind + date}
        empty={say('Nothing pending', 'Kuch pending nahi')}
        columns={[
          { label: 'Entry', flex: 3, cell: ({ label, pax }) => dotted(label, pax) },
          { label: 'Date', cell: ({ date }) => dateText(date) },
          { label: 'Due', cell: ({ due }) => dateText(due) },
          { label: 'Status', cell: InvoiceBadge },
          {
            label: say('Balance', 'Baqi'),
            align: 'right',
            // Each line shows what is left after part payments, while the total below is taken
            // from the account's side and not added up here.
            cell: ({ left }) => (
              <b>
                <Money amount={left} />
              </b>
            ),
            total: <Money amount={side.total} />,
          },
        ]}
        card={(invoice) => (
          <RecordCard
            title={dotted(invoice.label, invoice.pax)}
            subtitle={dotted(dateText(invoice.date), `due ${dateText(invoice.due)}`, money(invoice.left))}
            trailing={<InvoiceBadge {...invoice} />}
          />
        )}
        onOpen={({ id }) => openLedgerEntry(shop, ledger, id)}
      />
    </>
  )
}
