import { fieldWords, isTextField } from '../keyboard/focus.ts'
import type { FieldKind } from './Suggestion.ts'

const kindWords: [FieldKind, RegExp][] = [
  ['item', /item|product|dawai|medicine|stock|part|menu|article|barcode|maal|saman|brand|formula|imei|model/],
  [
    'party',
    /customer|grahak|party|agent|supplier|distributor|thekedar|client|naam|name|phone|khata|udhaar|mutamer|passenger|wallet|bank/,
  ],
  ['doc', /pnr|ticket|bill|invoice|order|kaam|job|voucher/],
]

/** What a field asks for, by its label and hint; several, or none when they say nothing. */
export function fieldKinds(words: string): Set<FieldKind> {
  return new Set(kindWords.filter(([, pattern]) => pattern.test(words)).map(([kind]) => kind))
}

const secretWords = /password|passcode|\bpin\b|\bcode\b|\botp\b|token|secret|server|\burl\b|\bkey\b/

/** Whether a field may be offered texts and have its own remembered. Secrets never are, nor are amounts and dates. */
export function takesSuggestions(field: Element | null): field is HTMLInputElement {
  if (!(field instanceof HTMLInputElement) || !isTextField(field) || field.readOnly) return false
  // one that allows a minus offers the keys for text
  if ('number' in field.dataset) return false
  if (!['text', 'search', 'tel'].includes(field.type) || /^(decimal|numeric|url)$/.test(field.inputMode)) return false
  const hasOwnList = field.role === 'combobox' || field.list || field.ariaHasPopup || field.closest('[data-own-arrows]')
  const isSecret = 'private' in field.dataset || /password|one-time-code/.test(field.autocomplete)
  return !hasOwnList && !isSecret && !secretWords.test(fieldWords(field))
}
