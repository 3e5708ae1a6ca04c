import { readSwitch } from '../kitServices.ts'
import { fieldWords, focusables, hasOpenList, isTextField } from './focus.ts'
import { jumpToPane, stepDown } from './panes.ts'
import { NAVIGATION } from './shortcuts.ts'
import { showKeyboardHelp } from './showKeyboardHelp.tsx'

const enterNavigationOn = () => readSwitch(NAVIGATION, true)

let lastBlurredField: { field: HTMLElement; at: number } | undefined
let lastTypedAt = Number.NEGATIVE_INFINITY

/** A field that vanishes while Enter is on its way still tells where to go on. */
export function noteBlur({ target }: FocusEvent): void {
  if (isTextField(target as Element)) lastBlurredField = { field: target as HTMLElement, at: performance.now() }
}

/** Moves through the screen in use; false when the key has another meaning here. */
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
  if (key === 'ArrowDown' && !control && !altKey && !shiftKey) return leaveSearchField(focused) || enterList(focused)
  if (key !== 'Enter' || control || altKey) return false
  return pressEnter(focused, shiftKey)
}

function pressEnter(focused: HTMLElement | undefined, backwards: boolean): boolean {
  if (focused && focused !== document.body) {
    if (!passesEnterOn(focused)) return false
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
  const save = focusables().find(isSaveButton)
  save?.click()
  return save !== undefined
}

/** Fields where Enter has no meaning of its own, and the chosen one of several buttons. */
function passesEnterOn(element: HTMLElement): boolean {
  // a date field is a button; Space and a press open its calendar
  if (isFieldButton(element)) return true
  if (element.dataset.enter === 'own' || element.role === 'combobox' || element.ariaHasPopup) return false
  if (element instanceof HTMLInputElement) return !['button', 'submit', 'file', 'search'].includes(element.type)
  return element instanceof HTMLSelectElement || isChosen(element)
}

const isChosen = (element: Element) => element.ariaPressed === 'true' && element.closest('fieldset') !== null

/** On to the next control; a save button reached this way is pressed at once. */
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

/** Buttons inside a field's frame, ways out of a dialog, and the rest of the group that is being left. */
function isPassedOver(control: HTMLElement, group: Element | null): boolean {
  if (control.dataset.enter === 'skip' || group?.contains(control)) return true
  const frame = control.parentElement
  return control instanceof HTMLButtonElement && !isFieldButton(control) && frame?.querySelector(inFrame) != null
}

const inFrame = ':scope > [data-label]'
const isFieldButton = (element: HTMLElement) => element instanceof HTMLButtonElement && 'label' in element.dataset

/** From nowhere, or from the menu that led to the page, into its list. Some lists move their own highlight. */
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

/** From a search box down to what it found. Lists that move their own highlight keep the arrows. */
function leaveSearchField(field: HTMLElement | undefined): boolean {
  if (!(field instanceof HTMLInputElement) || !isTextField(field) || field.closest('[data-own-arrows]')) return false
  if (field.type !== 'search' && !/search|talash|dhoond/.test(fieldWords(field))) return false
  return stepDown(field)
}
