import { dayKey } from '#core/formats/dates.ts'
import { askCashThen } from '#editions/shared/questions/askCashThen.tsx'
import { momentByCount } from '#editions/shared/questions/momentByCount.ts'
import type { BooksStore, TradeStore } from '../BooksStore.ts'

/**
 * What moves today moves now. Cash of an earlier day may have been in its evening's count, which the user is asked about; nothing
 * when he went back.
 */
export const cashMoment = async ({ shop, kind }: TradeStore, date: number): Promise<number | undefined> =>
  dayKey(date) === dayKey(Date.now()) ? date : momentByCount(date, kind.drawerCounts?.(shop) ?? [])

type Asked = Parameters<typeof askCashThen>

/** What the drawer really got or gave for a record that is to count no more, in a kind that counts it. */
export async function cashThen({ shop, kind }: BooksStore, moved: Asked[0], cameIn: boolean, words?: Asked[3]) {
  const counts = kind.drawerCounts?.(shop) ?? []
  return counts.length > 0 ? askCashThen(moved, cameIn, counts, words) : 0
}
