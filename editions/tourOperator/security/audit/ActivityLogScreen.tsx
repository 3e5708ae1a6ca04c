/*
 * Shows the agency's activity log as a page to search and filter, with a way from each entry to
 * its module and, for an Admin, a way to delete it. The shared page gets the raw rows and reads
 * them through `read`, which works out time, user, email, text and category for one entry at a
 * time. `classifyActivity` gives both the filter's labels and the category of a row, so the two
 * agree.
 */
import { useMemo } from 'react'
import { accepted } from '#core/database/refusal.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { ActivityLogPage, type ActivityReader } from '#editions/shared/activity/ActivityLogPage.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { agencyCalls } from '../../access/agency.ts'
import { allAgencyUsers } from '../../access/agencyUser.ts'
import { RowActions } from '../../access/listParts.tsx'
import { mayOpenRoute, navigateTo } from '../../access/routes.ts'
import { useAccess } from '../../access/useAccess.ts'
import { type ActivityEntry, activities } from '../../posting/activity.ts'
import { classifyActivity } from './classifyActivity.ts'
import { useActivityDetail } from './useActivityDetail.ts'

const actorOf = ({ user }: ActivityEntry) => user || 'System'

/**
 * Drops repeats, then sorts by character code, so capitals come before small letters.
 */
const sorted = (texts: string[]) => [...new Set(texts)].sort()

export function ActivityLogScreen() {
  const shop = useShopController()
  const log = useDocs(activities)
  const detailOf = useActivityDetail()
  const people = allAgencyUsers(shop)
  const [users, categories] = useMemo(
    () => [sorted(log.rows.map(actorOf)), sorted(log.values('action').map((action) => classifyActivity(action).label))],
    [log],
  )
  const read: ActivityReader<ActivityEntry> = {
    // `2024-05-01 10:30` becomes `2024-05-01T10:30`, which is parsed as local time. A `dt` that
    // gives no date yields NaN, and `updatedAt` takes its place.
    at: ({ dt, updatedAt }) => Date.parse(dt.replace(' ', 'T')) || updatedAt,
    user: actorOf,
    // The log may hold a user's id or name, so both are compared; a user who is not in the list,
    // such as a deleted one, gets an empty email.
    email: ({ user }) => people.find(({ id, name }) => user === id || user === name)?.email ?? '',
    text: (entry) => detailOf(entry) || '—',
    category: ({ action }) => classifyActivity(action),
    buttons: (entry) => <EntryButtons entry={entry} />,
  }
  return (
    <ActivityLogPage
      title="System Activity Log"
      subtitle={() => 'Audit Trail & Critical Action Tracking'}
      texts={{ search: 'Search by user or details…', empty: 'Koi activity record nahi.' }}
      rows={log.rows}
      version={log}
      loadingOlder={!log.loaded}
      cap={100}
      loadsMore
      {...{ read, users, categories }}
    />
  )
}

function EntryButtons({ entry }: { entry: ActivityEntry }) {
  const shop = useShopController()
  const { module } = classifyActivity(entry.action)
  return (
    <Stack row gap={4}>
      <Button size="small" label="OPEN" disabled={!mayOpenRoute(shop, module)} onPress={() => navigateTo(module)} />
      <RowActions
        actions={[useAccess().isAdmin && { label: 'Delete log', icon: 'delete', run: () => deleteEntry(shop, entry) }]}
      />
    </Stack>
  )
}

/**
 * The question shows label and detail so that the right entry is recognised; nothing is sent to
 * the database until it is confirmed.
 */
async function deleteEntry(shop: ShopController, { uid, action, detail }: ActivityEntry): Promise<void> {
  const text = `${classifyActivity(action).label}: ${detail || '—'}`
  if (await confirmDelete({ title: 'Yeh log entry delete karein?', text }))
    accepted(await agencyCalls(shop).deleteActivityEntry(uid))
}
