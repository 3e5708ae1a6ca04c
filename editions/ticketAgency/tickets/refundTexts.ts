import { present } from '#core/formats/present.ts'
import { say } from '#core/formats/say.ts'
import { dotted } from '#core/formats/texts.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import type { Doubt } from '#kit/overlays/doubted.tsx'
import { type Refund, refundFigures } from './refund.ts'
import { type AirTicket, refundWord } from './ticket.ts'

export const refundTexts = (status: Refund['status']) => ({
  word: refundWord({ status }),
  ...{
    void: {
      title: 'Void Ticket',
      about: say(
        'Void = same-day ticket cancel. The airline usually returns the full air bill. If there are void charges, enter them below.',
        'Void = usi din ticket cancel. Airline aam tor par poora air bill wapas karti hai. Agar void charges hain to neeche likhein.',
      ),
      question: say('Void ticket?', 'Ticket void karein?'),
      saved: say('Ticket voided ✔', 'Ticket void ho gaya ✔'),
    },
    part_refund: {
      title: 'Partial Refund',
      about: say(
        'One way used, the other way refunded: the ticket STAYS ACTIVE with the used way, only the refunded amount is cut. Status becomes "Part Refund", a Credit Note is created and the ledger adjusts automatically.',
        'Ek way use ho gaya, dusra way refund: ticket used way ke sath CHALU rahta hai, sirf refund wali raqam kat-ti hai. Status "Part Refund" ho jata hai, Credit Note banta hai aur ledger mein hisaab khud theek ho jata hai.',
      ),
      question: say('Save partial refund?', 'Partial refund save karein?'),
      saved: say('Partial refund saved ✔', 'Partial refund save ho gaya ✔'),
    },
    refunded: {
      title: 'Refund Ticket',
      about: say(
        'Refund = money back from the airline. The ticket is not deleted: status becomes "Refunded", a Credit Note is created and the ledger is adjusted automatically.',
        'Refund = airline se paisa wapas. Ticket delete nahi hota: status "Refunded" ho jata hai, Credit Note banta hai aur ledger mein hisaab khud theek ho jata hai.',
      ),
      question: say('Save refund?', 'Refund save karein?'),
      saved: say('Refund saved ✔', 'Refund save ho gaya ✔'),
    },
  }[status],
})

export const lateVoid = ({ date }: AirTicket): Doubt => ({
  title: say('Void is same-day only', 'Void usi din hota hai'),
  text: say(
    `The ticket is dated ${dateText(date)}. Airlines usually void only on the same day, otherwise use Refund. Void anyway?`,
    `Ticket ${dateText(date)} ka hai. Airline aam tor par sirf usi din void karti hai, warna Refund karein. Phir bhi Void karein?`,
  ),
  yes: 'Void',
})

export function refundQuestion(ticket: AirTicket, refund: Refund, seesProfit: boolean): Doubt {
  const { kept, profit } = refundFigures(ticket, refund)
  const paidNow = refund.rfPaid > 0 ? ` (${say('paid now', 'abhi diya')} ${money(refund.rfPaid)})` : ''
  const amounts = present(
    `${say('Back from supplier (credit)', 'Supplier se wapas (credit)')}: ${money(refund.rfSup)}`,
    `${say('Back to customer', 'Customer ko wapas')}: ${money(refund.rfCust)}${paidNow}`,
    `${say('You keep', 'Aap ke paas raha')}: ${money(kept)}`,
    seesProfit && `${say('New profit of this ticket', 'Is ticket ka naya profit')}: ${money(profit)}`,
  )
  const ending =
    refund.status === 'part_refund'
      ? say(
          'The ticket STAYS ACTIVE (used way) — only this amount is refunded. A Credit Note is made.',
          'Ticket CHALU rahega (used way) — sirf yeh raqam refund hogi. Credit Note banega.',
        )
      : say(
          'The ticket will not be deleted — history and Credit Note remain.',
          'Ticket delete nahi hoga — history aur Credit Note rahega.',
        )
  return {
    title: refundTexts(refund.status).question,
    text: [dotted(ticket.pnr, ticket.pax), amounts.join('\n'), ending].join('\n\n'),
    yes: refund.status === 'void' ? 'Void' : 'Refund',
    isUsual: true,
  }
}
