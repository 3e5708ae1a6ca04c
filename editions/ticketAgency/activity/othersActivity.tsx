/*
 * Shows a user what others have done lately: as a short list, and as notices that pop up while he
 * works. Both read the same newest-first activity log and leave out the entries that carry the
 * user's own id. The notices component draws nothing; it keeps in refs what it has already seen,
 * so that a change of the log announces an entry once at most. Its notices also depend on this
 * device's alert preference and on the user's rights.
 */
import { useEffect, useRef } from 'react'
import { say } from '#core/formats/say.ts'
import { dotted } from '#core/formats/texts.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { ListRow } from '#kit/data/ListRow.tsx'
import { dateTimeText } from '#kit/formats/dateText.ts'
import { inform, warn } from '#kit/overlays/notice.ts'
import { Avatar } from '#kit/pictures/Avatar.tsx'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { accessOf } from '../agency.ts'
import { agencyAlerts } from '../dashboard/alerts.ts'
import { ledgerOf } from '../ledger/AgencyLedger.ts'
import { type AgencyUser, can } from '../staff/agencyUser.ts'
import { activities } from './activity.ts'

/** The preference that switches this device's alert notices on or off. */
export const alertsKey = 'zv_alerts'

/** Under the alerts of the bell. */
export function RecentActivity({ userId }: { userId: string }) {
  // The cut to 500 comes before the filter and bounds the search: if the user himself wrote the
  // newest 500 entries, nothing is shown, though older ones by others may exist. Entries with an
  // empty user pass as somebody else's.
  const entries = useDocs(activities)
    .rows.slice(0, 500)
    .filter(({ user }) => user !== userId)
    .slice(0, 6)
  if (entries.length === 0) return null
  return (
    <>
      <SectionTitle caption>
        {say('Recent activity of other users / devices', 'Doosre users / devices ki taza activity')}
      </SectionTitle>
      {entries.map(({ uid, text, userName, device, at }) => (
        <ListRow key={uid}>
          <Avatar name={userName} size={30} />
          <TwoLineText title={text} sub={dotted(userName, device, dateTimeText(at))} />
        </ListRow>
      ))}
    </>
  )
}

/** Tells a user what is overdue when he starts work, and from then on what the others do. */
export function ActivityToasts({ user }: { user: AgencyUser }) {
  const shop = useShopController()
  const log = useDocs(activities)
  const isLoaded = useShop(() => ledgerOf(shop).loaded)
  // The moment of the first draw. Entries from before it are history and raise no notice, however
  // late they arrive on this device.
  const started = useRef(Date.now())
  const seen = useRef(new Set<string>())

  useEffect(() => {
    const newest = log.rows.slice(0, 40)
    const news = newest.filter(
      (entry) => !seen.current.has(entry.uid) && entry.user !== user.id && entry.at > started.current,
    )
    // Has to come before the checks below. Entries that arrive while notices are off or the right
    // is missing are thus marked as seen, and do not pop up later when that changes.
    seen.current = new Set(newest.map(({ uid }) => uid))
    if (news.length === 0 || !can(user, 'log') || !shop.prefs.flag(alertsKey, true)) return
    // One notice for the whole batch: the newest entry in full and the number of the rest, so 3
    // new entries end in "(+2)".
    inform(`${news[0].userName}: ${news[0].text}${news.length > 1 ? ` (+${news.length - 1})` : ''}`)
  }, [shop, log, user])

  useEffect(() => {
    if (!isLoaded || !shop.prefs.flag(alertsKey, true)) return
    // The right is asked for when the timer fires, not when it is set. Leaving the screen or a
    // change of the dependencies clears the timer, so no warning appears for a component that is
    // gone.
    const timer = setTimeout(() => {
      if (!accessOf(shop).can('reports')) return
      const urgent = agencyAlerts(shop).filter(({ entry }) => entry.id === 'pending')
      if (urgent.length > 0) warn(urgent.map(({ title }) => title).join('\n'))
    }, 1_200)
    return () => clearTimeout(timer)
  }, [shop, isLoaded])
  return null
}
