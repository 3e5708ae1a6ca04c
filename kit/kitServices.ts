import { useSyncExternalStore } from 'react'
import { sharedValue } from './sharedValue.ts'
import type { SuggestionProvider } from './suggestions/Suggestion.ts'

/** Where the kit keeps what the user set: read at once, written in the background. */
interface KitPreferences {
  get(key: string): unknown
  set(key: string, value: boolean | string): unknown
  subscribe(listener: () => void): () => void
}

interface KitServices {
  preferences: KitPreferences
  /** records offered in text fields */
  suggestions: SuggestionProvider[]
  /** the account and business kind whose typed words are suggested; those of another account are never shown */
  suggestionScope: () => string
  /** opens an address outside the program */
  openOutside: (url: string) => void
}

const services: KitServices = {
  preferences: memoryPreferences(),
  suggestions: [],
  suggestionScope: () => '',
  openOutside: (url) => void window.open(url, '_blank', 'noopener,noreferrer'),
}

const changes = sharedValue(0)

/**
 * Hands the kit what it needs of the program. `web/main.tsx` calls it before the first screen:
 *
 *     configureKit({ preferences: shop.preferences, suggestionScope: () => `${accountId}.${kind}` })
 *
 * Without a call (tests, gallery) settings live in memory.
 */
export function configureKit(given: Partial<KitServices>): void {
  Object.assign(services, given)
  changes.set(changes.get() + 1)
}

export function kitServices(): Readonly<KitServices> {
  return services
}

/** A preference as it is stored; the component follows its changes from everywhere. */
export function usePreference(key: string): unknown {
  return useSyncExternalStore(subscribeToPreferences, () => services.preferences.get(key))
}

/** A switch among the preferences, `fallback` until the user has set it. */
export function useSwitch(key: string, fallback: boolean): boolean {
  usePreference(key)
  return readSwitch(key, fallback)
}

export function readSwitch(key: string, fallback: boolean): boolean {
  const stored = services.preferences.get(key)
  return typeof stored === 'boolean' ? stored : fallback
}

/** Also follows a store that is handed in later. */
function subscribeToPreferences(listener: () => void): () => void {
  let leave = services.preferences.subscribe(listener)
  const leaveChanges = changes.subscribe(() => {
    leave()
    leave = services.preferences.subscribe(listener)
    listener()
  })
  return () => {
    leave()
    leaveChanges()
  }
}

function memoryPreferences(): KitPreferences {
  const values = new Map<string, unknown>()
  const changed = sharedValue(0)
  return {
    get: (key) => values.get(key),
    set(key, value) {
      values.set(key, value)
      changed.set(changed.get() + 1)
    },
    subscribe: changed.subscribe,
  }
}
