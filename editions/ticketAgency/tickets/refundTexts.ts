import { isPositive } from '#core/formats/tolerances.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import type { Doubt } from '#kit/overlays/doubted.tsx'
import { say } from '#kit/texts/say.ts'
import type { Refund } from './refund.ts'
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
      saved: say('Ticket voided ✔', 'Ticket void ho gaya ✔'),
    },
    part_refund: {
      title: 'Partial Refund',
      about: say(
        'One way used, the other way refunded: the ticket STAYS ACTIVE with the used way, only the refunded amount is cut. Status becomes "Part Refund", a Credit Note is created and the ledger adjusts automatically.',
        'Ek way use ho gaya, dusra way refund: ticket used way ke sath CHALU rahta hai, sirf refund wali raqam kat-ti hai. Status "Part Refund" ho jata hai, Credit Note banta hai aur ledger mein hisaab khud theek ho jata hai.',
      ),
      saved: say('Partial refund saved ✔', 'Partial refund save ho gaya ✔'),
    },
    refunded: {
      title: 'Refund Ticket',
      about: say(
        'Refund = money back from the airline. The ticket is not deleted: status becomes "Refunded", a Credit Note is created and the ledger is adjusted automatically.',
        'Refund = airline se paisa wapas. Ticket delete nahi hota: status "Refunded" ho jata hai, Credit Note banta hai aur ledger mein hisaab khud theek ho jata hai.',
      ),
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

/** `owed` is what the buyer still has to pay for the ticket, or has been paid back already. */
export function paidBackTooMuch(refund: Refund, owed: number): Doubt | false {
  const beyond = refund.rfPaid - Math.max(0, refund.rfCust - owed)
  return (
    isPositive(beyond) && {
      title: say('More than the customer has paid', 'Customer ne itna diya nahi'),
      text: say(
        `You give back ${money(refund.rfPaid)} now. The customer has not paid ${money(beyond)} of it, or has it back already, and will owe it.`,
        `Aap abhi ${money(refund.rfPaid)} wapas de rahe hain. Is mein se ${money(beyond)} customer ne diye nahi, ya pehle wapas le chuka hai: woh us par baqi rahenge.`,
      ),
      yes: refund.status === 'void' ? 'Void' : 'Refund',
      field: say('Paid back now (cash)', 'Abhi wapas diya (cash)'),
    }
  )
}
