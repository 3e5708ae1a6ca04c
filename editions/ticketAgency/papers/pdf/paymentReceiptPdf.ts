/*
 * Lays out a payment as a sideways A5 receipt or voucher. The direction of the payment picks the
 * wording, the side of the account and the sign used to work back to the earlier balance. The
 * table comes from the payment's allocations in the ledger and the coloured box from the balance
 * after it, so both follow the ledger as it is when the paper is made.
 */
import { amountText } from '#core/formats/numberText.ts'
import { say } from '#core/formats/say.ts'
import { dotted } from '#core/formats/texts.ts'
import { halfRupee } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { type Align, box, type PdfLayout, row, space, stack } from '#documents/pdf/layout.ts'
import { money } from '#kit/formats/money.ts'
import { type AgencyLedger, ledgerOf } from '../../ledger/AgencyLedger.ts'
import { roundedSum } from '../../ledger/entries.ts'
import { balanceAfter } from '../../ledger/ledgerRows.ts'
import type { AgencyPayment } from '../../payments/payment.ts'
import { markedBalance, momentText } from '../../texts.ts'
import { routeCode } from '../../tickets/ticket.ts'
import { pairs } from '../agencyReceipt.ts'
import {
  agencyPdf,
  caption,
  colours,
  framed,
  grey,
  ink,
  inWords,
  labelRows,
  pages,
  pdfHeader,
  sectionTitle,
  signature,
  stripedTable,
  turned,
} from './pdfParts.ts'

/** The invoices that a payment went to, with what was open on each before it. */
function appliedRows(ledger: AgencyLedger, payment: AgencyPayment) {
  // Keyed by the due object itself, not by its id: the sums are found again only if the
  // allocations hold the same objects as the account's applied list.
  const paidEarlier = new Map<object, number>()
  // The walk stops at this payment, so only what was applied ahead of it counts as paid earlier.
  // The order of the applied list therefore decides the "Was due" figures.
  for (const [id, parts] of ledger.accountOf(payment.party)[payment.dir === 'in' ? 'receivable' : 'payable'].applied) {
    if (id === payment.uid) break
    for (const { due, amount } of parts) paidEarlier.set(due, (paidEarlier.get(due) ?? 0) + amount)
  }
  // An invoice of 10,000 with 4,000 paid earlier and 5,000 from this payment gives 6,000 due,
  // 5,000 adjusted and 1,000 left. A due without a ticket keeps its own label and has no PNR or
  // route.
  return ledger.allocationsOf(payment).map(({ due, amount }) => {
    const ticket = ledger.records.tickets.get(due.id)
    const label = due.kind === 'open' ? 'Opening' : (ticket && ledger.invoiceNo(ticket)) || due.label
    const before = due.amount - (paidEarlier.get(due) ?? 0)
    return {
      texts: [label, due.pax, ticket?.pnr ?? '', ticket ? routeCode(ticket) : ''],
      amounts: [before, amount, before - amount],
    }
  })
}

/**
 * Works the earlier balance out by undoing the payment: money received had lowered the balance and
 * is added back, money paid out is taken off. With 2,000 after a receipt of 5,000, the balance
 * before was 7,000.
 */
function amountBox(ledger: AgencyLedger, payment: AgencyPayment) {
  const isIn = payment.dir === 'in'
  const after = balanceAfter(ledger, payment)
  const colour = colours.white
  const balance = (label: string, amount: number, align: Align) =>
    stack([ink(label, 7.5, 400, { colour, align }), ink(markedBalance(amount), 9, 600, { colour, align })])
  return box(
    stack(
      [
        caption(isIn ? 'Amount received' : 'Amount paid', { colour }),
        ink(money(payment.amount), 22, 800, { colour }),
        row([
          balance('Balance before', after + (isIn ? payment.amount : -payment.amount), 'left'),
          balance('Balance now', after, 'right'),
        ]),
      ],
      2,
    ),
    { fill: colours.accent, radius: 8, padding: [10, 12] },
  )
}

export function paymentReceiptPdf(shop: ShopController, payment: AgencyPayment): PdfLayout {
  const ledger = ledgerOf(shop)
  const party = ledger.records.parties.get(payment.party)
  const number = ledger.voucherNo(payment)
  // Any direction other than "in" is worded as a payment made.
  const [noun, done, partyLabel] =
    payment.dir === 'in' ? ['Receipt', 'Received', 'Received from'] : ['Voucher', 'Paid', 'Paid to']
  const title = `PAYMENT ${noun.toUpperCase()}`
  const details = pairs(
    [partyLabel, dotted(party?.name, party?.code)],
    ['Payment mode', payment.mode],
    ['Reference', payment.ref],
    ['Note', payment.note],
    [`${done} by`, payment.by],
  )
  const applied = appliedRows(ledger, payment)
  // In the order of the row amounts: was due, adjusted, left. The second sum is also what the
  // advance is measured against.
  const sums = [0, 1, 2].map((at) => roundedSum(applied, ({ amounts }) => amounts[at]))
  // The part that no invoice took: 10,000 paid with 8,000 adjusted leaves 2,000. It is printed
  // under the table only above half a rupee, so rounding leftovers stay off the paper; with no
  // table, the sentence about the advance takes its place.
  const advance = payment.amount - sums[1]
  const stamp = box(ink(done.toUpperCase(), 15, 800, { colour: colours.paid, spacing: 3 }), {
    border: colours.paid,
    borderWidth: 2.4,
    radius: 4,
    padding: [3, 10],
    hug: 'center',
    turn: 0.22,
  })
  // An empty voucher number makes the badge empty too, and pdfHeader then leaves the badge out.
  return agencyPdf(shop, `${title} ${number}`, turned(pages.a5), [
    pdfHeader(shop, title, momentText(payment), number && `${noun} # ${number}`),
    row([framed([...labelRows(details), space(3), inWords(payment.amount)]), amountBox(ledger, payment)], {
      widths: [11, 8],
      gap: 10,
      align: 'stretch',
    }),
    sectionTitle(say('Adjusted against (oldest first)', 'Kahan lagi (pehle purani)')),
    applied.length === 0
      ? ink(say('Advance - not adjusted against any invoice yet.', 'Advance - abhi kisi invoice par nahi lagi.'), 8.5)
      : stripedTable(
          [
            ['Invoice', 2],
            ['Passenger', 3.4],
            ['PNR', 1.6],
            ['Route', 2.2],
            ['Was due', 2, 'right'],
            ['Adjusted', 2, 'right'],
            ['Left', 2, 'right'],
          ],
          applied.map(({ texts, amounts }) => [...texts, ...amounts.map((amount) => amountText(amount))]),
          { size: 8.3, footer: ['TOTAL', '', '', '', ...sums.map((sum) => amountText(sum))] },
        ),
    applied.length > 0 &&
      advance > halfRupee &&
      stack([space(3), ink(`Advance: ${money(advance)}`, 8.5, 600, { colour: colours.paid, align: 'right' })]),
    space(16),
    row(
      [
        grey(`This is a computer generated ${noun.toLowerCase()}. Please keep it for your record.`, 7.8),
        stamp,
        signature('Authorized signature'),
      ],
      { widths: [5, 4, 4], gap: 14, align: 'bottom' },
    ),
  ])
}
