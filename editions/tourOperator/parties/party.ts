import type { DocOf } from '#core/database/documents/docFamily.ts'
import { looseDecimal, looseInteger, looseText, oneOf, paperNumber } from '#core/database/field.ts'
import { memoize } from '#core/database/memoize.ts'
import { refuse } from '#core/database/refusal.ts'
import { Tx } from '#core/database/Tx.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { type AgencyBooks, agencyRecords, findRecord, receiptFields } from '../access/record.ts'
import { expectPostings } from '../posting/expectedPostings.ts'
import type { PlannedLine } from '../posting/ledgerLine.ts'
import { postings } from '../posting/postings.ts'

/** Those who buy from the agency. */
export const parties = agencyRecords(
  'jd_cfg',
  'cli_',
  {
    name: looseText(),
    party_type: oneOf('Customer', 'Agent', 'Walk-in'),
    code: looseText(),
    contact: looseText(),
    city: looseText(),
    email: looseText(),
    address: looseText(),
    cnic: looseText(),
    passport_no: looseText(),
    notes: looseText(),
    /** days of credit */
    terms: looseInteger(),
    /** as typed; empty or 0 for no limit */
    credit_limit: looseText(),
    opening: looseDecimal(),
    /** "Dr": the party owes the agency */
    opening_side: oneOf('Dr', 'Cr'),
    /** the supplier that is the same business */
    sup_link: looseText(),
  },
  {
    // The opening has been posted, and a restore leaves ledger lines alone.
    keptOnRestore: ['opening', 'opening_side'],
    post: (party, post) => expectPostings(post, party.uid, [openingLine(party)]),
  },
)

export type Party = DocOf<typeof parties>

/** Also one that was deleted, with a settled khata: its bills are paid by it, and not open as a stranger's. */
export function partyOfBill(books: AgencyBooks, id: string): Party | undefined {
  const party = findRecord(books, parties, id)
  if (party || !id) return party
  if (!(books instanceof Tx)) return deletedById(books.docs.of(parties)).get(id)
  const stored = books.getDoc(parties.collection, id)
  return stored && parties.read(stored)
}

const deletedById = memoize(
  ({ deleted }: { deleted: readonly Party[] }) => new Map(deleted.map((party) => [party.uid, party])),
)

/** What comes back to a customer stands in his khata. An old bill without one can still be corrected. */
export function refuseMoneyOfNobody(before: number, now: number, settled: string): void {
  if (isDue(now - before))
    refuse(`Is par ${settled}. Baqi hisab ke liye Customer Account chunein, ya bill delete kar ke dobara likhein.`)
}

type Opening = { uid: string; name: string; opening: number; opening_side: 'Dr' | 'Cr' }

export const openingLine = ({ uid, name, opening, opening_side }: Opening): PlannedLine => ({
  ...(opening_side === 'Dr' ? postings.openingReceivable(uid, opening) : postings.openingPayable(uid, opening)),
  desc: `Opening balance (${opening_side === 'Dr' ? 'Lena' : 'Dena'}): ${name}`,
  mode: 'Opening',
})

/** The sum of a party's receipts that were applied to its opening balance, by party. */
export const openingPaidBook = 'jd.openingPaid'

/** Money from a party that lowers its share of the receivables. */
export const partyReceipts = agencyRecords(
  'jd_log',
  'cpay_',
  {
    client_id: looseText(),
    ...receiptFields,
    rv: paperNumber(),
    /** of money paid back */
    pv: paperNumber(),
    apply: oneOf('', 'opening', 'doc', 'advance'),
    doc_id: looseText(),
    /** the ledger line of a receipt that was applied to a document */
    led_id: looseText(),
    /** the entry voucher or manual entry that wrote it */
    src: looseText(),
  },
  {
    lookups: ['client_id', 'rv', 'doc_id', 'src'],
    post: (receipt, post) => {
      if (receipt.apply === 'opening') post(openingPaidBook, receipt.client_id, receipt.amount_received)
    },
  },
)

export type PartyReceipt = DocOf<typeof partyReceipts>
