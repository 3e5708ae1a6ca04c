import { kitServices } from '../kitServices.ts'

const PREFERENCE = 'sug_recent_v1'
const KEPT = 20
/** fields whose texts are kept, the last used ones */
const FIELDS = 300

type Recents = Record<string, string[]>

function read(): Recents {
  try {
    const stored = JSON.parse(String(kitServices().preferences.get(PREFERENCE)))
    return stored && typeof stored === 'object' ? stored : {}
  } catch {
    return {}
  }
}

/** The list of one field of one account's business. */
function keyOf(field: string): string {
  return `${kitServices().suggestionScope()}|${field || 'search'}`
}

/** What was typed into this field of this form before, newest first. */
export function recentTexts(field: string): string[] {
  const all = read()
  const own = Object.hasOwn(all, keyOf(field)) ? all[keyOf(field)] : []
  return Array.isArray(own) ? own.filter((text) => typeof text === 'string') : []
}

export function recordRecentSuggestion(field: string, typed: string): void {
  const text = typed.trim()
  if (text === '') return
  const older = recentTexts(field).filter((other) => other.toLowerCase() !== text.toLowerCase())
  write(field, [text, ...older].slice(0, KEPT))
}

export function removeRecentSuggestion(field: string, text: string): void {
  write(
    field,
    recentTexts(field).filter((other) => other !== text),
  )
}

function write(field: string, texts: string[]): void {
  const { [keyOf(field)]: _, ...others } = read()
  const all = [...Object.entries(others), [keyOf(field), texts]].slice(-FIELDS)
  kitServices().preferences.set(PREFERENCE, JSON.stringify(Object.fromEntries(all)))
}
