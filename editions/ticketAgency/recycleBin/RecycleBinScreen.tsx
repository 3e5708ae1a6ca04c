import { useMemo } from 'react'
import { accepted } from '#core/database/refusal.ts'
import { say } from '#core/formats/say.ts'
import { dotted } from '#core/formats/texts.ts'
import { RecycleBinPage } from '#editions/shared/recycleBin/RecycleBinPage.tsx'
import { dateTimeText } from '#kit/formats/dateText.ts'
import { notice } from '#kit/overlays/notice.ts'
import { agencyCalls, useAgency } from '../agency.ts'
import type { AgencyLedger } from '../ledger/AgencyLedger.ts'

export function recycleBinEntries({ records }: AgencyLedger) {
  const kinds = [
    { kind: 'ticket', list: records.tickets, label: 'Ticket', icon: 'ticket', tone: 'kind' },
    { kind: 'buy', list: records.buys, label: say('Item buy', 'Saman'), icon: 'purchase', tone: 'violet' },
    { kind: 'payment', list: records.payments, label: 'Payment', icon: 'payments', tone: 'success' },
    { kind: 'expense', list: records.expenses, label: say('Expense', 'Kharcha'), icon: 'expense', tone: 'warning' },
  ] as const
  return kinds
    .flatMap(({ list, label, ...look }) =>
      list.deleted.map(({ uid, deletedAt, deletedBy, deletedText }) => ({
        ...look,
        uid,
        deletedAt,
        title: deletedText || label,
        detail: dotted(label, `delete: ${dateTimeText(deletedAt)}`, deletedBy.trim()),
      })),
    )
    .sort((a, b) => b.deletedAt - a.deletedAt)
}

export function RecycleBinScreen() {
  const { shop, ledger, isMd } = useAgency()
  const calls = agencyCalls(shop)
  const rows = useMemo(() => (ledger.loaded ? recycleBinEntries(ledger) : undefined), [ledger])
  return (
    <RecycleBinPage
      subtitle={say(
        'Deleted entries — you can restore them. While here, they are not counted in accounts.',
        'Delete ki gayi entries — wapas la sakte hain. Jab tak yahan hain, hisaab mein shamil nahi.',
      )}
      rows={rows}
      restoreLabel={say('Restore', 'Wapas layein')}
      restore={async ({ kind, uid }) => {
        accepted(await calls.restoreDeletedDoc(kind, uid))
        notice(say('Restored ✔', 'Wapas aa gaya ✔'))
      }}
      purge={isMd ? async ({ kind, uid }) => accepted(await calls.purgeDeletedDoc(kind, uid)) : undefined}
    />
  )
}
