import { liveDoc, upsertDoc } from '#core/database/documents/documents.ts'
import { changeDoc } from '#core/database/documents/familyDocs.ts'
import { refuseOverNewerRows } from '#core/database/documents/savedMeanwhile.ts'
import { tellCost } from '#core/database/documents/toldChanges.ts'
import { onlyOnce } from '#core/database/outbox.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import type { Say } from '#core/formats/say.ts'
import { exceeds } from '#core/formats/tolerances.ts'
import { shopMoney } from '#editions/shared/settings/settingsDocument.ts'
import { type Actor, act, loggedAmount } from '../activity/activity.ts'
import { docNumberText, nextDocNumber, shownNumber } from '../ledger/documentNumbers.ts'
import { check, invalidAmount, requireParties, stillStored } from '../ledger/stored.ts'
import { canSeeProfit } from '../staff/agencyUser.ts'
import { type Refund, refundProblem } from './refund.ts'
import {
  type AirTicket,
  inRefundState,
  mayBeEdited,
  mayBeRefunded,
  passengersOf,
  refundWord,
  segmentsOf,
  type TicketValues,
  tickets,
} from './ticket.ts'

/** Why a ticket cannot be saved. A reissue may be free of charge. */
export function ticketProblem(ticket: TicketValues, isReissue: boolean, say: Say): string | undefined {
  const passengers = passengersOf(ticket)
  if (passengers.some(({ name }) => name === ''))
    return passengers.length > 1
      ? say("Enter each passenger's name", 'Har passenger ka naam likhein')
      : say('Enter passenger name', 'Passenger ka naam likhein')
  if (!ticket.pnr) return say('Enter PNR', 'PNR likhein')
  if (!segmentsOf(ticket)[0].to) return say('Enter "To" in route', 'Route mein "To" likhein')
  if (!ticket.soldTo)
    return say(
      'Select "Sold to" party (or add a new walk-in)',
      '"Sold to" party select karein (ya naya walk-in add karein)',
    )
  if (!ticket.supplier) return say('Select supplier / vendor', 'Supplier / vendor select karein')
  if (ticket.sell <= 0 && !isReissue) return say('Enter selling price', 'Selling price likhein')
  if (ticket.cost < 0 || ticket.received < 0 || ticket.sell < 0) return invalidAmount(say)
  if (exceeds(ticket.received, ticket.sell))
    return say(
      'Received amount is more than the selling price. Add the extra amount as advance via "Payments".',
      'Received amount selling price se zyada hai. Zyada raqam "Payments" se advance mein daalein.',
    )
  return undefined
}

function storeNew(tx: Tx, { say, create }: Actor, uid: string, values: TicketValues, parent?: string): AirTicket {
  check(ticketProblem(values, !!parent, say))
  requireParties(tx, say, values.soldTo, values.supplier)
  return create(tickets, { ...values, no: nextDocNumber(tx, 'INV'), ...(parent && { parent }) }, uid)
}

function addTicket(tx: Tx, uid: string, values: TicketValues): AirTicket {
  const actor = act(tx, 'tickets')
  const saved = liveDoc(tx, tickets, uid)
  if (saved) return saved
  const ticket = storeNew(tx, actor, uid, values)
  const what = `${ticket.pnr} • ${ticket.pax} • ${loggedAmount(ticket.sell)}`
  actor.log('add', 'ticket', actor.say(`New ticket ${what}`, `Naya ticket ${what}`))
  return ticket
}

const changedMeanwhile = (say: Say) =>
  say('This ticket has changed meanwhile. Open it again.', 'Yeh ticket is dauran badal gaya hai. Dobara kholein.')

/** A form gives the ticket as it has `seen` it. */
function editTicket(tx: Tx, uid: string, changes: Partial<TicketValues>, seen?: AirTicket): AirTicket {
  const { say, log } = act(tx, 'edit')
  const before = stillStored(tx, tickets, uid, say)
  if (!mayBeEdited(before)) refuse(changedMeanwhile(say))
  if (seen) refuseOverNewerRows<TicketValues>(before, changes, seen, { paxList: passengersOf, segs: segmentsOf })
  const after = { ...before, ...changes }
  check(ticketProblem(after, !!before.parent, say))
  requireParties(tx, say, changes.soldTo, changes.supplier)
  if (after.sell < before.sell && exceeds(before.rfCust, after.sell))
    refuse(
      say(
        `Selling price cannot be less than what was refunded (${shopMoney(tx, before.rfCust)})`,
        `Selling price customer refund (${shopMoney(tx, before.rfCust)}) se kam nahi ho sakti`,
      ),
    )
  if (after.cost < before.cost && exceeds(before.rfSup, after.cost))
    refuse(
      say(
        'The air bill cannot be less than what came back from the supplier',
        'Air bill supplier se wapas mili raqam se kam nahi ho sakta',
      ),
    )
  // A refund that somebody makes at the same time rests on the old price.
  if (before.sell !== after.sell || before.cost !== after.cost)
    onlyOnce(tx, before, `${before.pnr} ${before.pax}: price`, after.sell)
  changeDoc(tx, tickets, uid, { ...changes, no: shownNumber(tx, 'INV', uid, before.no) })
  log('edit', 'ticket', `Ticket edit ${after.pnr}`)
  return after
}

/** Stores the new ticket of a date change. The old one keeps its amounts. */
function saveTicketReissue(tx: Tx, oldUid: string, uid: string, values: TicketValues): AirTicket {
  const actor = act(tx, 'refund')
  const old = stillStored(tx, tickets, oldUid, actor.say)
  if (old.child === uid) return stillStored(tx, tickets, uid, actor.say)
  if (old.status !== 'issued') refuse(changedMeanwhile(actor.say))
  onlyOnce(tx, old, `Reissue ${old.pnr} ${old.pax}`, values.sell)
  const ticket = storeNew(tx, actor, uid, values, oldUid)
  const status = { statusAt: ticket.date, statusBy: actor.user.name, statusNote: ticket.remarks }
  changeDoc(tx, tickets, oldUid, { status: 'reissued', ...status, child: uid })
  tellCost(tx, `air bill ${loggedAmount(ticket.cost)}`)
  const charges = `charges ${loggedAmount(ticket.sell)}`
  actor.log('reissue', 'ticket', `Reissue ${old.pnr} > ${ticket.pnr} • ${ticket.pax} • ${charges}`)
  return ticket
}

/** `seen` is the ticket as the user confirmed it: the same refund is never added to it twice. */
function saveTicketRefund(tx: Tx, seen: Pick<AirTicket, 'uid' | 'rfCust' | 'rfSup'>, refund: Refund): AirTicket {
  const { user, profile, say, log } = act(tx, 'refund')
  const ticket = stillStored(tx, tickets, seen.uid, say)
  const isAllowed = refund.status === 'void' ? ticket.status === 'issued' : mayBeRefunded(ticket)
  if (!isAllowed || ticket.rfCust !== seen.rfCust || ticket.rfSup !== seen.rfSup) refuse(changedMeanwhile(say))
  onlyOnce(tx, ticket, `Refund ${ticket.pnr} ${ticket.pax}`, refund.rfCust)
  const money = (amount: number) => shopMoney(tx, amount)
  check(refundProblem(ticket, refund, { say, money, seesProfit: canSeeProfit(user, profile) }))

  const total = (key: 'rfSup' | 'rfCust' | 'rfPen' | 'rfFee' | 'rfPaid') => roundMoney(ticket[key] + refund[key])
  const totals = {
    rfSup: total('rfSup'),
    rfCust: total('rfCust'),
    rfPen: total('rfPen'),
    rfFee: total('rfFee'),
    rfPaid: total('rfPaid'),
  }
  const cnNo = shownNumber(tx, 'CN', ticket.uid, ticket.cnNo) || nextDocNumber(tx, 'CN')
  const no = shownNumber(tx, 'INV', ticket.uid, ticket.no)
  const { status, statusAt, statusNote, rfSup, rfCust, rfPaid, rfMode } = ticket
  const rfBefore = inRefundState(ticket)
    ? [...ticket.rfBefore, { status, statusAt, statusNote, rfSup, rfCust, rfPaid, rfMode }]
    : []
  // All keys are written, changed or not: should two devices refund at once, one refund wins as a whole.
  upsertDoc(tx, tickets.write({ ...refund, ...totals, rfBefore, statusBy: user.name, cnNo, no }, ticket.uid))

  const [toBuyer, fromSupplier] = [loggedAmount(totals.rfCust), loggedAmount(totals.rfSup)]
  tellCost(tx, say(`from supplier ${fromSupplier}`, `supplier se ${fromSupplier}`))
  const amount = say(`to customer ${toBuyer}`, `customer ko ${toBuyer}`)
  const text = `${refundWord(refund)} ${ticket.pnr} • ${ticket.pax} • ${amount} ${docNumberText('CN', cnNo)}`
  log(
    refund.status === 'void' ? 'void' : 'refund',
    'ticket',
    refund.statusNote ? `${text} (${refund.statusNote})` : text,
  )
  return stillStored(tx, tickets, ticket.uid, say)
}

/**
 * Takes back a void or refund, or a reissue whose new ticket was deleted. The credit-note number stays the ticket's, and so
 * does a reissue that still stands.
 */
function revertTicketToIssued(tx: Tx, uid: string): void {
  const { say, log } = act(tx, 'md')
  const ticket = stillStored(tx, tickets, uid, say)
  const reissue = liveDoc(tx, tickets, ticket.child)
  if (!inRefundState(ticket) && (ticket.status !== 'reissued' || reissue)) refuse(changedMeanwhile(say))
  const noRefund = { rfSup: 0, rfCust: 0, rfPen: 0, rfFee: 0, rfPaid: 0, rfRef: '', rfBefore: [] }
  const before = reissue
    ? ({ status: 'reissued', statusAt: reissue.date, statusBy: reissue.by, statusNote: reissue.remarks } as const)
    : ({ status: 'issued', statusAt: 0, statusBy: '', statusNote: '', child: '' } as const)
  upsertDoc(tx, tickets.write({ ...before, ...noRefund }, uid))
  const { pnr, status } = ticket
  const back = reissue ? 'Reissued' : 'Issued'
  log(
    'edit',
    'ticket',
    say(`Status back to ${back}: ${pnr} (was ${status})`, `Status wapas ${back}: ${pnr} (pehle ${status})`),
  )
}

export const ticketOperations = {
  writes: { addTicket, editTicket, saveTicketReissue, saveTicketRefund, revertTicketToIssued },
}
