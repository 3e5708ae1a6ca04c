import { type DocFamily, isLive } from '#core/database/documents/docFamily.ts'
import { deleteDoc, liveDoc } from '#core/database/documents/documents.ts'
import { createDoc, removeDoc, restoreDoc } from '#core/database/documents/familyDocs.ts'
import { tellCost } from '#core/database/documents/toldChanges.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import type { Say } from '#core/formats/say.ts'
import { act, loggedAmount } from '../activity/activity.ts'
import { buys, expenses } from '../expenses/expense.ts'
import { buyText } from '../expenses/operations.ts'
import { stillStored, storedPartyName } from '../ledger/stored.ts'
import { blankParty, parties, partyNameOf } from '../parties/party.ts'
import { type AgencyPayment, payments } from '../payments/payment.ts'
import { type AirTicket, hasHistory, tickets } from '../tickets/ticket.ts'

/** The records that go to the recycle bin, by what the log calls them. */
const binFamilies = { ticket: tickets, buy: buys, payment: payments, expense: expenses }

type BinKind = keyof typeof binFamilies

function describe(tx: Tx, kind: BinKind, uid: string, say: Say): string {
  if (kind === 'ticket') {
    const { pnr, pax, sell } = stillStored(tx, tickets, uid, say)
    return `Ticket delete ${pnr} • ${pax} • ${loggedAmount(sell)}`
  }
  if (kind === 'buy') {
    const buy = stillStored(tx, buys, uid, say)
    tellCost(tx, `buy ${loggedAmount(buy.buy)}`)
    return `Buy delete: ${buyText(buy)}`
  }
  if (kind === 'payment') {
    const { party, amount } = stillStored(tx, payments, uid, say)
    return `Payment delete: ${storedPartyName(tx, party)} • ${loggedAmount(amount)}`
  }
  const { category, amount } = stillStored(tx, expenses, uid, say)
  return `${say('Expense deleted', 'Kharcha delete')}: ${category} • ${loggedAmount(amount)}`
}

/** Moves a record to the recycle bin, where no list and no sum has it, nor the money that was taken with it. */
function softDeleteDoc(tx: Tx, kind: BinKind, uid: string): void {
  const { user, say, log } = act(tx, 'delete')
  const ticket = kind === 'ticket' ? stillStored(tx, tickets, uid, say) : undefined
  if (ticket && hasHistory(ticket)) act(tx, 'md')
  const deletedText = describe(tx, kind, uid, say)
  removeDoc(tx, binFamilies[kind] as DocFamily, uid, { deletedBy: user.name, deletedText })
  log('delete', kind, deletedText)
}

/** What the log calls a record that is in the bin; refuses for any other. */
function binnedText(tx: Tx, family: DocFamily, uid: string, say: Say): string {
  const stored = tx.getDoc(family.collection, uid)
  if (!stored || isLive(stored) || !family.has(stored))
    refuse(say('This entry is no longer in the Recycle Bin', 'Yeh entry ab Recycle Bin mein nahi hai'))
  return String(stored.data.deletedText || uid)
}

/** Brings back what the record names a party for: without one its money would be in no khata and in no total. */
function restoreParties(tx: Tx, { soldTo, supplier, party }: Partial<AirTicket & AgencyPayment>): void {
  for (const uid of new Set([soldTo, supplier, party]))
    if (uid && !liveDoc(tx, parties, uid) && !restoreDoc(tx, parties, uid))
      createDoc(tx, parties, { ...blankParty, name: partyNameOf(undefined, uid), createdAt: tx.now }, uid)
}

function restoreDeletedDoc(tx: Tx, kind: BinKind, uid: string): void {
  const { say, log } = act(tx, 'delete')
  const family: DocFamily = binFamilies[kind]
  const text = binnedText(tx, family, uid, say)
  restoreParties(tx, restoreDoc(tx, family, uid) ?? {})
  log('edit', 'settings', say('Restored from Recycle Bin: ', 'Recycle Bin se wapas: ') + text)
}

function purgeDeletedDoc(tx: Tx, kind: BinKind, uid: string): void {
  const { say, log } = act(tx, 'md')
  const family: DocFamily = binFamilies[kind]
  const text = binnedText(tx, family, uid, say)
  deleteDoc(tx, family.collection, uid)
  log('delete', 'settings', say('Deleted permanently: ', 'Hamesha ke liye delete: ') + text)
}

export const binOperations = { writes: { softDeleteDoc, restoreDeletedDoc, purgeDeletedDoc } }
