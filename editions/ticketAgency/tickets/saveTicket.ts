import { changedValues } from '#core/database/documents/docFamily.ts'
import { savedMeanwhile } from '#core/database/documents/savedMeanwhile.ts'
import { accepted, refusalOf, refuse } from '#core/database/refusal.ts'
import { present } from '#core/formats/present.ts'
import { say } from '#core/formats/say.ts'
import { exceeds } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { passportExpiresSoon } from '#editions/shared/airTickets/airTickets.ts'
import { dayProblem } from '#editions/shared/airTickets/ticketFields.tsx'
import { settingsOf } from '#editions/shared/settings/settingsDocument.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { type Doubt, doubted } from '#kit/overlays/doubted.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { accessOf, agencyCalls } from '../agency.ts'
import { check } from '../ledger/stored.ts'
import { agencyProfile } from '../settings/profile.ts'
import { ticketProblem } from './operations.ts'
import { type AirTicket, passengersOf, passportDays, type TicketValues, tickets } from './ticket.ts'
import {
  editDraft,
  hasUnreadableDay,
  joining,
  type TicketDraft,
  ticketOfDraft,
  withJoined,
  withKnownPlaces,
} from './ticketDraft.ts'

export interface TicketEntry {
  /** of the ticket that is saved: made when the form opens, so that a double press saves one */
  uid: string
  /** as the form has last taken it in */
  edit?: AirTicket
  reissue?: AirTicket
  /** gets the answer to an edit */
  takeIn: (answer: unknown) => void
}

/** Checks the form, asks what looks like a mistake, and stores the ticket. Gives the field that the user went back to. */
export async function saveTicket(
  shop: ShopController,
  entry: TicketEntry,
  typed: TicketDraft,
): Promise<string | undefined> {
  const { uid, edit, reissue } = entry
  if (asksJoinedCost(shop, typed, edit) && typed.joined === '')
    refuse(
      say(
        'Enter the air bill of who has joined (0 for nothing)',
        'Naye passenger ka air bill likhein (kuch nahi to 0)',
      ),
    )
  const draft = withJoined(withKnownPlaces(typed, settingsOf(shop, agencyProfile)), edit)
  let ticket = ticketOfDraft(draft)
  check(ticketProblem(ticket, !!(reissue || edit?.parent), say))
  if (hasUnreadableDay(draft)) refuse(dayProblem())
  const isShort = ticket.payType === 'full' && exceeds(ticket.sell, ticket.received)
  const wrong = await doubted(isShort && notPaidInFull(ticket), ...ticketDoubts(shop, entry, ticket))
  if (wrong) return wrong
  if (isShort) ticket = ticketOfDraft({ ...draft, payType: 'credit' })

  const calls = agencyCalls(shop)
  if (edit) {
    const before = ticketOfDraft(editDraft(edit, settingsOf(shop, agencyProfile)))
    const answer = await calls.editTicket(uid, changedValues(before, ticket), edit)
    entry.takeIn(answer)
    if (refusalOf(answer) === savedMeanwhile) refuse(say(savedMeanwhileInEnglish, savedMeanwhile))
    accepted(answer)
    notice(say('Ticket updated', 'Ticket update ho gaya'))
  } else if (reissue) {
    accepted(await calls.saveTicketReissue(reissue.uid, uid, ticket))
    notice(say('Reissued ✔', 'Reissue ho gaya ✔'))
  } else {
    accepted(await calls.addTicket(uid, ticket))
    notice(say(`Ticket ${ticket.pnr} saved ✔`, `Ticket ${ticket.pnr} save ho gaya ✔`))
  }
  return undefined
}

/** The stored air bill is hidden from this user, and the ticket's has to grow. */
export const asksJoinedCost = (shop: ShopController, draft: TicketDraft, edit?: AirTicket): boolean =>
  joining(draft, edit) > 0 && !accessOf(shop).seesProfit

const savedMeanwhileInEnglish =
  'Somebody else has just changed this too. Their changes are shown here now: look at them and save again.'

const notPaidInFull = ({ received }: TicketValues): Doubt => ({
  title: say('Full payment not received', 'Poori payment nahi aayi'),
  text: say(
    `Received (${money(received)}) is less than selling. Make this ticket Credit (due)?`,
    `Received (${money(received)}) selling se kam hai. Is ticket ko Credit (baqi) bana dein?`,
  ),
  yes: say('Yes, Credit', 'Haan, Credit'),
})

function ticketDoubts(shop: ShopController, { uid, edit, reissue }: TicketEntry, ticket: TicketValues): Doubt[] {
  const { pnr, cost, sell, travelDate } = ticket
  // Whoever may not see the stored air bill must not learn it from the loss.
  const knowsCost = !edit || accessOf(shop).seesProfit
  const isNewPnr = !reissue && pnr !== edit?.pnr
  const twin = isNewPnr && shop.docs.of(tickets).rows.find((other) => other.pnr === pnr && other.uid !== uid)
  const names = passengersOf(ticket)
    .filter(({ passExp }) => passportExpiresSoon(passExp, travelDate || Date.now(), passportDays))
    .map(({ name }) => name)
    .join(', ')
  return present(
    knowsCost &&
      cost > sell && {
        title: say('Loss-making ticket', 'Nuqsan wala ticket'),
        text: say(
          `Air bill is more than selling (loss ${money(cost - sell)}). Save anyway?`,
          `Air bill selling se zyada hai (nuqsan ${money(cost - sell)}). Phir bhi save karein?`,
        ),
        yes: 'Save',
      },
    twin && {
      title: say('This PNR already exists', 'Yeh PNR pehle se hai'),
      text: say(
        `PNR ${pnr} is saved on ${dateText(twin.date)} for "${twin.pax}". Save a new ticket anyway?`,
        `PNR ${pnr} ${dateText(twin.date)} ko "${twin.pax}" ke naam save hai. Phir bhi naya ticket save karein?`,
      ),
      yes: 'Save',
    },
    names !== '' && {
      title: say('Passport expiry is near', 'Passport expiry qareeb hai'),
      text: say(
        `${names}: passport expires within 6 months of travel. Many countries deny entry. Save anyway?`,
        `${names}: passport safar ke 6 mahine ke andar expire ho raha hai. Kai mulk entry nahi dete. Phir bhi save karein?`,
      ),
      yes: 'Save',
    },
  )
}
