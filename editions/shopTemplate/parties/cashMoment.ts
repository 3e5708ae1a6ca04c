import { dayKey } from '#core/formats/dates.ts'
import { momentByCount } from '#editions/shared/questions/momentByCount.ts'
import type { TradeStore } from '../BooksStore.ts'

/**
 * What moves today moves now. Cash of an earlier day may have been in its evening's count, which the user is asked about; nothing
 * when he went back.
 */
export const cashMoment = async ({ shop, kind }: TradeStore, date: number): Promise<number | undefined> =>
  dayKey(date) === dayKey(Date.now()) ? date : momentByCount(date, kind.drawerCounts?.(shop) ?? [])
