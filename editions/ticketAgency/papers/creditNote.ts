/*
 * Builds the credit note of a refunded or voided ticket in the forms in which it can be shared:
 * voucher, message text, table and slip. The numbers and names come from ticketFacts, the fare and
 * the deductions from the ticket itself. The same head and amounts rows feed both the voucher and
 * the detail table, so these can't disagree. Amounts that are not positive become empty texts,
 * which pairs then leaves out.
 */
import { present } from '#core/formats/present.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { say } from '#core/formats/say.ts'
import { isPositive } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { companyOf } from '../agency.ts'
import { type AirTicket, routeText } from '../tickets/ticket.ts'
import { agencyReceiptData, pairs, slipBlocks } from './agencyReceipt.ts'
import type { AgencyDocument } from './shareMenu.ts'
import { ticketFacts } from './ticketFacts.ts'

export function creditNoteDocument(shop: ShopController, t: AirTicket): AgencyDocument {
  const { creditNoteNo: number, invoiceNo, paidBack, refundDue, billedTo, paxLabel, partyName } = ticketFacts(shop, t)
  const { shopName, phone } = companyOf(shop)
  // Any status but 'void' counts as a refund here, a part refund included; only the subtitle tells
  // that one apart.
  const type = t.status === 'void' ? 'Void' : 'Refund'
  const subtitle = t.status === 'part_refund' ? 'Partial refund (one way)' : `Ticket ${type.toLowerCase()}`
  // What the customer doesn't get back. With a fare of 50,000 and a refund of 30,000 it is 20,000;
  // a penalty of 12,000 and a fee of 3,000 then leave 5,000 for the row of other charges, and the
  // column adds up.
  const kept = roundMoney(t.sell - t.rfCust)
  // With these, fare less deductions is the refund, also where one way was flown.
  const otherwiseKept = roundMoney(kept - t.rfPen - t.rfFee)
  const [paidBackWord, stillToPay] = [say('Paid back', 'Wapas diya'), say('Still to pay', 'Dena baqi')]
  // Gives '' for zero, for less, and for what isPositive takes as nothing, so the row disappears.
  // The sign is only put in front of the text; the amount itself stays positive.
  const ifAny = (amount: number, sign = '') => (isPositive(amount) ? sign + money(amount) : '')
  // the rest may have gone back in another way
  const mode = t.rfPaid === paidBack && t.rfMode ? ` (${t.rfMode})` : ''
  // Stays '' when nothing was paid back, so the mode never stands without an amount.
  const paidBackText = ifAny(paidBack) && money(paidBack) + mode
  const head = pairs(
    ['Credit note #', number],
    ['Date', dateText(t.statusAt)],
    ['Invoice #', invoiceNo],
    ['PNR', t.pnr],
  )
  // The fare and the refund are shown even when they are zero; the deductions between them only
  // when there are any.
  const amounts = pairs(
    ['Ticket fare', money(t.sell)],
    ['Airline penalty', ifAny(t.rfPen, '- ')],
    ['Service charges', ifAny(t.rfFee, '- ')],
    [t.status === 'part_refund' ? 'Used way / charges' : 'Charges', ifAny(otherwiseKept, '- ')],
    ['Refund amount', money(t.rfCust)],
  )
  // Shows the deductions as one sum, where the voucher lists them singly.
  const message = present(
    `*${shopName}*`,
    `*Credit Note ${number}*`,
    `${type}: ${t.pnr} - ${t.pax}`,
    `Ticket fare: ${money(t.sell)}`,
    isPositive(kept) && `Charges: ${money(kept)}`,
    `*Refund: ${money(t.rfCust)}*`,
    paidBackText && `${paidBackWord}: ${paidBackText}`,
    refundDue > 0 && `${stillToPay}: ${money(refundDue)}`,
  )
  const details = pairs(
    ...head,
    ['Passenger', t.pax],
    ['Account', partyName],
    ['Type', type],
    ...amounts,
    [paidBackWord, paidBackText],
    [stillToPay, ifAny(refundDue)],
    ['Reason', t.statusNote],
    ['Ref', t.rfRef],
    [say('Done by', 'Kis ne kiya'), t.statusBy],
  )
  // The voucher puts the mode of payment beside the label, while the detail table has it behind
  // the amount. The customer's name goes into unitBlocks as well, for the thermal paper. The note
  // counts as settled once refundDue is zero.
  return {
    title: `Credit Note ${number}`,
    subtitle: `${t.pnr} - ${t.pax} - ${subtitle}`,
    receipt: agencyReceiptData(shop, {
      ...billedTo,
      unitBlocks: slipBlocks(billedTo.customerName),
      title: 'Credit Note',
      subtitle,
      billNo: number,
      stamp: type.toUpperCase(),
      metaRows: pairs(...head, [paxLabel, t.pax], ['Route', routeText(t)], ['Reason', t.statusNote]),
      summaryRows: pairs(...amounts, [paidBackWord + mode, ifAny(paidBack)], [stillToPay, ifAny(refundDue)]),
      totalLabel: 'Refund',
      total: t.rfCust,
      settled: !refundDue,
      notes: present(
        t.rfRef && `Ref: ${t.rfRef}`,
        say('This amount has been credited to your account.', 'Yeh raqam aap ke account mein credit kar di gayi hai.'),
      ),
    }),
    text: `${message.join('\n')}\n\n${phone}`,
    sections: [{ title: 'Detail', headers: ['Detail', 'Value'], rows: details }],
    summary: [
      ['Credit note', number],
      ['Ticket fare', money(t.sell)],
      ['Refund', money(t.rfCust)],
      [paidBackWord, money(paidBack)],
    ],
    slip: {
      title: `CREDIT NOTE ${number}`,
      rows: pairs(
        ['PNR', t.pnr],
        ['Passenger', t.pax],
        ['Fare', money(t.sell)],
        ['Refund', money(t.rfCust)],
        [paidBackWord, ifAny(paidBack)],
      ),
    },
  }
}
