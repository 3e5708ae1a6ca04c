import { installId } from '../database/installId.ts'
import type { Tx } from '../database/Tx.ts'
import { deviceCode } from '../sales/billNumber.ts'
import { applyPulled, endPull, pullCursors, showPulled, skipTo } from './pull/syncPull.ts'
import { dropChangesUnknownTo } from './push/backupOrigin.ts'
import { endSending, nextToSend, outboxFigures, readyOutbox } from './push/syncPush.ts'
import { askForUpload, countData, nextUploadBatch } from './push/syncUpload.ts'
import { deedsToTell } from './undoneDeeds.ts'

/** How a Main device knows this device. Both are made when first needed. */
const deviceIdentity = (tx: Tx) => ({ installId: installId(tx), deviceCode: deviceCode(tx) })

export const syncOperations = {
  reads: { outboxFigures, countData },
  internal: {
    deedsToTell,
    deviceIdentity,
    applyPulled,
    endPull,
    pullCursors,
    showPulled,
    skipTo,
    endSending,
    nextToSend,
    readyOutbox,
    askForUpload,
    dropChangesUnknownTo,
    nextUploadBatch,
  },
}
