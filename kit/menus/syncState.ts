import type { IconKey } from '../icons/IconKey.ts'
import { notice } from '../overlays/notice.ts'

/** How the shop's changes stand with the internet server. */
export interface CloudState {
  busy: boolean
  /** changes that were refused, and all that are still to be sent */
  failed: number
  waiting: number
  /** the last exchange did not get through: others' changes may be missing here */
  isBehind?: boolean
  /** the state in words */
  text: string
  /** starts a sync run */
  sync: () => void
}

export function cloudIcon({ failed, waiting, isBehind }: CloudState): IconKey {
  if (failed > 0) return 'cloud_failed'
  return waiting > 0 || isBehind ? 'cloud_waiting' : 'cloud_done'
}

/** What a press on any cloud button does. */
export function tellAndSync({ text, sync }: CloudState): void {
  notice(text)
  sync()
}
