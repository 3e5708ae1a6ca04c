/*
 * Shows the statement of one ledger account, client or supplier over a chosen period. The panel
 * holds the picked account and the two dates, and `Statement` finds the lines: from the khata for
 * a key with an id, otherwise from the ledger. `accountStatement` turns them into opening, totals,
 * closing and rows with a running balance. That one result feeds the tiles, the table, the printed
 * page and the WhatsApp text, so they show the same figures. Until the lines are loaded there is
 * no result, and the actions stay hidden.
 */
import { useMemo, useState } from 'react'
import { amountText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { type Column, DataTable } from '#kit/data/DataTable.tsx'
import { RecordCard } from '#kit/data/RecordCard.tsx'
import { DateField } from '#kit/fields/DateField.tsx'
import { money } from '#kit/formats/money.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { useAgency, useFromBooks } from '../../access/agency.ts'
import { displayDate, formatListDate, todayText } from '../../access/dates.ts'
import { useCostVisible } from '../../access/Profit.tsx'
import { findRecord } from '../../access/record.ts'
import { useFeature } from '../../access/useFeatures.ts'
import { joinDealLines } from '../../khata/hiddenCosts.ts'
import { openTourWhatsApp } from '../../papers/handOut.ts'
import { AccountPicker } from '../../parties/AccountPicker.tsx'
import { accountLabel, isAccountKey } from '../../parties/accountOptions.ts'
import { parties } from '../../parties/party.ts'
import { suppliers } from '../../parties/supplier.ts'
import { type AccountStatement, accountLines, accountStatement, type StatementRow } from '../../posting/accountLines.ts'
import { accounts, costAccounts, isCashOrBank, splitAccountKey } from '../../posting/accounts.ts'
import { ledgerLines } from '../../posting/ledgerLine.ts'
import { khataLines } from './khataLines.ts'
import {
  balanceInWords,
  balanceWithSide,
  type NamedStatement,
  printAccountStatement,
  statementSummary,
} from './printAccountStatement.tsx'
import { showLedgerEntryDialog } from './showLedgerEntryDialog.tsx'

/** The balances of the last two are no secret, but their lines are the cost of each sale. */
const tellCosts = [...costAccounts, accounts.vault, accounts.payables]

/** The lines of one account, party or supplier, with a running balance. It starts with the account key given. */
export function AccountStatementPanel({ account }: { account: string }) {
  const { shop } = useAgency()
  const [chosen, setChosen] = useState(account)
  const [from, setFrom] = useState('')
  const [to, setTo] = useState('')
  // The chosen key is checked on each render. One that the shop does not recognise counts as no
  // choice and brings up the hint to pick an account, so `Statement` gets just keys that passed.
  const key = isAccountKey(shop, chosen) ? chosen : ''
  // The hook stands first in the condition because React needs it to run on every render; behind
  // the `&&` it would be skipped for some accounts. The list holds plain account keys, so the
  // comparison takes the first part of the split key and leaves out the id.
  const isLocked = !useCostVisible() && tellCosts.includes(splitAccountKey(key)[0])
  return (
    <Stack>
      <Card>
        <Panes shares={[2, 1, 1]} stackBelow={560}>
          <AccountPicker label="Account" value={key} onChange={setChosen} />
          <DateField label="From" clearable value={from} onChange={setFrom} />
          <DateField label="To" clearable value={to} onChange={setTo} />
        </Panes>
      </Card>
      {isLocked && <EmptyState icon="lock" title="Cost aur profit ke accounts MD password se khulte hain." />}
      {key && !isLocked && <Statement account={key} from={from} to={to} />}
      {!key && (
        <EmptyState
          icon="ledger"
          title="Account Statement"
          text="Kisi bhi customer, supplier, agent ya account ka statement dekhne ke liye upar se account chunein."
        />
      )}
    </Stack>
  )
}

function Statement({ account, from, to }: { account: string; from: string; to: string }) {
  const { shop } = useAgency()
  const ledger = useDocs(ledgerLines)
  const showsCost = useCostVisible()
  const [, id] = splitAccountKey(account)
  // Hooks cannot be called conditionally, so this one runs for plain accounts too and then gives
  // undefined. The choice between the two sources is made below, by `id`.
  const ofParty = useFromBooks((shop) => (id ? khataLines(shop, id) : undefined), account)
  // Undefined stands for "still loading" and differs from a statement without rows. A plain
  // account waits for `ledger.loaded`, since balances from half the ledger would look finished but
  // be wrong. Where costs are hidden, the lines of a deal are joined before the account's own are
  // picked out, so a separate cost line does not show.
  const figures = useMemo(() => {
    const rows = showsCost ? ledger.rows : joinDealLines(ledger.rows)
    const lines = id ? ofParty : ledger.loaded ? accountLines(rows, account) : undefined
    return lines && accountStatement(lines, from, to)
  }, [ledger, id, ofParty, showsCost, account, from, to])
  // The opening balance becomes the first row of the table, with a balance but no `line`. The
  // table therefore has a row even in an empty period, which is why the "no entries" text below
  // counts `figures.rows` instead.
  const rows = useMemo(() => figures && [{ balance: figures.opening }, ...figures.rows], [figures])
  // Dots stand in for a figure that is not known yet, so that a loading statement is not read as a
  // balance of 0.
  const figure = (key: 'opening' | 'debit' | 'credit' | 'closing', text: (amount: number) => string) =>
    figures ? text(figures[key]) : '…'
  const label = accountLabel(shop, account)
  // An open start reads "Shuru se" and an open end shows today's date. The same text goes on the
  // printed page and into the message.
  const period = `${from ? displayDate(from) : 'Shuru se'} — ${displayDate(to || todayText())}`
  return (
    <SectionCard title={label} subtitle={period} icon="ledger">
      <Stack>
        {figures && <Actions account={account} statement={{ ...figures, account: label, period }} />}
        <Grid>
          <StatTile label="Opening" value={figure('opening', balanceWithSide)} />
          <StatTile label="Total Debit" value={figure('debit', amountText)} />
          <StatTile label="Total Credit" value={figure('credit', amountText)} />
          <StatTile label="Closing" value={figure('closing', balanceWithSide)} />
        </Grid>
        <DataTable<Row>
          label={label}
          columns={columns(figures)}
          rows={rows}
          rowKey={(_, index) => index}
          card={(row) => <RowCard {...row} />}
          minWidth={700}
          rowHeight={52}
        />
        {figures?.rows.length === 0 && (
          <Text tone="muted" align="center">
            Is period mein koi entry nahi.
          </Text>
        )}
        {figures && (
          <Text size="small" tone="muted">
            Closing in words: {balanceInWords(figures.closing)}
          </Text>
        )}
      </Stack>
    </SectionCard>
  )
}

/**
 * Gets the finished figures with the account's label and period, so what is printed or sent is
 * what the screen shows. The account key is still needed for the phone number and for a new entry.
 */
function Actions({ account, statement }: { account: string; statement: NamedStatement }) {
  const { shop, can } = useAgency()
  const [, id] = splitAccountKey(account)
  // The id may belong to a party or to a supplier, so both are tried, the party first. With
  // neither found the phone is undefined.
  const phone = (findRecord(shop, parties, id) ?? findRecord(shop, suppliers, id))?.contact
  return (
    <Stack row wrap gap={8}>
      <Button size="small" icon="printer" label="Print / PDF" onPress={() => printAccountStatement(shop, statement)} />
      {useFeature('t_wa') && (
        <Button
          size="small"
          kind="send"
          icon="whatsapp"
          label="WhatsApp"
          onPress={() => openTourWhatsApp(statementSummary(shop, statement), phone)}
        />
      )}
      {can('ledger:c') && (
        <Button size="small" icon="add" label="Entry" onPress={() => showLedgerEntryDialog(shop, account)} />
      )}
    </Stack>
  )
}

/** The opening balance has no line. */
type Row = Partial<StatementRow> & { balance: number }

/** How the money moved; between other accounts none has moved. */
const modeOf = ({ dr, cr, mode }: StatementRow['line']) => (isCashOrBank(dr) || isCashOrBank(cr)) && mode

/**
 * The same row as in the table, for the card layout. The opening row has no line and so shows just
 * its balance; the other rows add their amount, named Debit or Credit.
 */
const RowCard = ({ line, isDebit, balance }: Row) => (
  <RecordCard
    title={line?.desc ?? 'Opening Balance'}
    subtitle={line && dotted(formatListDate(line.dt), line.ref, modeOf(line))}
    figures={[
      ...(line ? [{ label: isDebit ? 'Debit' : 'Credit', value: money(line.amount) }] : []),
      { label: 'Balance', value: balanceWithSide(balance) },
    ]}
  />
)

/**
 * One builder for both amount columns, so each line fills one of the two and leaves the other
 * blank. The total defaults to 0 for the time before the figures are there.
 */
const amountColumn = (label: string, isDebit: boolean, total = 0): Column<Row> => ({
  label,
  width: 135,
  align: 'right',
  // The opening row stops at `row.line` and leaves the cell empty in both columns.
  cell: (row) => row.line && row.isDebit === isDebit && money(row.line.amount),
  total: money(total),
})

/**
 * Built from the figures because the footer needs their totals. The footer of the Balance column
 * is the closing balance, not a sum: adding up running balances would mean nothing.
 */
const columns = (figures?: AccountStatement): Column<Row>[] => [
  { label: 'Date', width: 90, cell: ({ line }) => line && formatListDate(line.dt) },
  { label: 'Ref', width: 130, cell: ({ line }) => line && (line.ref || '—') },
  {
    label: 'Description',
    // The mode under the description appears just where cash or a bank is on one side of the line.
    // Lines from the khata have empty `dr` and `cr`, so they are not counted as money moved.
    cell: ({ line }) => (
      <Stack gap={0}>
        <Text>{line?.desc ?? 'Opening Balance'}</Text>
        <Text size="small" tone="muted">
          {line && modeOf(line)}
        </Text>
      </Stack>
    ),
    total: 'Total',
  },
  amountColumn('Debit', true, figures?.debit),
  amountColumn('Credit', false, figures?.credit),
  {
    label: 'Balance',
    width: 135,
    align: 'right',
    cell: ({ balance }) => <Text size="name">{balanceWithSide(balance)}</Text>,
    total: balanceWithSide(figures?.closing ?? 0),
  },
]
