import { dotted } from '#core/formats/texts.ts'
import { fieldWords, typeInto } from '../keyboard/focus.ts'
import { kitServices, readSwitch } from '../kitServices.ts'
import { sharedValue } from '../sharedValue.ts'
import { fieldKinds, takesSuggestions } from './fieldKinds.ts'
import { ownWords, rankOwn, rankParties } from './ownWords.ts'
import { rankSuggestions, type SuggestionRow } from './rankSuggestions.ts'
import { recentTexts, recordRecentSuggestion, removeRecentSuggestion } from './recents.ts'
import type { Suggestion } from './Suggestion.ts'

/** The preference for suggestions in text fields. */
export const SUGGESTIONS = 'sug_on_v1'

interface OfferedRows {
  field: HTMLInputElement
  typed: string
  rows: SuggestionRow[]
  /** -1 for none */
  highlighted: number
  /** the party that is meant was highlighted by itself, and then by the user */
  isChosen?: true
}

/** What the panel shows at the moment; nothing while it is closed. */
export const offered = sharedValue<OfferedRows | undefined>(undefined)

interface Attached {
  field: HTMLInputElement
  label: string
  /** what its earlier texts are kept under */
  place: string
  /** asked for at the first letter, once for each visit of the field */
  candidates?: Suggestion[]
  ranked?: string
}

let attached: Attached | undefined

/** Called with every change of the focus. */
export function followFocus(focused: Element | null): void {
  if (attached?.field === focused) return
  if (attached) {
    recordRecentSuggestion(attached.place, attached.field.value)
    attached.field.removeEventListener('input', offerRows)
  }
  attached = undefined
  offered.set(undefined)
  if (!readSwitch(SUGGESTIONS, true) || !takesSuggestions(focused)) return
  const label = fieldWords(focused)
  attached = { field: focused, label, place: dotted(formName(focused), label) }
  focused.addEventListener('input', offerRows)
  // what stands there already asks for nothing until it is changed
  if (focused.value.trim() === '') offerRows()
  else attached.ranked = focused.value
}

function offerRows(): void {
  if (!attached || attached.ranked === attached.field.value) return
  const { field } = attached
  const typed = field.value
  attached.ranked = typed
  const own = ownWords(field)
  const { rows, highlighted } =
    own && 'party' in field.dataset
      ? rankParties(typed, own)
      : { rows: own ? rankOwn(typed, own) : rowsFor(attached, typed), highlighted: -1 }
  const isEarly = 'late' in field.dataset && typed.trim() === ''
  offered.set(rows.length > 0 && !isEarly ? { field, typed, rows, highlighted } : undefined)
}

function rowsFor(place: Attached, typed: string): SuggestionRow[] {
  const recents = recentTexts(place.place)
  if (typed.trim() === '') return rankSuggestions('', recents, [])
  place.candidates ??= findCandidates(place.label)
  return rankSuggestions(typed, recents, place.candidates)
}

/** The title of the dialog or page that a field stands in: the name of a customer is none for a supplier. */
function formName(field: Element): string {
  const form = field.closest('[role="dialog"], section:has(> header h1)')
  const title = form?.querySelector('h1, h2')?.textContent ?? ''
  // "Order #12" and "Order #13" are one form
  return title.replace(/\d+/g, '').trim().toLowerCase()
}

function findCandidates(label: string): Suggestion[] {
  const ask = (kinds: ReturnType<typeof fieldKinds>) =>
    kitServices().suggestions.flatMap((provider) => {
      try {
        return provider(kinds)
      } catch (error) {
        console.error(error)
        return []
      }
    })
  const kinds = fieldKinds(label)
  const found = ask(kinds)
  return found.length > 0 || kinds.size === 0 ? found : ask(new Set())
}

/** Puts a row's text into the field. `submit` also starts a search field's search. */
export function pickSuggestion(row: SuggestionRow, submit: boolean): void {
  if (!attached) return
  const { field, place } = attached
  attached.ranked = row.text
  typeInto(field, row.text)
  recordRecentSuggestion(place, row.text)
  offered.set(undefined)
  if (!submit || !(field.enterKeyHint === 'search' || field.type === 'search' || field.placeholder.includes('Enter')))
    return
  // after the screen has taken in the new text
  setTimeout(() => field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', code: 'Enter', bubbles: true })))
}

/** Uses the keys that move through the panel; false for all others. */
export function suggestByKey(event: KeyboardEvent): boolean {
  if (!attached) return false
  const panel = offered.get()
  const row = panel?.rows[panel.highlighted]
  if (event.key === 'Enter') {
    if (row) pickSuggestion(row, true)
    else recordRecentSuggestion(attached.place, attached.field.value)
    offered.set(undefined)
    return row !== undefined
  }
  if (!panel || event.ctrlKey || event.altKey || event.metaKey) return false
  const highlight = (highlighted: number) => offered.set({ ...panel, highlighted })
  switch (event.key) {
    case 'ArrowDown':
      // in other fields the first press highlights the first row: who does that here wants no new party
      if (panel.highlighted === 0 && panel.rows[1]?.from === 'new' && !panel.isChosen)
        offered.set({ ...panel, isChosen: true })
      else highlight((panel.highlighted + 1) % panel.rows.length)
      return true
    case 'ArrowUp':
      // above the party that is meant is the new one, at the end
      if (panel.highlighted === 0 && panel.rows.at(-1)?.from === 'new') highlight(panel.rows.length - 1)
      else highlight(Math.max(-1, panel.highlighted - 1))
      return true
    case 'Escape':
      offered.set(undefined)
      return true
    case 'Tab':
      if (!row) return false
      pickSuggestion(row, false)
      rankAgain()
      return true
    case 'Delete':
      if (row?.from !== 'recent') return false
      removeRecentSuggestion(attached.place, row.text)
      rankAgain(panel.highlighted)
      return true
    default:
      return false
  }
}

function rankAgain(highlighted = -1): void {
  if (attached) attached.ranked = undefined
  offerRows()
  const panel = offered.get()
  if (panel) offered.set({ ...panel, highlighted: Math.min(highlighted, panel.rows.length - 1) })
}
