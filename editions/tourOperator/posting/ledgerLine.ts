import { type DocOf, newestFirst, type Post } from '#core/database/documents/docFamily.ts'
import { looseDecimal, looseText } from '#core/database/field.ts'
import { refuse } from '#core/database/refusal.ts'
import { agencyRecords, looseFlag } from '../access/record.ts'
import { accountKey, accounts, findAccount, splitAccountKey } from './accounts.ts'
import { type Batch, softDelete, stampRecord } from './batch.ts'
import { expectPostings } from './expectedPostings.ts'
import { type Posting, reversed } from './postings.ts'

/** Debits less credits by account key: of every account, and of each party within the receivables and payables. */
export const netBook = 'jd.net'
/** Debits plus credits by account code; an account without lines has none. */
export const turnoverBook = 'jd.turnover'
/** By document: the money received against it, below 0 for money paid back. */
export const receivedBook = 'jd.received'

const fields = {
  /** "yyyy-MM-dd HH:mm:ss" */
  dt: looseText(),
  dr: looseText(),
  cr: looseText(),
  /** always above 0 */
  amount: looseDecimal(),
  desc: looseText(),
  ref: looseText(),
  /** a group's id, or "rvdoc" on a party receipt that was applied to a document */
  grp: looseText(),
  mode: looseText('Cash'),
  by: looseText(),
  /** the record that the line belongs to, or the "man_" tag of a manual entry */
  src: looseText(),
  /** the parties on the debit and on the credit side */
  pd: looseText(),
  pc: looseText(),
  /** money received against the document `src`; it outlives a new save of the document */
  rcv: looseFlag(),
  /** it takes back an earlier line */
  rev: looseFlag(),
}

export const ledgerLines = agencyRecords('jd_log', 'led_', fields, {
  order: newestFirst('dt', 'no'),
  lookups: ['src'],
  post: (line, post) => {
    postSide(post, line.dr, line.pd, line.amount)
    postSide(post, line.cr, line.pc, -line.amount)
    if (line.rcv) post(receivedBook, line.src, line.cr === accounts.receivables ? line.amount : -line.amount)
    if (followsRecord(line)) expectPostings(post, line.src, [standsFor(line)], line.rev ? 1 : -1)
  },
  postVersion: 2,
})

export type LedgerLine = DocOf<typeof ledgerLines>

function postSide(post: Post, code: string, party: string, amount: number): void {
  post(netBook, code, amount)
  post(turnoverBook, code, Math.abs(amount))
  if (party && (code === accounts.receivables || code === accounts.payables))
    post(netBook, accountKey(code, party), amount)
}

export const postingOf = (line: { dr: string; pd: string; cr: string; pc: string; amount: number }): Posting => ({
  debit: accountKey(line.dr, line.pd),
  credit: accountKey(line.cr, line.pc),
  amount: line.amount,
})

/** A line's posting; for a reversal, the posting that it takes back. */
export const standsFor = (line: Parameters<typeof postingOf>[0] & { rev: boolean }): Posting =>
  line.rev ? reversed(postingOf(line)) : postingOf(line)

/** Line documents and entry vouchers: each save deletes their lines and posts new ones. */
const postedAnew = /^(inv|hbk|vt|pkv|pnr|blk|vch|ev)_/
/** Expenses, currency deals, purchases and parties' openings: a change reverses the old line. */
const postedByReversal = /^(exp|fx|spur|cli)_/

/** Whether the line is one of those that together must equal what the record `src` asks for. */
export const followsRecord = ({ src, rcv, rev }: { src: string; rcv: boolean; rev: boolean }): boolean =>
  postedByReversal.test(src) || (postedAnew.test(src) && !rcv && !rev)

export const manualPrefix = 'man_'
export const isManualEntry = (line: LedgerLine): boolean => line.src.startsWith(manualPrefix)

export interface LineDetails {
  desc: string
  /** now when empty; a bare date gets the time of now */
  dt?: string
  mode?: string
  ref?: string
  grp?: string
  src?: string
  rcv?: boolean
  /** the user at work when left out */
  by?: string
}

export type PlannedLine = Posting & LineDetails

/** Far above any real amount, and still exact in the tallies. */
const largestAmount = 1e12

function storeLine(batch: Batch, { debit, credit, amount }: Posting, details: LineDetails & { rev?: true }, id = '') {
  if (!(amount < largestAmount)) refuse('Raqam theek nahi.')
  if (amount <= 0) return undefined
  const [[dr, pd], [cr, pc]] = [splitAccountKey(debit), splitAccountKey(credit)]
  for (const code of [dr, cr]) if (!findAccount(batch.tx, code)) refuse(`Account ${code} chart mein nahi hai.`)
  const { desc, dt, mode, ref = '', grp = '', src, rcv, rev, by = batch.user } = details
  const time = dt?.length === 10 ? dt + batch.now.slice(10) : dt || batch.now
  const always = { dt: time, dr, cr, amount, desc, ref, grp, mode: mode || 'Cash', by }
  const whenSet = { src: src || undefined, pd: pd || undefined, pc: pc || undefined, rcv: rcv || undefined, rev }
  return stampRecord(batch, ledgerLines, { ...always, ...whenSet }, id && { newId: id })
}

/**
 * Writes one line; none for an amount of 0. A line is never changed: it is deleted or reversed. With a `recordId` it is the
 * record's next line, the same on all devices that post it.
 */
export const postLedgerLine = (
  batch: Batch,
  posting: Posting,
  details: LineDetails,
  recordId = '',
): LedgerLine | undefined => storeLine(batch, posting, details, recordId && nextLineId(batch, recordId, 'n'))

/**
 * The id of a record's next line or reversal. Two devices that delete or edit the same record before they sync
 * choose the same id, so the books end up with one such line.
 */
function nextLineId({ tx }: Batch, recordId: string, mark: string): string {
  for (let count = 1; ; count++) {
    const id = ledgerLines.keyOf(`${recordId}.${mark}${count}`)
    if (!tx.getDoc(ledgerLines.collection, id)) return id
  }
}

/** Puts another line in the place of one, on the same day and by the same user. */
export function replaceLine(batch: Batch, line: LedgerLine, planned: PlannedLine): LedgerLine | undefined {
  softDelete(batch, ledgerLines, line.uid)
  const { dt, mode, by } = line
  return storeLine(batch, planned, { dt, mode, by, ...planned }, nextLineId(batch, lineKey(line), 'm'))
}

/** What a line's id says beyond the prefix. */
export const lineKey = ({ uid }: LedgerLine): string => uid.slice(ledgerLines.prefix.length)

/** Takes back what a record has posted. Give the posting as it was made; "Reversal: " is put before the description. */
export function postReversal(batch: Batch, recordId: string, posted: Posting, details: LineDetails): void {
  const src = details.src || (postedByReversal.test(recordId) ? recordId : '')
  const reversal = { ...details, src, desc: `Reversal: ${details.desc}`, rev: true } as const
  storeLine(batch, reversed(posted), reversal, nextLineId(batch, recordId, 'r'))
}

/** Posts a record whose changes are reversed: when it is new, and after the reversal of its old posting. */
export function postRecordLine(batch: Batch, recordId: string, line: PlannedLine): void {
  storeLine(batch, line, { ...line, src: recordId }, nextLineId(batch, recordId, 'n'))
}
