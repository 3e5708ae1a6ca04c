import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { type AgencySettings, officeFields } from '../access/settings.ts'
import { openBatch, writeSettings } from './batch.ts'

type OpenSettings = Partial<Pick<AgencySettings, keyof typeof officeFields | 'social_post'>>

/** Only an Admin changes the settings, but for the flyer's draft. Passwords and logins have operations of their own. */
function saveSettings(tx: Tx, values: OpenSettings): void {
  const keys = Object.keys(values).filter((key) => key !== 'social_post')
  const batch = openBatch(tx, keys.length > 0 ? 'owner' : 'social:v')
  if (!keys.every((key) => Object.hasOwn(officeFields, key))) refuse('Ye setting yahan se nahi badalti.')
  writeSettings(batch, values)
}

export const postingOperations = { writes: { saveSettings } }
