import { roundMoney } from '#core/formats/rounding.ts'
import { say } from '#core/formats/say.ts'
import { dotted } from '#core/formats/texts.ts'
import { runningRows } from '#editions/shared/ledger/ledger.ts'
import type { Side } from '../parties/party.ts'
import type { AgencyPayment } from '../payments/payment.ts'
import { type AirTicket, refundMoment, refundWord, routeCode } from '../tickets/ticket.ts'
import type { AgencyLedger } from './AgencyLedger.ts'
import { eachMovement, type PartyRecords, type RowKind, type Source } from './account.ts'
import { entryMoment } from './entries.ts'

/** One line of a party's ledger. A balance above 0 is owed to the agency. */
export type PartyLedgerRow = Source & { date: number; debit: number; credit: number; balance: number }

const refundKinds = new Set<RowKind>(['tix_ref', 'tix_refpaid', 'tix_supref'])

function momentOf({ kind, record }: Source): number {
  if (kind === 'open') return record.createdAt
  return refundKinds.has(kind) ? refundMoment(record as AirTicket) : entryMoment(record)
}

/** A party's ledger, or one side of it, the oldest row first. */
export const ledgerRows = (ledger: AgencyLedger, partyId: string, side: Side = ''): PartyLedgerRow[] =>
  rowsOf(ledger.accountOf(partyId, side))

function rowsOf(records: PartyRecords): PartyLedgerRow[] {
  const movements: Omit<PartyLedgerRow, 'balance'>[] = []
  eachMovement(records, (kind, record, amount) => {
    const date = momentOf({ kind, record } as Source)
    movements.push({ kind, record, date, debit: Math.max(0, amount), credit: Math.max(0, -amount) })
  })
  const rows = runningRows(movements)
  for (const row of rows) row.balance = roundMoney(row.balance)
  return rows as PartyLedgerRow[]
}

/** The party's balance as this payment left it. */
export function balanceAfter(ledger: AgencyLedger, { uid, party }: AgencyPayment): number {
  const rows = rowsOf(ledger.wholeAccountOf(party))
  return (rows.find(({ record }) => record.uid === uid) ?? rows.at(-1))?.balance ?? 0
}

export const ticketOfRow = ({ kind, record }: Source): AirTicket | undefined =>
  kind.startsWith('tix') ? (record as AirTicket) : undefined

interface RowTexts {
  /** PNR or reference */
  ref: string
  /** passenger, item or note */
  name: string
  text: string
  /** route, payment mode or the item's detail */
  detail: string
}

export function rowTexts(ledger: AgencyLedger, row: Source): RowTexts {
  switch (row.kind) {
    case 'open':
      return { ref: '', name: 'Opening balance', text: say('Previous balance', 'Purana hisaab'), detail: '' }
    case 'pay_in':
    case 'pay_out': {
      const text = row.kind === 'pay_in' ? 'Payment received' : 'Payment paid'
      return { ref: row.record.ref, name: row.record.note || text, text, detail: row.record.mode }
    }
    case 'buy':
    case 'buy_paid':
    case 'buy_sale':
    case 'buy_rcv': {
      const { ref, item, mode, detail } = row.record
      return {
        buy: { ref, name: item, text: say('Buy (item)', 'Buy (saman)'), detail: dotted(detail, mode) },
        buy_paid: { ref, name: `${item} (paid)`, text: 'Payment paid', detail: mode },
        buy_sale: { ref, name: item, text: say('Item sale', 'Saman sale'), detail },
        buy_rcv: { ref, name: `${item} (received)`, text: 'Received', detail: mode },
      }[row.kind]
    }
    default: {
      const ticket = row.record
      const flight = `${ticket.airline} ${routeCode(ticket)}`.trim()
      const [text, detail] = {
        tix_sale: ['Ticket sale', flight],
        tix_rcv: [say('Received (with ticket)', 'Received (ticket ke sath)'), ticket.mode],
        tix_ref: [`${refundWord(ticket)} (${`credit note ${ledger.creditNoteNo(ticket)}`.trim()})`, flight],
        tix_refpaid: [say('Refund paid back', 'Refund wapas diya'), ticket.rfMode],
        tix_buy: ['Purchase (air bill)', flight],
        tix_supref: [`${refundWord(ticket)} credit (supplier)`, flight],
      }[row.kind]
      return { ref: ticket.pnr, name: ticket.pax, text, detail }
    }
  }
}

const voucherCodes = {
  open: 'OB',
  tix_sale: 'INV',
  buy_sale: 'INV',
  tix_buy: 'PUR',
  buy: 'PUR',
  tix_ref: 'RFD',
  tix_supref: 'RFD',
  tix_refpaid: 'RFD',
  tix_rcv: 'BR',
  buy_rcv: 'BR',
  pay_in: 'BR',
  pay_out: 'BP',
  buy_paid: 'BP',
} as const

export const ledgerEntryCode = ({ kind }: Source) => voucherCodes[kind]

/** On a statement item sales have a code of their own, and a payment whose note speaks of a refund counts as one. */
export function statementEntryCode(row: Source, { name, text }: RowTexts) {
  if (/refund|void|credit note/i.test(`${name} ${text}`)) return 'RFD'
  return row.kind === 'buy_sale' ? 'SALE' : ledgerEntryCode(row)
}
