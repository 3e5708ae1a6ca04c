/*
 * Sorts the shop's operations into those that write, read or are internal.
 */
import { setPreferences } from './Prefs.ts'
import { saveProfile } from './shopProfile.ts'
import { latestRecordAt } from './warnOfWrongClock.ts'

export const shopOperations = {
  writes: { saveProfile },
  reads: { latestRecordAt },
  internal: { setPreferences },
}
