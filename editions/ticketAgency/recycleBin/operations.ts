import { type DocFamily, isLive } from '#core/database/documents/docFamily.ts'
import { deleteDoc } from '#core/database/documents/documents.ts'
import { removeDoc, restoreDoc } from '#core/database/documents/familyDocs.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import type { Say } from '#kit/texts/say.ts'
import { act, loggedAmount } from '../activity/activity.ts'
import { buys, expenses } from '../expenses/expense.ts'
import { stillStored, storedPartyName } from '../ledger/stored.ts'
import { payments } from '../payments/payment.ts'
import { hasHistory, tickets } from '../tickets/ticket.ts'

/** The records that go to the recycle bin, by what the log calls them. */
const binFamilies = { ticket: tickets, buy: buys, payment: payments, expense: expenses }

type BinKind = keyof typeof binFamilies

function describe(tx: Tx, kind: BinKind, uid: string, say: Say): string {
  if (kind === 'ticket') {
    const { pnr, pax, sell } = stillStored(tx, tickets, uid, say)
    return `Ticket delete ${pnr} • ${pax} • ${loggedAmount(sell)}`
  }
  if (kind === 'buy') {
    const { item, buy } = stillStored(tx, buys, uid, say)
    return `Buy delete: ${item} • ${loggedAmount(buy)}`
  }
  if (kind === 'payment') {
    const { party, amount } = stillStored(tx, payments, uid, say)
    return `Payment delete: ${storedPartyName(tx, party)} • ${loggedAmount(amount)}`
  }
  const { category, amount } = stillStored(tx, expenses, uid, say)
  return `${say('Expense deleted', 'Kharcha delete')}: ${category} • ${loggedAmount(amount)}`
}

/** Moves a record to the recycle bin, where no list and no sum has it. */
function softDeleteDoc(tx: Tx, kind: BinKind, uid: string): void {
  const { user, say, log } = act(tx, 'delete')
  if (kind === 'ticket' && hasHistory(stillStored(tx, tickets, uid, say))) act(tx, 'md')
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

function restoreDeletedDoc(tx: Tx, kind: BinKind, uid: string): void {
  const { say, log } = act(tx, 'delete')
  const family: DocFamily = binFamilies[kind]
  const text = binnedText(tx, family, uid, say)
  restoreDoc(tx, family, uid)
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
