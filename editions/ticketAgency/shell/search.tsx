/*
 * Builds the groups in which the agency searches: parties, tickets and payments. Each group pairs
 * its records with the texts to match, the row to draw and what opens on a choice. All three draw
 * on one ledger, which supplies party names, balances and pay states. The exported object holds
 * the function and not its result, so the records are read whenever a search asks for them.
 */
import { dotted } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { Avatar } from '#kit/pictures/Avatar.tsx'
import { searchGroup } from '#kit/shells/SearchPage.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { accessOf } from '../agency.ts'
import { ledgerOf } from '../ledger/AgencyLedger.ts'
import { openPartyLedger, openTicket } from '../pages.tsx'
import { BalanceLabel } from '../parties/BalanceLabel.tsx'
import { isTwoSided, partyTypes } from '../parties/party.ts'
import { routeCode } from '../tickets/ticket.ts'
import { StatusBadge, ticketSearchTexts } from '../tickets/ticketStatus.tsx'

function groups(shop: ShopController) {
  const ledger = ledgerOf(shop)
  const { parties, tickets, payments } = ledger.records
  // The payments group stays in its place for a user without that right, but it gets an empty
  // list, so no payment can turn up in his results.
  return [
    searchGroup({
      title: 'Parties',
      records: parties.rows,
      cap: 30,
      texts: ({ name, code, phone, city }) => [name, code, phone, [city]],
      // Walk-in takes precedence over the party's type, and a two-sided party gets "+ Supplier"
      // after either. The balance waits until the ledger has loaded.
      row: (party) => {
        const type = party.walkIn ? 'Walk-in' : partyTypes[party.type].label
        return (
          <>
            <Avatar name={party.name} size={40} />
            <TwoLineText
              title={party.name}
              sub={dotted(isTwoSided(party) ? `${type} + Supplier` : type, party.code, party.phone)}
            />
            {ledger.loaded && <BalanceLabel balance={ledger.accountOf(party.uid).balance} />}
          </>
        )
      },
      open: ({ uid }) => openPartyLedger(uid),
    }),
    searchGroup({
      title: 'Tickets',
      records: tickets.rows,
      cap: 60,
      texts: (ticket) => ticketSearchTexts(ledger, ticket),
      // The pay state is worked out from the ledger, so its badge is left out until loading is
      // complete.
      row: (ticket) => (
        <>
          <TwoLineText
            title={dotted(ticket.pnr, ticket.pax)}
            sub={dotted(
              `${ticket.airline} ${routeCode(ticket)}`,
              dateText(ticket.date),
              ledger.partyName(ticket.soldTo),
            )}
          />
          {ledger.loaded && <StatusBadge state={ledger.ticketPayState(ticket)} />}
        </>
      ),
      open: ({ uid }) => openTicket(uid),
    }),
    searchGroup({
      title: 'Payments',
      records: accessOf(shop).can('payments') ? payments.rows : [],
      cap: 20,
      // A payment holds only the uid of its party, so the ledger has to supply the name and the
      // voucher number to match against.
      texts: (payment) => [ledger.partyName(payment.party), payment.ref, ledger.voucherNo(payment), [payment.note]],
      // The direction shows in the colour alone: `in` has the success tone, and everything else
      // the danger tone.
      row: ({ party, ref, date, dir, amount }) => (
        <>
          <TwoLineText title={dotted(ledger.partyName(party), ref, dateText(date))} />
          <Text size="name" tone={dir === 'in' ? 'success' : 'danger'}>
            <Money amount={amount} />
          </Text>
        </>
      ),
      // A payment leads to the ledger of its party, the same place as a hit among the parties.
      open: ({ party }) => openPartyLedger(party),
    }),
  ]
}

export const agencySearch = { hint: 'Search PNR, agent, customer... (Enter)', groups }
