/*
 * Shows one of two pills; any status other than "closed" reads as open.
 */
import { Pill } from '../../kit/surfaces/Pill.tsx'
import { isClosed, type SupportTicket } from './supportTicket.ts'

export function TicketStatus({ ticket }: { ticket: SupportTicket }) {
  return isClosed(ticket) ? <Pill tone="success">Hal ho gaya</Pill> : <Pill tone="info">Khula</Pill>
}
