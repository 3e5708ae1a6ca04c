import { hasOtherTills } from '../../database/documents/numberMark.ts'
import { formatDate } from '../../formats/dates.ts'
import type { ShopController } from '../../shop/ShopController.ts'

/** How the shop's changes stand, as screens show it. It is replaced at every change. */
export interface SyncStatus {
  /** the internet server, or the shop's Main device */
  target: 'cloud' | 'wifi'
  busy: boolean
  text: string
  /** the last run sent and fetched everything, and nothing has changed here since */
  isSynced: boolean
  /** changes that still have to be sent, refused ones included */
  pending: number
  failed: number
  /** the last run did not get through, so nothing arrives from other devices */
  isCutOff: boolean
  /** for how many milliseconds changes have waited, or the device was cut off; the time in which it slept doesn't count */
  behindFor: number
  /** why the last of them was refused; empty when none was */
  lastFailure: string
  /** a run has ended since the start or the sign-in, well or not: what the account has should be here */
  firstRunDone: boolean
}

export const startingStatus: SyncStatus = {
  target: 'cloud',
  busy: false,
  text: 'Checking cloud sync...',
  isSynced: false,
  pending: 0,
  failed: 0,
  isCutOff: false,
  behindFor: 0,
  lastFailure: '',
  firstRunDone: false,
}

export function setSync(shop: ShopController, values: Partial<SyncStatus>): void {
  const next = { ...shop.sync, ...values }
  if (next.pending === 0 && !next.isCutOff) next.behindFor = 0
  if (Object.entries(next).every(([name, value]) => shop.sync[name as keyof SyncStatus] === value)) return
  shop.sync = next
  shop.changed()
}

/** Whether this device has missed what others do for so many milliseconds. One that works alone misses nothing. */
export const missesOthers = (shop: ShopController, milliseconds = 0): boolean =>
  shop.sync.isCutOff && shop.sync.behindFor >= milliseconds && hasOtherTills(shop)

export const clockTime = () => formatDate(Date.now(), 'h:mm a')

/** Counts again what waits to be sent. */
export async function refreshSyncCounters(shop: ShopController): Promise<void> {
  const figures = await shop.db.outboxFigures()
  const overtaken = shop.sync.isSynced && figures.pending > 0
  setSync(shop, {
    ...figures,
    ...(overtaken && { isSynced: false, text: `${figures.pending} change(s) uploading...` }),
  })
}
