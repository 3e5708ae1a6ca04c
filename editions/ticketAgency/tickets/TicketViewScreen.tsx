import { useDeferredValue, useEffect, useMemo } from 'react'
import { amountOrNothing, amountText, percentText } from '#core/formats/numberText.ts'
import { present } from '#core/formats/present.ts'
import { say } from '#core/formats/say.ts'
import { dotted } from '#core/formats/texts.ts'
import { isPositive } from '#core/formats/tolerances.ts'
import { ReceiptPreviewFrame } from '#documents/receipt/ReceiptPreviewFrame.tsx'
import { passportExpiresSoon } from '#editions/shared/airTickets/airTickets.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { type Column, DataTable } from '#kit/data/DataTable.tsx'
import { RecordCard } from '#kit/data/RecordCard.tsx'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { LoadingPage } from '#kit/frame/LoadingPage.tsx'
import { Page } from '#kit/frame/Page.tsx'
import { usePage } from '#kit/frame/PageStack.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { signTone } from '#kit/theme/styling.ts'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { useAgency } from '../agency.ts'
import { openPartyLedger, openTicket } from '../pages.tsx'
import { ticketInvoiceReceipt } from '../papers/ticketDocuments.ts'
import { ticketSegmentLines } from '../papers/ticketFacts.ts'
import { Figures } from '../shell/pageParts.tsx'
import { momentText } from '../texts.ts'
import {
  type AirTicket,
  dueDate,
  inRefundState,
  marginPct,
  netCost,
  netSale,
  passportDays,
  routeCode,
  type TicketPassenger,
  ticketProfit,
} from './ticket.ts'
import { confirmUndoRefund, ticketActions, ticketOutputs } from './ticketActions.tsx'
import { StatusBadge, ticketStatusBadge } from './ticketStatus.tsx'

/** One ticket: its money, what can be done with it, and the voucher as the customer gets it. */
export function TicketViewScreen({ uid }: { uid: string }) {
  const { shop, ledger, isMd, seesProfit } = useAgency()
  const page = usePage()
  const ticket = ledger.records.tickets.get(uid)
  const isGone = ledger.loaded && !ticket
  useEffect(() => void (isGone && page.close()), [isGone, page])
  if (!ticket || !ledger.loaded) return <LoadingPage title="Ticket" />

  const [outstanding, refundDue, profit] = [
    ledger.ticketOutstanding(ticket),
    ledger.ticketRefundDue(ticket),
    ticketProfit(ticket),
  ]
  const mayUndo = inRefundState(ticket) || (ticket.status === 'reissued' && !ledger.records.tickets.get(ticket.child))
  const actions = present(
    ...ticketActions(shop, ticket),
    isMd &&
      mayUndo && {
        label: say('Undo (back to Issued)', 'Undo (wapas Issued)'),
        icon: 'undo',
        run: () => confirmUndoRefund(shop, ticket),
      },
  )
  return (
    <Page
      title={dotted(ticket.pnr, ticket.pax)}
      subtitle={dotted(ledger.invoiceNo(ticket), `${ticket.airline} ${routeCode(ticket)}`, dateText(ticket.date))}
      actions={ticketOutputs(shop, ticket)}
    >
      <Stack>
        <Figures
          tiles={[
            {
              icon: 'ticket',
              label: 'Sale',
              value: <Money amount={netSale(ticket)} />,
              sub: <StatusBadge state={ledger.ticketPayState(ticket)} />,
            },
            {
              icon: 'cash_in',
              tone: 'success',
              label: 'Received',
              value: <Money amount={ledger.ticketPaid(ticket)} />,
              // what came later has a mode of its own
              sub: ticket.received > 0 && ledger.ticketPaid(ticket) === ticket.received && ticket.mode,
            },
            isPositive(refundDue)
              ? {
                  icon: 'cash_out',
                  tone: 'orange',
                  label: say('Refund due', 'Refund baqi'),
                  value: <Money amount={refundDue} />,
                }
              : {
                  icon: 'pending',
                  tone: 'warning',
                  label: 'Pending',
                  value: <Money amount={outstanding} />,
                  sub: isPositive(outstanding) && `Due ${dateText(dueDate(ticket))}`,
                },
            seesProfit && {
              icon: 'profit',
              tone: signTone(profit),
              label: 'Profit',
              value: <Money amount={profit} />,
              sub: `air bill ${amountText(netCost(ticket))} • ${percentText(marginPct(profit, netSale(ticket)))}`,
            },
          ]}
        />
        <Stack row wrap gap={8}>
          {actions.map(({ run, ...action }) => (
            <Button key={action.label} {...action} size="small" onPress={run} />
          ))}
        </Stack>
        {ticket.paxList.length > 0 && <TicketPassengerTable ticket={ticket} />}
        <Panes stackBelow={860}>
          <div>
            <Details ticket={ticket} />
          </div>
          <Voucher ticket={ticket} />
        </Panes>
      </Stack>
    </Page>
  )
}

function Voucher({ ticket }: { ticket: AirTicket }) {
  const { shop, ledger } = useAgency()
  const isDrawn = useDeferredValue(true, false)
  const receipt = useMemo(
    () => isDrawn && ledger.loaded && ticketInvoiceReceipt(shop, ticket),
    [isDrawn, shop, ledger, ticket],
  )
  return <Card space="none">{receipt && <ReceiptPreviewFrame receipt={receipt} style="digital" />}</Card>
}

function Details({ ticket }: { ticket: AirTicket }) {
  const { ledger, seesProfit } = useAgency()
  const { parties, tickets } = ledger.records
  const party = (label: string, id: string) => ({
    label,
    value: ledger.partyName(id),
    onOpen: parties.get(id) && (() => openPartyLedger(id)),
  })
  const linked = (label: string, other?: AirTicket) =>
    other && { label, value: dotted(other.pnr, ledger.invoiceNo(other)), onOpen: () => openTicket(other.uid) }
  const paidBack = ledger.ticketPaidBack(ticket)
  const isRefunded = inRefundState(ticket)
  const rows = present(
    party('Sold to', ticket.soldTo),
    party('Supplier', ticket.supplier),
    ...ticketSegmentLines(ticket).map((line, at) => ({ label: `Flight ${at + 1}`, value: line })),
    {
      label: 'Payment',
      value:
        ticket.payType === 'credit' ? say(`Credit (${ticket.terms} days)`, `Credit (${ticket.terms} din)`) : 'Full',
    },
    ticket.status !== 'issued' && {
      label: 'Status',
      value: dotted(ticketStatusBadge[ticket.status].label, dateText(ticket.statusAt), ticket.statusBy),
    },
    ticket.statusNote && { label: say('Reason / note', 'Wajah / note'), value: ticket.statusNote },
    isRefunded && { label: `Credit note ${ledger.creditNoteNo(ticket)}`, value: money(ticket.rfCust) },
    isRefunded &&
      isPositive(paidBack) && {
        label: say('Refund paid back', 'Refund wapas diya'),
        value: dotted(money(paidBack), paidBack === ticket.rfPaid && ticket.rfMode),
      },
    isRefunded && seesProfit && { label: say('Back from supplier', 'Supplier se wapas'), value: money(ticket.rfSup) },
    linked(say('Reissue of', 'Purana ticket'), tickets.get(ticket.parent)),
    linked(say('Reissued as', 'Naya ticket'), tickets.get(ticket.child)),
    ticket.remarks && { label: 'Remarks', value: ticket.remarks },
    { label: say('Entered', 'Entry'), value: dotted(momentText(ticket), ticket.by) },
  )
  return (
    <SectionCard title="Details">
      <div>
        {rows.map((row) => (
          <KeyValueRow key={row.label} {...row} />
        ))}
      </div>
    </SectionCard>
  )
}

function TicketPassengerTable({ ticket }: { ticket: AirTicket }) {
  const isShort = (expiry: number) => passportExpiresSoon(expiry, ticket.travelDate || Date.now(), passportDays)
  const expiry = (at: number) => (
    <Text size="small" tone={isShort(at) ? 'danger' : undefined}>
      {dateText(at)}
    </Text>
  )
  const columns: Column<TicketPassenger>[] = [
    { label: '#', width: 36, cell: (_, at) => at + 1 },
    { label: say('Name', 'Naam'), flex: 1.4, cell: ({ name }) => name },
    { label: 'Passport', cell: ({ passport }) => passport },
    {
      label: 'Expiry',
      cell: ({ passExp }) => expiry(passExp),
    },
    { label: 'CNIC', flex: 1.3, cell: ({ cnic }) => cnic },
    { label: 'Phone', cell: ({ phone }) => phone },
    { label: 'Fare', align: 'right', cell: ({ sell }) => amountOrNothing(sell) },
  ]
  return (
    <SectionCard title={`Passengers (${ticket.paxList.length})`} flush>
      <DataTable
        label="Passengers"
        columns={columns}
        rows={ticket.paxList}
        rowKey={(_, at) => at}
        card={({ name, passport, passExp, cnic, phone, sell }) => (
          <RecordCard
            title={name}
            subtitle={dotted(passport, cnic, phone)}
            figures={[
              { label: 'Expiry', value: expiry(passExp) },
              { label: 'Fare', value: sell > 0 ? money(sell) : '—' },
            ]}
          />
        )}
      />
    </SectionCard>
  )
}
