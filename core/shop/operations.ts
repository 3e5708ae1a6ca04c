import { setPreferences } from './Prefs.ts'
import { saveProfile } from './shopProfile.ts'

export const shopOperations = {
  writes: { saveProfile },
  internal: { setPreferences },
}
