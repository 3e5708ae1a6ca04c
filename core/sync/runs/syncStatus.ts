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
  /** since when there are such changes; 0 while there are none */
  pendingSince: number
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
  pendingSince: 0,
  lastFailure: '',
  firstRunDone: false,
}

export function setSync(shop: ShopController, values: Partial<SyncStatus>): void {
  const { pending, pendingSince } = { ...shop.sync, ...values }
  const next = { ...shop.sync, ...values, pendingSince: pending > 0 ? pendingSince || Date.now() : 0 }
  if (Object.entries(next).every(([name, value]) => shop.sync[name as keyof SyncStatus] === value)) return
  shop.sync = next
  shop.changed()
}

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
