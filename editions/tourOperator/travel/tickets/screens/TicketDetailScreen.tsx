import { present } from '#core/formats/present.ts'
import { dotted } from '#core/formats/texts.ts'
import { money } from '#kit/formats/money.ts'
import { Page, type PageAction } from '#kit/frame/Page.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { FactRows } from '#kit/typography/FactRows.tsx'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { useAgency } from '../../../access/agency.ts'
import { displayDate } from '../../../access/dates.ts'
import { useCostVisible } from '../../../access/Profit.tsx'
import { navigateTo } from '../../../access/routes.ts'
import { useFeature } from '../../../access/useFeatures.ts'
import { supplierName } from '../../../parties/supplier.ts'
import { ticketRefundDue } from '../../payments/openDues.ts'
import {
  creditNoteNumber,
  isRefunded,
  type Ticket,
  ticketCost,
  ticketDisplayNumber,
  ticketProfit,
  tickets,
} from '../ticket.ts'
import {
  isCreditDue,
  isPassportShort,
  passengersText,
  ticketParty,
  ticketPassengers,
  ticketRouteText,
} from '../ticketFacts.ts'
import { MoneyTiles, PaymentHistory } from './moneyDialogs.tsx'
import { openTicket, ticketActions } from './ticketActions.ts'
import { ActionButtons, TicketStatus } from './ticketCells.tsx'

interface Props {
  ticket: Ticket
}

export function TicketDetailScreen({ ticket }: Props) {
  const { shop } = useAgency()
  const { view: _, edit, remove, ...actions } = ticketActions(shop, ticket)
  return (
    <Page
      over="Flight Tickets / Detail"
      title={passengersText(ticket)}
      subtitle={dotted(ticketDisplayNumber(ticket), ticket.pnr_code)}
      actions={present<PageAction>(
        { label: 'Back to Tickets', icon: 'back', run: () => navigateTo('tickets') },
        edit,
        remove,
      )}
    >
      <Stack>
        <ActionButtons actions={Object.values(actions)} />
        <Panes stackBelow={860}>
          <Journey ticket={ticket} />
          <Stack>
            <Money ticket={ticket} />
            <Passengers ticket={ticket} />
          </Stack>
        </Panes>
      </Stack>
    </Page>
  )
}

function Journey({ ticket }: Props) {
  const { shop, docs } = useAgency()
  const link = (label: string, id: string) => {
    const other = docs.get(tickets, id)
    return other && <KeyValueRow label={label} value={ticketDisplayNumber(other)} onOpen={() => openTicket(other)} />
  }
  return (
    <SectionCard
      icon="flights"
      title={ticketRouteText(ticket, ' → ') || 'Flight'}
      subtitle={ticket.trip_type}
      trailing={<TicketStatus ticket={ticket} />}
    >
      <FactRows
        facts={[
          ['Travel Date', displayDate(ticket.travel_date)],
          ['Airline', ticket.airline],
          ['Sold To', ticketParty(shop, ticket)?.name ?? 'Walk-in'],
          ['Contact', ticket.contact],
          ['Supplier', supplierName(shop, ticket.supplier_id)],
          ['Group', ticket.group_name],
          ['Description', ticket.description],
          ['Posted', dotted(displayDate(ticket.posting_date), ticket.created_by)],
          ['Status changed', dotted(displayDate(ticket.status_at), ticket.status_by, ticket.status_note)],
        ]}
      />
      {link('Reissue of', ticket.reissued_from)}
      {link('Reissued as', ticket.reissued_to)}
      {ticket.segs.map(({ flight, from, to, date, time }, at) => (
        <KeyValueRow key={at} label={`Segment ${at + 1}`} value={dotted(flight, `${from} → ${to}`, date, time)} />
      ))}
    </SectionCard>
  )
}

function Money({ ticket }: Props) {
  const { shop } = useAgency()
  const showsCost = useCostVisible()
  return (
    <SectionCard icon="payments" title="Payment">
      <Stack>
        <MoneyTiles ticket={ticket} />
        <FactRows
          facts={[
            ['Cost', showsCost && money(ticketCost(ticket))],
            ['Profit', showsCost && money(ticketProfit(shop, ticket))],
            ['Due Date', isCreditDue(shop, ticket) && displayDate(ticket.due_date)],
            [
              'Credit Note',
              isRefunded(ticket) && ticket.cn_no > 0 && dotted(creditNoteNumber(ticket), money(ticket.rf_cust ?? 0)),
            ],
            ['Refund Due', isRefunded(ticket) && money(ticketRefundDue(shop, ticket))],
          ]}
        />
        <PaymentHistory ticket={ticket} />
      </Stack>
    </SectionCard>
  )
}

function Passengers({ ticket }: Props) {
  const showsExpiry = useFeature('tk_passport')
  const passengers = ticketPassengers(ticket)
  return (
    <SectionCard icon="passport" title={`Passengers (${passengers.length})`}>
      <Stack>
        {passengers.map(({ name, passport, nation, pass_exp, sale }, at) => (
          <Stack key={at} row align="center" gap={8}>
            <Stack grow>
              <TwoLineText title={`${at + 1}. ${name.toUpperCase()}`} sub={dotted(passport, nation)} />
            </Stack>
            {showsExpiry && pass_exp && (
              <Pill tone={isPassportShort(pass_exp, ticket.travel_date) ? 'danger' : 'neutral'}>
                Expiry {displayDate(pass_exp)}
              </Pill>
            )}
            {sale > 0 && <Text size="name">{money(sale)}</Text>}
          </Stack>
        ))}
      </Stack>
    </SectionCard>
  )
}
