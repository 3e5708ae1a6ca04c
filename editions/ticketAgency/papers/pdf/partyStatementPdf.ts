/*
 * Lays out the account statement of one party on A4 from a statement that is already worked out.
 * partyStatementPdf turns the ledger rows into table lines through entryLine, then sets cards, a
 * footer and a note around the table. Opening, debit, credit and closing are taken from the
 * statement as they stand; only the ageing is sorted into amounts here. Balances stay signed
 * numbers until they are printed, when the sign becomes a marker beside the amount.
 */
import { allTime, formatDate } from '#core/formats/dates.ts'
import { amountOrNothing, amountText } from '#core/formats/numberText.ts'
import { say } from '#core/formats/say.ts'
import { dotted } from '#core/formats/texts.ts'
import { isDue } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { type Block, box, type PdfLayout, row, rule, space, stack, type TableLine } from '#documents/pdf/layout.ts'
import { ageBuckets, dayLength } from '#editions/shared/ledger/ledger.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { companyOf } from '../../agency.ts'
import type { AgencyLedger } from '../../ledger/AgencyLedger.ts'
import type { AccountSide } from '../../ledger/account.ts'
import { type PartyLedgerRow, rowTexts, statementEntryCode, ticketOfRow } from '../../ledger/ledgerRows.ts'
import { balanceMarker, markedBalance } from '../../texts.ts'
import type { Statement } from '../statement.ts'
import {
  agencyPdf,
  caption,
  colours,
  framed,
  grey,
  ink,
  labelRows,
  type PdfColumn,
  pages,
  pdfHeader,
  sectionTitle,
  signature,
  stripedTable,
} from './pdfParts.ts'

/**
 * The last column has no heading because it holds the marker of the balance. Entry lines, the
 * opening line and the footer fill these nine columns by position, so a column added or moved here
 * must change in all three.
 */
const columns: PdfColumn[] = [
  ['Date', 42],
  ['Type', 24],
  ['Ref', 48],
  ['PNR', 42],
  ['Description', 140],
  ['Debit', 52, 'right'],
  ['Credit', 52, 'right'],
  ['Balance', 52, 'right'],
  ['', 13],
]

/**
 * A date of 0 counts as no date and leaves the cell empty.
 */
const tableDate = (at: number) => (at > 0 ? formatDate(at, 'dd-MM-yy') : '')
/**
 * Gives two cells, the amount without its sign and then the marker, so it must be spread at the
 * end of a line.
 */
const balanceCells = (balance: number) => [amountText(Math.abs(balance)), balanceMarker(balance)]
const codeColours: Partial<Record<string, string>> = { INV: colours.accent, SALE: colours.accent, RFD: colours.refund }

function entryLine(ledger: AgencyLedger, entry: PartyLedgerRow): TableLine {
  const texts = rowTexts(ledger, entry)
  const { name, text, detail } = texts
  const code = statementEntryCode(entry, texts)
  const ticket = ticketOfRow(entry)
  const isPayment = entry.kind === 'pay_in' || entry.kind === 'pay_out'
  // A refund shows its credit note number, or the invoice number when it has none. A payment shows
  // its voucher number, and any other row its own reference.
  const number = ticket
    ? (code === 'RFD' && ledger.creditNoteNo(ticket)) || ledger.invoiceNo(ticket)
    : isPayment
      ? ledger.voucherNo(entry.record)
      : texts.ref
  // For money rows the name is added only when it differs from the text apart from capitals: with
  // "Cash" and "cash" the word is printed once.
  const description =
    code === 'BR' || code === 'BP'
      ? dotted(text, name.toLowerCase() !== text.toLowerCase() && name)
      : dotted(code === 'RFD' && '(REFUND)', name, detail)
  // The colour keys are cell positions, 1 for the code and 6 for the credit. The fourth cell takes
  // the reference only for tickets and payments, since other rows already show it in the third.
  return {
    cells: [
      tableDate(entry.date),
      code,
      number,
      ticket || isPayment ? texts.ref : '',
      description.toUpperCase(),
      amountOrNothing(entry.debit),
      amountOrNothing(entry.credit),
      ...balanceCells(entry.balance),
    ],
    colours: { 1: codeColours[code] ?? colours.dark, 6: code === 'RFD' ? colours.refund : colours.paid },
  }
}

function summaryCards({ opening, debit, credit, closing, balanceToday }: Statement): Block {
  // The dark card changes only its fill and the colour of its label. The colour of the value is
  // the caller's, who must pass a light one with it.
  const card = (label: string, value: string, colour: string, isDark = false) =>
    box(
      stack([
        ink(label, 6.2, 600, { spacing: 0.6, colour: isDark ? colours.white : colours.grey }),
        ink(value, 12, 700, { colour }),
      ]),
      {
        fill: isDark ? colours.dark : colours.stripe,
        radius: 6,
        padding: [8, 9],
      },
    )
  return row(
    [
      card('OPENING BALANCE', markedBalance(opening), colours.dark),
      card('TOTAL DEBIT (SALES)', amountText(debit), colours.accent),
      card('TOTAL CREDIT (RECEIVED)', amountText(credit), colours.paid),
      card(
        balanceToday.length > 0 ? 'CLOSING BALANCE' : 'CLOSING BALANCE DUE',
        markedBalance(closing),
        colours.white,
        true,
      ),
    ],
    { gap: 8, align: 'stretch' },
  )
}

/**
 * Matched by position with the amounts from ageBuckets, so these labels and the limits 15, 30 and
 * 60 in ageingCards must change together.
 */
const ages = [
  ['0-15 days', colours.paid],
  ['16-30 days', colours.accent],
  ['31-60 days', colours.refund],
  ['Over 60 days', colours.due],
]

/**
 * Uses the side's own aged list where there is one, else its open items. Ages are counted up to
 * now, not up to the end of the statement's period.
 */
function ageingCards({ open, aged = open }: AccountSide): Block {
  const amounts = ageBuckets(aged, Date.now(), [15, 30, 60], (date, now) => (now - date) / dayLength)
  const cards = ages.map(([label, colour], at) =>
    stack([
      rule(colour, 2.4),
      box(stack([caption(label), ink(amountText(amounts[at]), 11, 700)]), { fill: colours.stripe, padding: [6, 9] }),
    ]),
  )
  return row(cards, { gap: 8 })
}

export function partyStatementPdf(shop: ShopController, statement: Statement): PdfLayout {
  const { ledger, account, side, typeLabel, range, rows, opening, closing, today, balanceToday } = statement
  const { party } = account
  const { shopName, bank, phone } = companyOf(shop)
  // A chosen side decides. Without one the sign of today's balance does, and a balance of zero
  // counts as receivable.
  const isReceivable = side ? side !== 'sup' : today >= 0
  // who owes nothing is not asked to pay
  const isAsked = isReceivable && isDue(today)
  // An open end would print a meaningless far date, so the last row's date stands in for it, or
  // today when there are no rows.
  const end = range.end < allTime.end ? range.end : (rows.at(-1)?.date ?? Date.now())
  const period = `${dateText(range.start || (rows[0]?.date ?? 0))} — ${dateText(end)}`
  const lines = rows.map((entry) => entryLine(ledger, entry))
  // Only a period with a start gets an opening line. It is added after the rows are mapped, so the
  // footer's count of entries leaves it out.
  if (range.start > 0)
    lines.unshift({
      cells: [tableDate(range.start), 'OB', '', '', 'OPENING BALANCE', '', '', ...balanceCells(opening)],
      style: { weight: 600 },
    })
  const footer = [
    'TOTAL',
    '',
    '',
    '',
    `${rows.length} entries`,
    amountText(statement.debit),
    amountText(statement.credit),
    ...balanceCells(closing),
  ]
  const forParty = framed([
    caption('Statement for'),
    ink(party.name, 12, 700),
    ink(dotted(typeLabel, party.code, party.city), 8.5),
    ink(dotted(party.phone, party.terms > 0 && `Terms ${party.terms} days`), 8.5),
  ])
  const accountType = `${isReceivable ? 'Receivable' : 'Payable'} (${typeLabel})`
  const about = framed(
    labelRows(
      [
        ['Statement date', dateText(Date.now())],
        ['Account type', accountType],
        ['Currency', 'PKR'],
        ['Prepared by', shopName],
        ...balanceToday,
      ],
      'right',
    ),
    2,
  )
  // When payment is asked for, the bank details are printed, or the shop's name and phone if no
  // bank is set. Otherwise only the request to report differences remains.
  const note = stack(
    [
      caption(isAsked ? 'Please pay to' : 'Note', { colour: colours.accent }),
      isAsked && ink(bank || dotted(shopName, phone), 9, 600),
      ink(
        say(
          'Kindly report any difference within 7 days, otherwise the statement will be treated as correct.',
          'Koi farq ho to 7 din mein batayein, warna yeh statement durust samjha jayega.',
        ),
        8,
      ),
    ],
    2,
  )
  return agencyPdf(shop, `Statement ${party.name}`, pages.a4, [
    pdfHeader(shop, 'STATEMENT OF ACCOUNT', `Period: ${period}`, dotted('Party ledger', party.code)),
    row([forParty, about], { widths: [11, 9], gap: 10, align: 'stretch' }),
    space(10),
    summaryCards(statement),
    sectionTitle('Transactions'),
    stripedTable(columns, lines, { size: 7.6, footer }),
    space(4),
    grey(
      'INV = ticket invoice   •   PUR = purchase   •   RFD = refund / void   •   BR / BP = money received / paid   •   DB = due to us, CR = due to you',
      6.8,
    ),
    stack([sectionTitle('Ageing of balance'), ageingCards(isReceivable ? account.receivable : account.payable)]),
    space(16),
    row(
      [
        box(note, { fill: colours.tint, radius: 6, padding: [9, 10] }),
        row([signature('Checked by'), signature('Authorized signature')], { gap: 18 }),
      ],
      { widths: [11, 9], gap: 18, align: 'bottom' },
    ),
  ])
}
