import { defineData } from '#core/database/operations.ts'
import { backupOperations } from './backup/backupDocs.ts'

/** The operations that several kinds have in common. */
export const sharedData = defineData({
  name: 'shared',
  operations: [backupOperations],
})
