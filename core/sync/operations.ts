import { applyPulled, endPull, pullCursors, showPulled, skipTo } from './pull/syncPull.ts'
import { endSending, nextToSend, outboxFigures, readyOutbox } from './push/syncPush.ts'
import { askForUpload, countData, nextUploadBatch } from './push/syncUpload.ts'

export const syncOperations = {
  reads: { outboxFigures, countData },
  internal: {
    applyPulled,
    endPull,
    pullCursors,
    showPulled,
    skipTo,
    endSending,
    nextToSend,
    readyOutbox,
    askForUpload,
    nextUploadBatch,
  },
}
