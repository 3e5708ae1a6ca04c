import type { Tx } from '../database/Tx.ts'
import { formatDate } from '../formats/dates.ts'
import { say } from '../formats/say.ts'
import type { ShopController } from './ShopController.ts'

/** The clocks of a shop's devices differ a little. */
const tolerance = 3_600_000
const pattern = 'dd/MM/yyyy, hh:mm a'

/** When the last bills and documents were written. It looks at few of them, so one from a wrong clock is soon forgotten. */
export function latestRecordAt(tx: Tx): number {
  const sql = `
    SELECT max(at) AS at FROM (
      SELECT * FROM (SELECT timestamp AS at FROM sales ORDER BY id DESC LIMIT 20)
      UNION ALL SELECT * FROM (SELECT updatedAt AS at FROM docs ORDER BY rowid DESC LIMIT 20)
    )`
  return tx.query<{ at: number | null }>(sql)[0].at ?? 0
}

/**
 * A computer whose battery is empty wakes up years ago, and its bills would be missing from today's. Or it is right now, and was
 * ahead before: only the user knows.
 */
export async function warnOfWrongClock(shop: ShopController): Promise<void> {
  const [now, latest] = [Date.now(), await shop.db.latestRecordAt()]
  if (latest - now < tolerance) return
  const [today, last] = [now, latest].map((at) => formatDate(at, pattern))
  shop.ports.warn(
    say(
      `Is it really ${today} now? The last record here is of ${last}. If the computer's date is wrong, set it right first, or new records will stand on the wrong day.`,
      `Kya abhi waqai ${today} hai? Dukaan ka aakhri record ${last} ka hai. Computer ki tareekh ghalat ho to pehle theek karein, warna bill ghalat din mein jayenge.`,
    ),
  )
}
