/*
 * Draws one party's account page: the header with its buttons, four figure tiles, the rows of the
 * statement and a legend. PartyKhataPage resolves the party from the two ids and builds the
 * statement once the record families it needs are loaded. That one statement feeds the buttons,
 * the tiles and the rows, so they come from the same build. Until it exists it is undefined, which
 * the tiles show as "…" and which is not the same as an account without entries.
 */
import { halfPaisa, isDue, showsAsZero } from '#core/formats/tolerances.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { type Column, DataTable } from '#kit/data/DataTable.tsx'
import { RecordCard } from '#kit/data/RecordCard.tsx'
import { money } from '#kit/formats/money.ts'
import { Page } from '#kit/frame/Page.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { useAgency, useFromBooks } from '../access/agency.ts'
import { displayDate } from '../access/dates.ts'
import { openRowMenu, RowActions } from '../access/listParts.tsx'
import { useMdPasswordAction } from '../access/mdPassword.tsx'
import { isCostVisible, Profit } from '../access/Profit.tsx'
import { navigateTo } from '../access/routes.ts'
import { detailLine } from '../parties/pickerOptions.ts'
import { partyBalanceText } from '../travel/payments/partyBalance.ts'
import { entryActions, khataActions, listOfParty, moneyActions } from './khataActions.ts'
import {
  buildPartyStatement,
  type PartyRef,
  type PartyStatement,
  type PartyStatementRow,
  partyRefFor,
  statementFamilies,
} from './partyStatement.ts'
import { autoPayLines, timeOf } from './statementPaper.tsx'

const listLinks = { agents: 'All Agents', customers: 'All Customers', suppliers: 'All Suppliers' }

/** The running account of a client, a supplier, or one who is both. */
export function PartyKhataPage({ clientId = '', supplierId = '' }: { clientId?: string; supplierId?: string }) {
  const { shop, docs } = useAgency()
  // Found apart from the statement, so the title and the "Party nahi mili" page do not wait for
  // the statement's record families.
  const party = partyRefFor(shop, clientId, supplierId)
  // Gives undefined both without a party and while a family is still loading. The cost flag goes
  // into the build: when it is false, a supplier's purchases come as one joined row while the
  // balance stays the same.
  const statement = useFromBooks(
    () =>
      party && docs.loaded(...statementFamilies) ? buildPartyStatement(shop, party, isCostVisible(shop)) : undefined,
    clientId + supplierId,
  )
  const mdPassword = useMdPasswordAction()
  // The password action is offered only while costs are hidden. Once they are visible there is
  // nothing to unlock and the array adds no button.
  const unlock = mdPassword && !isCostVisible(shop) ? [mdPassword] : []
  // The id in the route decides, not the record found: a clientId whose party is missing still
  // leads to 'customers', because listOfParty falls back to that for undefined. The same value
  // tells khataActions where to go after a deletion.
  const list = clientId ? listOfParty(party?.client) : 'suppliers'
  const back = { icon: 'back', run: () => navigateTo(list) }
  // This early return has to stay below the hooks, since React needs the same hooks in the same
  // order on each render.
  if (!party)
    return (
      <Page
        title="Party nahi mili"
        subtitle="Shayad delete ho chuki hai"
        labelledActions
        actions={[{ label: 'Wapas', ...back }]}
      >
        {null}
      </Page>
    )
  const { name, contact, city, terms } = party.main
  // Terms of 15 read "Terms 15 din". With terms of 0 a client reads "full payment", while a party
  // that is only a supplier gets no terms text.
  const termsText = terms > 0 ? `Terms ${terms} din` : party.client && 'Terms: full payment'
  return (
    <Page
      title={detailLine(name, party.typeLabel)}
      subtitle={detailLine(contact, city, termsText, party.code && `#${party.code}`)}
      actions={[{ label: listLinks[list], ...back }, ...unlock, ...moneyActions(shop, party)]}
    >
      <Stack>
        <Stack row wrap gap={8}>
          {khataActions(shop, party, list, statement)
            .filter((action) => action !== false)
            .map(({ run, ...button }) => (
              <Button key={button.label} size="small" {...button} onPress={run} />
            ))}
        </Stack>
        <Figures party={party} statement={statement} />
        <Stack row wrap gap={8} align="baseline">
          <SectionTitle>Ledger Statement</SectionTitle>
          <Text size="small" tone="muted">
            Purani entries se aaj tak — sab kuch
          </Text>
        </Stack>
        <Entries party={party} rows={statement?.rows} />
        <Legend isClient={party.client !== undefined} />
      </Stack>
    </Page>
  )
}

/**
 * Lets Figures destructure before there is a statement. These zeros are not printed, because each
 * figure taken from them passes through `known`, which puts "…" in its place.
 */
const waiting = {
  balance: 0,
  pending: 0,
  pendingBills: 0,
  overdue: 0,
  profit: 0,
  ticketCount: 0,
  counterSaleCount: 0,
  saleTotal: 0,
}

function Figures({ party: { client }, statement }: { party: PartyRef; statement?: PartyStatement }) {
  const { balance, pending, pendingBills, overdue, profit, ticketCount, counterSaleCount, saleTotal } =
    statement ?? waiting
  // Asks whether the statement exists, not whether the figure is zero, so a true zero is printed
  // as money and only a missing statement reads "…".
  const known = (text: string) => (statement ? text : '…')
  // The sign carries the direction: above zero the party owes us, below zero we owe the party.
  // With 785 of purchases and 100 paid the balance is −685 and the DENI text applies. A zero also
  // lands in that branch, but isSettled keeps it from being shown.
  const owed = balance > 0 ? 'yeh raqam hum ne party se LENI hai' : 'yeh raqam hum ne party ko DENI hai'
  const isSettled = showsAsZero(balance)
  return (
    <Grid>
      <StatTile
        form="badge"
        icon="ledger"
        label="Balance"
        valueTone={isSettled ? undefined : 'danger'}
        value={known(partyBalanceText(balance))}
        sub={known(isSettled ? 'hisab barabar' : owed)}
      />
      <StatTile
        form="badge"
        icon="pending"
        tone="warning"
        label={client ? 'Pending (sale)' : 'Pending (purchase)'}
        value={known(money(pending))}
        sub={known(`${pendingBills} bill(s) — hum ne ${client ? 'lena' : 'dena'} hai`)}
      />
      <StatTile
        form="badge"
        icon="clock"
        tone="danger"
        label="Overdue"
        valueTone={isDue(overdue) ? 'danger' : undefined}
        value={known(money(overdue))}
        sub="due date guzar gayi"
      />
      <StatTile
        form="badge"
        icon="profit"
        tone="success"
        label="Profit (is party se)"
        value={<Profit>{known(money(profit))}</Profit>}
        sub={known(`${ticketCount} tickets${counterSaleCount > 0 ? ' + POS' : ''} · ${money(saleTotal)} sale`)}
      />
    </Grid>
  )
}

const dateOf = (row: PartyStatementRow) => (row.kind === 'open' ? 'Opening' : displayDate(row.date))
/**
 * An amount below half a paisa gives false, which React draws as an empty cell and which the
 * card's filter drops. A row thus shows only the side that has money on it.
 */
const side = (amount: number) => amount >= halfPaisa && money(amount)

/**
 * The index serves as key because the lines are plain texts without an id, and two of them may
 * read the same.
 */
const Detail = ({ row }: { row: PartyStatementRow }) => (
  <Stack gap={0}>
    <Text>{row.detail}</Text>
    {autoPayLines(row).map((line, at) => (
      <Text key={at} size="small" tone="success">
        {line}
      </Text>
    ))}
  </Stack>
)

function Entries({ party, rows }: { party: PartyRef; rows?: readonly PartyStatementRow[] }) {
  const { shop } = useAgency()
  const openMenu = (row: PartyStatementRow) => openRowMenu(row.reference, entryActions(shop, party, row))
  // entryActions leaves false in the place of each action that does not apply, so the array's
  // length says nothing; `some(Boolean)` finds out whether a real action is left. Without one, the
  // row gets no More button.
  const more = (row: PartyStatementRow) =>
    entryActions(shop, party, row).some(Boolean) && (
      <RowActions actions={[{ label: 'More', icon: 'dots', run: () => openMenu(row) }]} />
    )
  const columns: Column<PartyStatementRow>[] = [
    { label: 'Date', width: 92, cell: (row) => <TwoLineText title={dateOf(row)} sub={timeOf(row)} /> },
    {
      label: 'Reference',
      width: 100,
      cell: (row) => <TwoLineText wrapsSub title={row.reference} sub={row.subReference} />,
    },
    { label: 'Detail', cell: (row) => <Detail row={row} /> },
    { label: 'Lena', width: 96, align: 'right', cell: ({ lena }) => side(lena) },
    { label: 'Dena', width: 96, align: 'right', cell: ({ dena }) => side(dena) },
    {
      label: 'Balance',
      width: 136,
      align: 'right',
      cell: ({ balance }) => <Text size="name">{partyBalanceText(balance)}</Text>,
    },
    { label: 'More', width: 40, align: 'right', cell: more },
  ]
  // The same row as in the columns, laid out as a card. The filter at the end removes figures
  // without a value: with lena 0 and dena 780 the card lists Dena, Balance and Detail, but no
  // Lena.
  const card = (row: PartyStatementRow) => (
    <RecordCard
      title={detailLine(row.reference, row.subReference)}
      subtitle={`${dateOf(row)} ${timeOf(row)}`}
      trailing={more(row)}
      figures={[
        { label: 'Lena', value: side(row.lena) },
        { label: 'Dena', value: side(row.dena) },
        { label: 'Balance', value: partyBalanceText(row.balance) },
        { label: 'Detail', value: <Detail row={row} /> },
      ].filter(({ value }) => value)}
    />
  )
  // Rows are keyed by position because a row may stand for several source records or for none, so
  // there is no single uid that would fit each of them.
  return (
    <DataTable<PartyStatementRow>
      label="Ledger Statement"
      surface
      rowHeight={54}
      {...{ rows, columns, card }}
      rowKey={(_, index) => index}
      onOpen={openMenu}
      onMore={openMenu}
      empty='Abhi koi entry nahi. "+ New Ticket" ya "+ Buy (saman)" se shuru karein.'
    />
  )
}

/**
 * A party that is both client and supplier counts as a client here, as it does in the labels of
 * Figures.
 */
const Legend = ({ isClient }: { isClient: boolean }) => (
  <InfoBox>
    <b>LENA / DENA ka matlab: </b>
    {isClient
      ? 'Lena = party se wasool karna · Dena = party ko wapas / ada karna.'
      : 'Lena = supplier se wasool karna · Dena = supplier ko ada karna (purchase − payments).'}
    <br />
    <b>Payment khud kaise lagti hai? </b>
    Raqam pehle opening par, phir <b>sab se purane pending ticket</b> ya bill par lagti hai; jo bach jaye woh advance
    hai.
  </InfoBox>
)
