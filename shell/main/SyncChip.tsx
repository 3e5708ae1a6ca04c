/*
 * Hands the shop's sync state, together with the action that starts a sync, to the kit's chip.
 */
import { CloudChip } from '../../kit/menus/CloudChip.tsx'
import { useCloudState } from './useCloudState.ts'

export function SyncChip() {
  return <CloudChip cloud={useCloudState()} />
}
