import { kitServices } from '../kitServices.ts'

const PREFERENCE = 'sug_recent_v1'
const KEPT = 20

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
function keyOf(label: string): string {
  return `${kitServices().suggestionScope()}|${label || 'search'}`
}

/** What was typed into fields of this label before, newest first. */
export function recentTexts(label: string): string[] {
  const all = read()
  const own = Object.hasOwn(all, keyOf(label)) ? all[keyOf(label)] : []
  return Array.isArray(own) ? own.filter((text) => typeof text === 'string') : []
}

export function recordRecentSuggestion(label: string, typed: string): void {
  const text = typed.trim()
  if (text === '') return
  const older = recentTexts(label).filter((other) => other.toLowerCase() !== text.toLowerCase())
  write(label, [text, ...older].slice(0, KEPT))
}

export function removeRecentSuggestion(label: string, text: string): void {
  write(
    label,
    recentTexts(label).filter((other) => other !== text),
  )
}

function write(label: string, texts: string[]): void {
  kitServices().preferences.set(PREFERENCE, JSON.stringify({ ...read(), [keyOf(label)]: texts }))
}
