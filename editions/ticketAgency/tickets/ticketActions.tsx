import { accepted } from '#core/database/refusal.ts'
import { say } from '#core/formats/say.ts'
import { dotted } from '#core/formats/texts.ts'
import { isPositive } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { confirm } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { pickRecord } from '#kit/pickers/pickRecord.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { accessOf, agencyCalls, requirePermission } from '../agency.ts'
import { ledgerOf, loadedLedger } from '../ledger/AgencyLedger.ts'
import { openPaymentForm, openRefund, openTicket, openTicketForm } from '../pages.tsx'
import { creditNoteDocument } from '../papers/creditNote.ts'
import { documentActions, shareDocument } from '../papers/shareMenu.ts'
import { ticketDocument } from '../papers/ticketDocuments.ts'
import { chooseAction, type RecordAction } from '../shell/pageParts.tsx'
import { confirmMdAction } from '../staff/login.tsx'
import { type AirTicket, hasHistory, inRefundState, mayBeEdited, mayBeRefunded } from './ticket.ts'
import { ticketSearchTexts } from './ticketStatus.tsx'

export const ticketOutputs = (shop: ShopController, ticket: AirTicket) =>
  documentActions(shop, () => ticketDocument(shop, ticket))

export const shareCreditNote = (shop: ShopController, ticket: AirTicket) =>
  shareDocument(shop, () => creditNoteDocument(shop, ticket))

/** What this user can do with a ticket as it is now. */
export function ticketActions(shop: ShopController, ticket: AirTicket): RecordAction[] {
  const { can } = accessOf(shop)
  const ledger = ledgerOf(shop)
  const { uid, status, soldTo: party } = ticket
  const [outstanding, refundDue] = ledger.loaded
    ? [ledger.ticketOutstanding(ticket), ledger.ticketRefundDue(ticket)]
    : [0, 0]
  const mayCancel = can('refund') && status === 'issued'
  return [
    can('payments') &&
      isPositive(outstanding) &&
      party !== '' && {
        label: say('Receive payment', 'Payment wasool karein'),
        icon: 'cash_in',
        run: () => openPaymentForm(shop, { dir: 'in', party, amount: outstanding }),
      },
    can('payments') &&
      isPositive(refundDue) && {
        label: say('Undo refund', 'Refund wapas karein'),
        icon: 'cash_out',
        run: () => openPaymentForm(shop, { dir: 'out', party, amount: refundDue }),
      },
    inRefundState(ticket) && { label: 'Credit Note', icon: 'invoice', run: () => shareCreditNote(shop, ticket) },
    can('refund') &&
      mayBeRefunded(ticket) && {
        label: status === 'part_refund' ? say('Refund (more)', 'Refund (mazeed)') : 'Refund',
        icon: 'return',
        run: () => openRefund(shop, uid),
      },
    mayCancel && { label: 'Void', icon: 'cancelled', run: () => openRefund(shop, uid, true) },
    mayCancel && { label: 'Reissue', icon: 'refresh', run: () => openTicketForm(shop, { reissue: ticket }) },
    can('edit') &&
      mayBeEdited(ticket) && { label: 'Edit', icon: 'edit', run: () => openTicketForm(shop, { edit: ticket }) },
    can('delete') && { label: 'Delete', icon: 'delete', kind: 'danger', run: () => deleteAirTicket(shop, ticket) },
  ]
}

export const showTicketActions = (shop: ShopController, ticket: AirTicket): Promise<void> =>
  chooseAction(dotted(ticket.pnr, ticket.pax), [
    { label: say('View ticket', 'Ticket dekhein'), icon: 'eye', run: () => openTicket(ticket.uid) },
    ...ticketOutputs(shop, ticket),
    ...ticketActions(shop, ticket),
  ])

async function deleteAirTicket(shop: ShopController, ticket: AirTicket): Promise<void> {
  const purpose = say(
    'Only MD can delete a refunded / void / reissued ticket.',
    'Refund / void / reissue wala ticket sirf MD delete kar sakta hai.',
  )
  if (hasHistory(ticket) && !(await confirmMdAction(shop, purpose))) return
  const consequence = say(
    'The ticket will go to the Recycle Bin (can be restored from Settings > Recycle Bin). Until restored, it will not count in the ledger. It stays recorded in the activity log.',
    'Ticket Recycle Bin mein chala jayega (Settings > Recycle Bin se wapas aa sakta hai). Jab tak wapas na ho, is ka hisaab ledger mein nahi hoga. Activity log mein record rahega.',
  )
  const text = `${dotted(ticket.pnr, ticket.pax, money(ticket.sell))}\n\n${consequence}`
  const question = { title: say('Delete ticket?', 'Ticket delete karein?'), text, yes: 'Delete', danger: true }
  if (!(await confirm(question))) return
  accepted(await agencyCalls(shop).softDeleteDoc('ticket', ticket.uid))
  notice(say('Ticket moved to Recycle Bin', 'Ticket Recycle Bin mein chala gaya'))
}

export async function confirmUndoRefund(shop: ShopController, { uid }: AirTicket): Promise<void> {
  const purpose = say('Undo refund / void (ticket back to Issued)', 'Refund / void wapas lena (ticket dobara Issued)')
  const text = say(
    'The ticket will be normal (Issued) again and the refund entries will be removed.',
    'Ticket dobara normal (Issued) ho jayega aur refund ka hisaab hat jayega.',
  )
  if ((await confirmMdAction(shop, purpose)) && (await confirm({ title: 'Refund / void undo?', text, yes: 'Undo' })))
    accepted(await agencyCalls(shop).revertTicketToIssued(uid))
}

export async function openRefundFinder(shop: ShopController): Promise<void> {
  requirePermission(shop, 'refund')
  const ledger = await loadedLedger(shop)
  const ticket = await pickRecord({
    title: say('Refund - find ticket', 'Refund - ticket dhoondein'),
    hint: 'PNR, passenger, party...',
    none: say('No ticket found', 'Koi ticket nahi mila'),
    limit: 30,
    records: ledger.records.tickets.rows.filter(mayBeRefunded),
    recordKey: ({ uid }) => uid,
    texts: (ticket) => ticketSearchTexts(ledger, ticket),
    row: ({ pnr, pax, date, soldTo, sell, status }) => (
      <TwoLineText
        title={dotted(pnr, pax)}
        sub={dotted(dateText(date), ledger.partyName(soldTo), money(sell), status === 'part_refund' && 'PART REFUND')}
      />
    ),
  })
  if (ticket) await openRefund(shop, ticket.uid)
}
