/*
 * Small pieces of a ticket list row: the route, the status pill, the money cell and a row of
 * action buttons. The money cell takes its figures through the shop's books, so it follows
 * recorded payments as well as the ticket's own fields. It builds each of its lines with the
 * helper that yields nothing for an empty text, which lets a condition simply pass false on.
 * Refunded or void tickets take a different path there from live ones.
 */
import { isDue } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { money } from '#kit/formats/money.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import type { Tone } from '#kit/theme/styling.ts'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { displayDate, todayText } from '../../../access/dates.ts'
import type { RowAction } from '../../../access/listParts.tsx'
import { ticketPaid, ticketPending, ticketRefundDue } from '../../payments/openDues.ts'
import { creditNoteNumber, isRefunded, type Ticket } from '../ticket.ts'
import { isCreditDue, isReissued } from '../ticketFacts.ts'

export const ticketRouteCell = ({ source, destination, trip_type }: Ticket) => (
  <TwoLineText title={`${source || '—'} → ${destination || '—'}`} sub={(trip_type || 'Return').toUpperCase()} />
)

export function TicketStatus({ ticket }: { ticket: Ticket }) {
  // Refunded and Void turn red and Reissued violet before this is used, so the warning tone is
  // left for the others, such as Hold and Cancelled.
  const usual = ticket.status === 'Issued' ? 'success' : 'warning'
  return (
    <Pill capitals tone={isRefunded(ticket) ? 'danger' : isReissued(ticket) ? 'violet' : usual}>
      {ticket.status}
    </Pill>
  )
}

/** One of the small lines of a cell; nothing for an empty text. */
export const cellLine = (text: string | false | undefined, tone: Tone | 'muted' | 'ink' = 'muted') =>
  text && (
    <Text size="small" tone={tone} oneLine>
      {text}
    </Text>
  )

export function paymentCell(shop: ShopController, ticket: Ticket) {
  const [pending, refundDue] = [ticketPending(shop, ticket), ticketRefundDue(shop, ticket)]
  // A refunded or void ticket shows its credit note number in place of the received amount, and
  // nothing if it has none. It also never gets the "✓ Paid" line, though an amount still pending
  // is shown for it too.
  const isLive = !isRefunded(ticket)
  const due = isCreditDue(shop, ticket) && displayDate(ticket.due_date)
  // Days compare as text because they are stored year first: "2031-03-05" is overdue on
  // "2031-03-06" but not yet on its own day. This only shows when the credit is still due.
  const isOverdue = ticket.due_date < todayText()
  return (
    <Stack gap={0} align="flex-start">
      {ticket.status !== 'Issued' && <TicketStatus ticket={ticket} />}
      {cellLine(
        isLive ? `Recv: ${money(ticketPaid(shop, ticket))}` : ticket.cn_no > 0 && creditNoteNumber(ticket),
        'ink',
      )}
      {cellLine(isDue(refundDue) && `Wapas: ${money(refundDue)}`, 'warning')}
      {isDue(pending) ? cellLine(`Pend: ${money(pending)}`, 'danger') : cellLine(isLive && '✓ Paid', 'success')}
      {cellLine(due && `${isOverdue ? 'OVERDUE' : 'Due'} ${due}`, isOverdue ? 'danger' : 'warning')}
    </Stack>
  )
}

/** Actions with their labels written out. */
export const ActionButtons = ({ actions }: { actions: readonly RowAction[] }) => (
  <Stack row wrap gap={8}>
    {actions.map(
      (action) =>
        action && (
          <Button key={action.label} size="small" icon={action.icon} label={action.label} onPress={action.run} />
        ),
    )}
  </Stack>
)
