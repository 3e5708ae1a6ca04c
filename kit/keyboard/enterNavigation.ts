import { readSwitch } from '../kitServices.ts'
import { NAVIGATION } from '../shortcuts/shortcuts.ts'
import { showKeyboardHelp } from '../shortcuts/showKeyboardHelp.tsx'
import { fieldWords, focusables, hasOpenList, isSearchField, isTextField, typeInto } from './focus.ts'
import { jumpToPane, scrollPage, stepDown } from './panes.ts'

const enterNavigationOn = () => readSwitch(NAVIGATION, true)

let lastBlurredField: { field: HTMLElement; at: number } | undefined
let lastTypedAt = Number.NEGATIVE_INFINITY

/** Remembers the field that lost the focus, so that Enter can go on from there even if the field has been removed. */
export function noteBlur({ target }: FocusEvent): void {
  if (isTextField(target as Element)) lastBlurredField = { field: target as HTMLElement, at: performance.now() }
}

/** Moves the focus for Enter and the arrow keys. Returns false when the key has another meaning here. */
export function handleNavigationKey(event: KeyboardEvent): boolean {
  if (event.repeat || !enterNavigationOn() || hasOpenList()) return false
  const { key, altKey, shiftKey } = event
  const control = event.ctrlKey || event.metaKey
  const focused = document.activeElement instanceof HTMLElement ? document.activeElement : undefined
  if (key.length === 1 && !control && !altKey) lastTypedAt = performance.now()
  if ((key === '/' && control && !altKey) || (key === '?' && !control && !altKey && !isTextField(focused ?? null))) {
    void showKeyboardHelp()
    return true
  }
  if (control && !altKey && !shiftKey && (key === 'ArrowLeft' || key === 'ArrowRight')) {
    if (focused && isTextField(focused) && focused.value) return false
    return jumpToPane(key === 'ArrowLeft')
  }
  if ((key === 'PageDown' || key === 'PageUp') && !control && !altKey) return scrollPage(focused, key === 'PageUp')
  if (key === 'ArrowDown' && !control && !altKey && !shiftKey) return leaveSearchField(focused) || enterList(focused)
  if (key !== 'Enter' || control || altKey) return false
  return pressEnter(focused, shiftKey)
}

function pressEnter(focused: HTMLElement | undefined, backwards: boolean): boolean {
  if (focused && focused !== document.body) {
    if (!passesEnterOn(focused)) return false
    // what it has found stands there, and the next text takes the place of this one
    if (isSearchField(focused) && !backwards) {
      focused.select()
      return true
    }
    if (focused instanceof HTMLTextAreaElement) endText(focused)
    advanceFromField(focused, backwards)
    return true
  }
  const now = performance.now()
  const blurred = lastBlurredField
  if (blurred?.field.isConnected && now - blurred.at < 250 && passesEnterOn(blurred.field)) {
    lastBlurredField = undefined
    advanceFromField(blurred.field, backwards)
    return true
  }
  // a scanner ends its code with Enter; that is no wish to save
  if (backwards || now - (blurred?.at ?? Number.NEGATIVE_INFINITY) < 400 || now - lastTypedAt < 400) return false
  const controls = focusables()
  // at a counter Enter takes goods: after a line was removed with the mouse it must not sell the others
  if (controls.some((control) => control.closest('[data-own-arrows]'))) return false
  const save = controls.find(isSaveButton)
  save?.click()
  return save !== undefined
}

/** Fields where Enter has no meaning of its own, and the chosen one of several buttons. */
function passesEnterOn(element: HTMLElement): boolean {
  // a date field is a button; Space and a press open its calendar
  if (isFieldButton(element)) return true
  if (element.dataset.enter === 'own' || element.role === 'combobox' || element.ariaHasPopup) return false
  if (element instanceof HTMLTextAreaElement) return isEnded(element)
  if (element instanceof HTMLInputElement) return !['button', 'submit', 'file'].includes(element.type)
  return element instanceof HTMLSelectElement || isChosen(element)
}

/** In a text of several lines Enter begins a new one, except in an empty text and after an empty last line. */
const isEnded = ({ value, selectionEnd }: HTMLTextAreaElement) =>
  selectionEnd === value.length && /(^|\n)[ \t]*$/.test(value)

/** The empty line that led out of the text is no part of it. */
function endText(field: HTMLTextAreaElement): void {
  const text = field.value.trimEnd()
  if (text !== field.value) typeInto(field, text)
}

const isChosen = (element: Element) => element.ariaPressed === 'true' && element.closest('fieldset') !== null

/** Focuses the next control. If that is a save button, it is pressed at once. */
function advanceFromField(from: HTMLElement, backwards: boolean): void {
  const next = nextStop(from, backwards)
  next?.focus()
  if (next instanceof HTMLInputElement && isTextField(next)) next.select()
  if (next && !backwards && isSaveButton(next)) next.click()
}

function nextStop(from: HTMLElement, backwards: boolean): HTMLElement | undefined {
  const all = focusables()
  const inOrder = backwards ? all.reverse() : all
  const group = isChosen(from) ? from.closest('fieldset') : null
  const after = inOrder.slice(inOrder.indexOf(from) + 1).find((control) => !isPassedOver(control, group))
  const choices = after?.ariaPressed ? after.closest('fieldset') : null
  return choices?.querySelector<HTMLElement>('[aria-pressed="true"]') ?? after
}

/**
 * What Enter skips: buttons inside a field, cancel buttons, the rest of the current group, and single chips that are off,
 * which the next Enter would switch on.
 */
function isPassedOver(control: HTMLElement, group: Element | null): boolean {
  if (control.dataset.enter === 'skip' || group?.contains(control)) return true
  if (control.ariaPressed === 'false' && control.closest('fieldset[data-each]')) return true
  const frame = control.parentElement
  return control instanceof HTMLButtonElement && !isFieldButton(control) && frame?.querySelector(inFrame) != null
}

const inFrame = ':scope > [data-label]'
const isFieldButton = (element: HTMLElement) => element instanceof HTMLButtonElement && 'label' in element.dataset

/**
 * Moves the focus into the page's list when it is nowhere or still in the menu. Some lists move their own highlight.
 */
function enterList(focused: HTMLElement | undefined): boolean {
  if (focused && focused !== document.body && !focused.closest('nav')) return false
  const row = focusables().find(({ dataset }) => dataset.index !== undefined)
  if (!row || row.closest('[data-own-arrows]')) return false
  row.focus()
  return true
}

function isSaveButton(control: HTMLElement): boolean {
  if (!(control instanceof HTMLButtonElement)) return false
  return control.dataset.enter === 'save' || control.type === 'submit' || /save|mehfooz/i.test(control.textContent)
}

/** Moves the focus from a search box to its results, unless the list handles the arrow keys itself. */
function leaveSearchField(field: HTMLElement | undefined): boolean {
  if (!(field instanceof HTMLInputElement) || !isTextField(field) || field.closest('[data-own-arrows]')) return false
  if (field.type !== 'search' && !/search|talash|dhoond/.test(fieldWords(field))) return false
  return stepDown(field)
}
