import type { PreferenceValue, Tx } from '../database/Tx.ts'

/** Stores settings of this device together; null removes one. */
export function setPreferences(tx: Tx, values: Record<string, PreferenceValue | null>): void {
  for (const [key, value] of Object.entries(values)) tx.setPreference(key, value ?? undefined)
}
