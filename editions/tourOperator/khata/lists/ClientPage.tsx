/*
 * Shows one client: his tickets and pilgrimages on one side, taking money on account and the list
 * of receipts on the other. History waits for the pilgrims and for the families behind the
 * figures, Receipts waits for the receipts alone, and ReceiveCard needs neither, so each part can
 * appear as soon as its own records are there. What belongs to the client is settled in
 * journeysOf, by buyer, name and passport. Payments and deletions go through the agency's calls.
 */
import { useState } from 'react'
import { accepted } from '#core/database/refusal.ts'
import { systemSource } from '#core/database/source.ts'
import { dotted, sameName } from '#core/formats/texts.ts'
import { isDue } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { balanceForParty } from '#editions/shared/ledger/balanceForParty.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { type Column, DataTable } from '#kit/data/DataTable.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { money } from '#kit/formats/money.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { Page } from '#kit/frame/Page.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { bound, usePageForm } from '#kit/shapes/usePageForm.ts'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { useAgency, useFromBooks } from '../../access/agency.ts'
import { displayDate, todayText } from '../../access/dates.ts'
import { RowActions } from '../../access/listParts.tsx'
import { findRecord, listAgencyRecords, recordsWhere } from '../../access/record.ts'
import { receiptRights } from '../../access/rights.ts'
import { navigateTo } from '../../access/routes.ts'
import { openTourWhatsApp } from '../../papers/handOut.ts'
import { agencyDisplayName } from '../../papers/letterhead.ts'
import { type Party, type PartyReceipt, parties, partyReceipts } from '../../parties/party.ts'
import { groups } from '../../travel/groups/group.ts'
import { ticketPaid, ticketPending } from '../../travel/payments/openDues.ts'
import { partyBalanceOf, partyTrade } from '../../travel/payments/partyBalance.ts'
import { accountOf, inCash, WayFields } from '../../travel/payments/WayFields.tsx'
import { type Pilgrim, pilgrims } from '../../travel/pilgrims/pilgrim.ts'
import { type Ticket, tickets } from '../../travel/tickets/ticket.ts'
import { figureFamilies } from './partyFigures.ts'

/** A client's journeys and receipts. */
export function ClientPage({ client }: { client?: Party }) {
  const { shop, docs } = useAgency()
  const back = { label: 'All Clients', icon: 'back', run: () => navigateTo('clients') }
  // Undefined means that there is no client or that the receipts are still loading; an empty list
  // means that he has none.
  const receipts =
    client && docs.loaded(partyReceipts) ? recordsWhere(shop, partyReceipts, 'client_id', client.uid) : undefined
  return (
    <Page title="Client Management" actions={[back]}>
      {client ? (
        <Panes shares={[8, 4]} stackBelow={980} gap={12}>
          <History client={client} />
          <Stack>
            <ReceiveCard client={client} />
            <Receipts receipts={receipts} />
          </Stack>
        </Panes>
      ) : (
        <EmptyState icon="customers" title="Client nahi mila." />
      )}
    </Page>
  )
}

/**
 * Applies to tickets and pilgrims separately, and after filtering, so other people's records do
 * not use up the 20 places.
 */
const mostShown = 20

/**
 * The newest tickets and pilgrims with the client's name or passport, and the tickets that were sold to him. What another client
 * of his name has bought is not his.
 */
export function journeysOf(shop: ShopController, client: Party) {
  // The client's side is brought to one form once, names in lower case and passports in upper
  // case, and isClient does the same with each traveller: " ALI " matches "Ali".
  const [name, passport] = [client.name.trim().toLowerCase(), client.passport_no.trim().toUpperCase()]
  // Either the name or the passport is enough. A client without a passport number must not be
  // compared by it, or each traveller whose number is missing as well would count as him.
  const isClient = (traveller: string, number: string) =>
    traveller.trim().toLowerCase() === name || (passport !== '' && number.trim().toUpperCase() === passport)
  // A ticket sold to this client is his, whoever travels. Otherwise the traveller must match, and
  // the buyer must not be another client of the same name. With two clients called Ali, a ticket
  // that the second Ali bought for himself stays out of the first one's history, while one bought
  // by an agent for a passenger Ali appears with both.
  const isHis = (ticket: Ticket) => {
    if (ticket.client_id === client.uid) return true
    const buyer = findRecord(shop, parties, ticket.client_id)
    return isClient(ticket.passenger_name, ticket.passport_no) && !(buyer && sameName(buyer.name, client.name))
  }
  // The cut keeps the first matches in the order in which listAgencyRecords gives them, so
  // "newest" rests on that order; nothing is sorted here.
  return {
    flown: listAgencyRecords(shop, tickets).filter(isHis).slice(0, mostShown),
    pilgrimages: listAgencyRecords(shop, pilgrims)
      .filter((one) => isClient(one.name, one.passport_no))
      .slice(0, mostShown),
  }
}

function History({ client }: { client: Party }) {
  const { shop, docs } = useAgency()
  // One flag for the journeys, the total and the WhatsApp button, so that none of them is worked
  // out from books that are only partly loaded.
  const isLoaded = docs.loaded(pilgrims, ...figureFamilies)
  // The uid goes along because the result depends on the client as well as on the books.
  const journeys = useFromBooks(() => (isLoaded ? journeysOf(shop, client) : undefined), client.uid)
  // Taken from the client's whole trade and not summed from the receipts beside it, so it can be
  // higher than what that list adds up to.
  const total = isLoaded ? money(partyTrade(shop, client).received) : '…'
  // The text is put together on the press, with the balance and the date of that moment. The
  // button stays disabled until isLoaded, because the balance is read from the books.
  const sendStatement = () => {
    const lines = [
      `Assalam o Alaikum ${client.name},`,
      `${agencyDisplayName(shop)} — account statement (${displayDate(todayText())}).`,
      `Balance: ${balanceForParty(partyBalanceOf(shop, client))}`,
      'Shukriya.',
    ]
    openTourWhatsApp(lines.join('\n'), client.contact)
  }
  return (
    <SectionCard
      title={client.name}
      subtitle={dotted(client.contact, client.cnic && `CNIC ${client.cnic}`)}
      actions={
        <Button kind="send" icon="whatsapp" label="WhatsApp Statement" disabled={!isLoaded} onPress={sendStatement} />
      }
    >
      <Stack>
        <StatTile
          form="badge"
          icon="money_in"
          tone="success"
          label="Total Received"
          value={total}
          sub="Tickets, bills aur advance ke"
        />
        <SectionTitle>✈️ Ticket History</SectionTitle>
        <DataTable
          label="Ticket History"
          dense
          minWidth={560}
          rows={journeys?.flown}
          rowKey={({ uid }) => uid}
          columns={ticketColumns(shop)}
          empty="Koi ticket nahi."
        />
        <SectionTitle>🕋 Umrah/Group History</SectionTitle>
        <DataTable
          label="Umrah/Group History"
          dense
          minWidth={520}
          rows={journeys?.pilgrimages}
          rowKey={({ uid }) => uid}
          columns={pilgrimColumns(shop)}
          empty="Koi record nahi."
        />
      </Stack>
    </SectionCard>
  )
}

/**
 * Needs the shop because Paid and Due are not read off the ticket but worked out for it from the
 * books.
 */
const ticketColumns = (shop: ShopController): Column<Ticket>[] => [
  { label: 'PNR', cell: (ticket) => ticket.pnr_code },
  { label: 'Sector', cell: (ticket) => ticket.sector },
  { label: 'Sale', width: 116, align: 'right', cell: (ticket) => money(ticket.sale_price) },
  { label: 'Paid', width: 116, align: 'right', cell: (ticket) => money(ticketPaid(shop, ticket)) },
  {
    label: 'Due',
    width: 116,
    align: 'right',
    // The tone follows isDue and not a plain comparison with zero, so what counts as due is
    // decided by the shared tolerance, as on the khata page.
    cell: (ticket) => {
      const due = ticketPending(shop, ticket)
      return <Text tone={isDue(due) ? 'danger' : 'muted'}>{money(due)}</Text>
    },
  },
]

/**
 * A pilgrim whose group is not found gets an empty Group cell instead of an error.
 */
const pilgrimColumns = (shop: ShopController): Column<Pilgrim>[] => [
  { label: 'Name', cell: (pilgrim) => pilgrim.name },
  { label: 'Passport', width: 120, cell: (pilgrim) => pilgrim.passport_no },
  { label: 'Group', cell: (pilgrim) => findRecord(shop, groups, pilgrim.group_id)?.name },
  { label: 'Status', width: 140, cell: (pilgrim) => pilgrim.status },
]

/** Money on account, which is applied to no bill. */
function ReceiveCard({ client }: { client: Party }) {
  const { calls, can } = useAgency()
  const form = usePageForm(() => ({ amount: '', ...inCash, notes: '' }))
  // Identifies one payment. It is kept in state, so it survives renders and stays the same if
  // Receive is pressed again before `receive` has got as far as setKey.
  const [key, setKey] = useState(() => systemSource.newUid())
  async function receive() {
    // Read from `latest()` when the button is pressed, not from the values of the last render. The
    // amount is held as typed text and becomes a number only here.
    const { mode, notes } = form.latest()
    const amount = numberIn(form.latest().amount)
    const payment = { amount, mode, notes, key, account: accountOf(form.latest()) }
    accepted(await calls.receiveClientPayment(client.uid, payment))
    form.reset({ amount: '', ...inCash, notes: '' })
    // The next payment is a different one even if amount and way are the same, so it needs a new
    // key. This comes after the call: a key changed earlier would make a repeated attempt look
    // like a second payment.
    setKey(systemSource.newUid())
    notice(`✅ ${money(amount)} receive ho gaya.`)
  }
  // Any one of the receipt rights is enough to see the card. The check stands below the hooks,
  // which have to run on each render whatever the rights are.
  if (!receiptRights.some(can)) return null
  return (
    <SectionCard title="Receive Payment" icon="payments">
      <Stack>
        <NumberField label="Amount" {...bound(form, 'amount')} />
        <WayFields way={form.values} onChange={form.set} />
        <TextField label="Note" {...bound(form, 'notes')} />
        <Button kind="primary" icon="check" label="Receive" enter="save" wide onPress={receive} />
      </Stack>
    </SectionCard>
  )
}

function Receipts({ receipts }: { receipts?: readonly PartyReceipt[] }) {
  const { calls, can } = useAgency()
  async function remove(receipt: PartyReceipt) {
    const title = `${money(receipt.amount_received)} ki receipt delete karein?`
    // The call is made only after the user has confirmed; declining leaves the receipt as it is.
    if (await confirmDelete({ title })) accepted(await calls.deleteClientReceipt(receipt.uid))
  }
  const columns: Column<PartyReceipt>[] = [
    { label: 'Date', cell: ({ payment_date, mode }) => <TwoLineText title={displayDate(payment_date)} sub={mode} /> },
    { label: 'Amount', width: 116, align: 'right', cell: (receipt) => money(receipt.amount_received) },
    {
      label: 'Del',
      width: 56,
      // Without 'clients:d' the only action is false, so the cell has no button to offer.
      cell: (receipt) => (
        <RowActions actions={[can('clients:d') && { label: 'Delete', icon: 'delete', run: () => remove(receipt) }]} />
      ),
    },
  ]
  return (
    <SectionCard title="Receipts" icon="sales_list" flush>
      <DataTable
        label="Receipts"
        dense
        minWidth={300}
        rowHeight={50}
        rows={receipts}
        rowKey={({ uid }) => uid}
        columns={columns}
        empty="Koi receipt nahi."
      />
    </SectionCard>
  )
}
