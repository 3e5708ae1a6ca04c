import type { SearchedTexts } from '#kit/formats/matchesSearch.ts'
import type { Tone } from '#kit/theme/styling.ts'
import { Pill } from '#kit/typography/Pill.tsx'
import type { AgencyLedger, PayState } from '../ledger/AgencyLedger.ts'
import type { AirTicket } from './ticket.ts'

export const ticketStatusBadge: Record<PayState | 'issued', { label: string; tone: Tone }> = {
  issued: { label: 'ISSUED', tone: 'kind' },
  paid: { label: 'PAID', tone: 'success' },
  partial: { label: 'PARTIAL', tone: 'warning' },
  credit: { label: 'CREDIT', tone: 'info' },
  overdue: { label: 'OVERDUE', tone: 'danger' },
  void: { label: 'VOID', tone: 'slate' },
  refunded: { label: 'REFUNDED', tone: 'violet' },
  part_refund: { label: 'PART REFUND', tone: 'amber' },
  reissued: { label: 'REISSUED', tone: 'cyan' },
  refund_due: { label: 'REFUND DUE', tone: 'orange' },
}

export function StatusBadge({ state }: { state: keyof typeof ticketStatusBadge }) {
  const { label, tone } = ticketStatusBadge[state]
  return <Pill tone={tone}>{label}</Pill>
}

export const ticketSearchTexts = (ledger: AgencyLedger, ticket: AirTicket): SearchedTexts => [
  ticket.pnr,
  ticket.pax,
  ticket.contact,
  ticket.cnic,
  ticket.passport,
  ledger.partyName(ticket.soldTo),
  ledger.invoiceNo(ticket),
  ...ticket.paxList.map(({ name }) => name),
  [ticket.airline, ticket.from, ticket.to, ...ticket.segs.map(({ to }) => to)],
]
