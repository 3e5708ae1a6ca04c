import { CloudChip } from '../../kit/menus/CloudChip.tsx'
import { useCloudState } from './useCloudState.ts'

export function CloudSyncChip() {
  return <CloudChip cloud={useCloudState()} />
}
