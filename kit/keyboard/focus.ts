import { flushSync } from 'react-dom'

const controls = 'a[href], button, input, select, textarea, summary, [tabindex], [contenteditable="true"]'
const notTyped = ['button', 'checkbox', 'color', 'file', 'image', 'radio', 'range', 'reset', 'submit']

/** Everything that Tab reaches on the active screen, in its order: what a dialog or another page covers is left out. */
export function focusables(): HTMLElement[] {
  return [...document.querySelectorAll<HTMLElement>(controls)].filter(
    (control) =>
      control.tabIndex >= 0 &&
      !control.matches(':disabled') &&
      !control.closest('[inert]') &&
      control.getClientRects().length > 0,
  )
}

/** Lets the keyboard scroll an area that has nothing else to take the focus. */
export function keepScrollable(area: HTMLElement): void {
  if (area.querySelector(controls)) area.removeAttribute('tabindex')
  else area.tabIndex = 0
}

export type TextControl = HTMLInputElement | HTMLTextAreaElement

/** Whether letters typed now go into this element. */
export function isTextField(element: Element | null): element is TextControl {
  if (element instanceof HTMLInputElement) return !notTyped.includes(element.type)
  return element instanceof HTMLTextAreaElement || (element instanceof HTMLElement && element.isContentEditable)
}

/**
 * Some fields, such as a quantity, hand over what was typed only when they are left. The one in use does so now, and the page
 * draws with it; the cursor stays where it is.
 */
export function handOverTyped(): void {
  const field = document.activeElement
  if (!isTextField(field)) return
  // to whoever follows the focus, it goes nowhere
  const leave = new FocusEvent('focusout', { bubbles: true, relatedTarget: field })
  flushSync(() => field.dispatchEvent(leave))
}

export const isSearchField = (element: Element | null): element is HTMLInputElement =>
  element instanceof HTMLInputElement && (element.type === 'search' || 'search' in element.dataset)

/** A field's placeholder and label, in lower case. */
export function fieldWords(field: HTMLElement): string {
  const label = field.dataset.label ?? field.getAttribute('aria-label') ?? labelText(field)
  return `${field.getAttribute('placeholder') ?? ''} ${label}`.trim().toLowerCase()
}

function labelText(field: HTMLElement): string {
  return (field as Partial<HTMLInputElement>).labels?.[0]?.textContent ?? ''
}

/** Focuses a field and selects its text. */
export function focusField(field: HTMLInputElement | HTMLTextAreaElement | null): void {
  field?.focus()
  field?.select()
}

export const isNumberField = (element: Element | null): element is HTMLInputElement =>
  element instanceof HTMLInputElement && 'number' in element.dataset

/** What is typed next takes the place of the number in which the cursor stands. */
export function retypeNumber(): void {
  if (isNumberField(document.activeElement)) document.activeElement.select()
}

let entered: { field: HTMLInputElement; text: string } | undefined

/** For an input with a number: what is typed after the press that enters it takes the place of the old one. */
export const replacedByTyping = {
  onFocus: ({ currentTarget: field }: { currentTarget: HTMLInputElement }): void => {
    entered = { field, text: field.value }
  },
  // the press ends with a cursor beside the old number: a typed 5 would make 15 of the 1. The next press leaves it there
  onClick: ({ currentTarget: field }: { currentTarget: HTMLInputElement }): void => {
    const { value } = field
    const isBesideIt = () => field.value === value && field.selectionStart === field.selectionEnd
    // for a press on the field's label Safari clicks the field first, and focuses it after this
    const isEntering = document.activeElement !== field || (entered?.field === field && entered.text === value)
    entered = undefined
    if (!isEntering) return
    requestAnimationFrame(() => {
      entered = undefined
      if (isBesideIt()) field.select()
    })
  },
}

/** Sets a field's text and fires its input event, as typing would. */
export function typeInto(field: TextControl, text: string): void {
  const setValue = Object.getOwnPropertyDescriptor(Object.getPrototypeOf(field), 'value')!.set!
  setValue.call(field, text)
  field.setSelectionRange(text.length, text.length)
  field.dispatchEvent(new Event('input', { bubbles: true }))
}

/** Whether fields may be focused automatically: on a phone that would open the on-screen keyboard. */
export const hasKeyboard = (): boolean => matchMedia('(pointer: fine)').matches

/** Whether a drop-down, menu or calendar is open: arrows, Enter and Escape belong to it alone. */
export function hasOpenList(): boolean {
  return document.querySelector('[data-mantine-escape-popover]') !== null
}
