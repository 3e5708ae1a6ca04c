import type { RefObject } from 'react'
import { screenRegistry, useRegistered } from '../frame/screenRegistry.ts'
import { notice } from '../overlays/notice.ts'
import { holdsShortcutKey } from '../shortcuts/combinationName.ts'
import { isNumberField, isSearchField, isTextField, type TextControl, typeInto } from './focus.ts'

interface ScanHandler {
  /** Uses a code; false when it does not know it. Without `isCertain` it may have been typed by a quick hand. */
  take: (code: string, isCertain: boolean) => boolean
  searchField?: RefObject<TextControl | null>
}

interface Options {
  /** also while a dialog covers the screen */
  alsoCovered?: boolean
  /** the field meant for codes: a scan that was used empties it */
  searchField?: ScanHandler['searchField']
}

const handlers = screenRegistry<ScanHandler>()

/** A longer pause between two keys, in milliseconds, starts a new burst. */
const LONGEST_PAUSE = 120
/** Shorter bursts are not offered to the screens, for a quick hand may have typed them. */
const SHORTEST_CODE = 6
/**
 * A shop's own codes are short: with so few milliseconds from key to key no hand has typed them. An unknown one is an amount, since
 * one key of a till's keyboard may type 1000 and Enter.
 */
const OWN_CODE = { length: 4, pause: 40 }
/** Who pauses for less, in milliseconds, is still typing the same text. */
const NEW_TEXT = 1000
/** Nobody types this many characters with so few milliseconds between them, on average. */
const SCANNER = { length: 8, pause: 60 }

/** Keys that followed each other quickly, and the focused field as it was before them. */
interface Burst {
  code: string
  firstAt: number
  lastAt: number
  before: { text: string; start: number | null; end: number | null }
  /** goes on a text that was being typed until just now */
  continues: boolean
  /** certainly a scanner's, and so never an amount */
  isBarcode: boolean
}

let burst: Burst | undefined
/** when the last character was typed; a key that ends a text makes it long ago */
let typedAt = Number.NEGATIVE_INFINITY

/**
 * A scanner types its code wherever the focus is: into the cash received, the rate of another item. While this screen is
 * shown `take` gets the code first. A code that it uses is taken out of the field again, and its Enter presses nothing.
 */
export function useScans(take: ScanHandler['take'], { alsoCovered, searchField }: Options = {}): void {
  useRegistered(handlers, { take, searchField }, { alsoCovered })
}

/** Whether the key that is pressed now belongs to a code, such as the hyphen of "04465-02220". */
export const isInScan = (): boolean => burst !== undefined

/** A page or dialog that opens takes the focus in the middle of a code: what stands there is what has to stay. */
export function noteFocus({ target }: FocusEvent): void {
  if (burst && target instanceof Element) burst.before = stateOf(target)
}

/** Watches every key; true for those of a scan that must not reach the focused field or button. */
export function takeScan(event: KeyboardEvent): boolean {
  const { key, timeStamp, repeat } = event
  if (burst && (repeat || timeStamp - burst.lastAt >= LONGEST_PAUSE)) burst = undefined
  // The letter of a shortcut, the Space that presses a button and the plus that changes a quantity are no part of a code.
  const isCommand = /^[-+=]$/.test(key) || (key === ' ' && !isTextField(document.activeElement))
  if (holdsShortcutKey(event) || (isCommand && !burst)) {
    burst = undefined
    return false
  }
  if (key.length === 1) return addCharacter(key, timeStamp)
  // no scanner corrects itself
  if (/^(Backspace|Delete|Escape|Arrow)/.test(key)) burst = undefined
  if (key !== 'Enter' && key !== 'Tab') return false
  typedAt = Number.NEGATIVE_INFINITY
  if (!burst) return false
  const ended = burst
  burst = undefined
  const { length } = ended.code
  const isOwnCode = length >= OWN_CODE.length && timeStamp - ended.firstAt <= length * OWN_CODE.pause
  // some scanners are set to end a code with Tab; any other Tab only leads to the next field
  const mayBeCode = ended.isBarcode || (key === 'Enter' && length >= SHORTEST_CODE)
  return (isOwnCode || mayBeCode) && finishScan(ended, key)
}

/**
 * As soon as a barcode is recognised, since not every scanner ends it with a key, it leaves a number field, and takes the
 * place of what stood in a search field: the next packet is looked for by its own code alone.
 */
function addCharacter(character: string, at: number): boolean {
  const field = document.activeElement
  const continues = at - typedAt < NEW_TEXT
  burst ??= { code: '', firstAt: at, lastAt: at, before: stateOf(field), continues, isBarcode: false }
  burst.code += character
  burst.lastAt = at
  typedAt = at
  const { code, firstAt } = burst
  const isFast = at - firstAt <= (code.length - 1) * SCANNER.pause
  const wasBarcode = burst.isBarcode
  burst.isBarcode ||= isFast && code.replace(/[.,]/g, '').length >= SCANNER.length
  if (burst.isBarcode && !wasBarcode && !burst.continues && isSearchField(field)) typeInto(field, code.slice(0, -1))
  if (!burst.isBarcode || !isNumberField(field)) return false
  restore(field, burst.before)
  return true
}

function finishScan({ code, before, isBarcode }: Burst, endKey: 'Enter' | 'Tab'): boolean {
  const field = document.activeElement
  const screens = handlers.innermostFirst()
  const user = screens.find(({ take }) => take(code, isBarcode))
  if (user) {
    if (isTextField(field) && field === user.searchField?.current) typeInto(field, '')
    else if (isTextField(field)) restore(field, before)
    return true
  }
  if (isBarcode && endKey === 'Tab' && isSearchField(field)) {
    field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', code: 'Enter', bubbles: true }))
    return true
  }
  // a text field may be asking for this very code, but nobody is called by digits other than his mobile number
  const isNoName = isTextField(field) && 'party' in field.dataset && /^(?!03)\d+$/.test(code)
  if (!isBarcode || (isTextField(field) && !isNumberField(field) && !isNoName)) return false
  if (isTextField(field)) restore(field, before)
  notice(screens.length > 0 ? `Barcode nahi mila: ${code}` : `Yahan barcode scan nahi hota: ${code}`, true)
  return true
}

const stateOf = (field: Element | null): Burst['before'] =>
  isTextField(field)
    ? { text: field.value, start: field.selectionStart, end: field.selectionEnd }
    : { text: '', start: 0, end: 0 }

function restore(field: TextControl, { text, start, end }: Burst['before']): void {
  typeInto(field, text)
  field.setSelectionRange(start, end)
}
