import { accepted } from '#core/database/refusal.ts'
import { dotted } from '#core/formats/texts.ts'
import { type BinRow, RecycleBinPage } from '#editions/shared/recycleBin/RecycleBinPage.tsx'
import { money } from '#kit/formats/money.ts'
import { notice } from '#kit/overlays/notice.ts'
import { useAgency } from '../../../access/agency.ts'
import { displayMoment } from '../../../access/dates.ts'
import { type BinEntry, binEntries } from '../ticket.ts'

const binRow = ({ uid, title, amount, pays, dt, created_by }: BinEntry): BinRow => ({
  uid,
  title,
  icon: 'ticket',
  tone: 'kind',
  detail: dotted(
    `Sale ${money(amount)}`,
    `${pays.length} payment(s) saath wapas aayengi`,
    displayMoment(dt),
    created_by,
  ),
})

export function TicketRecycleBin() {
  const { docs, calls, can, isAdmin } = useAgency()
  const { rows, loaded } = docs.of(binEntries)
  async function restore({ uid }: BinRow) {
    accepted(await calls.restoreTicket(uid))
    notice('Ticket wapas aa gaya.')
  }
  return (
    <RecycleBinPage
      subtitle='Delete kiye gaye tickets yahan aate hain. "Restore" se ticket, us ki payments aur ledger entries dobara ban jati hain.'
      rows={loaded ? rows.map(binRow) : undefined}
      restore={can('tickets:d') ? restore : undefined}
      purge={isAdmin ? async ({ uid }) => accepted(await calls.purgeBinEntry(uid)) : undefined}
      purgeQuestion={() => ({ title: 'Hamesha ke liye delete?', text: 'Wapas nahi aayega.' })}
    />
  )
}
