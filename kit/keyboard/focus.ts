const controls = 'a[href], button, input, select, textarea, summary, [tabindex], [contenteditable="true"]'
const notTyped = ['button', 'checkbox', 'color', 'file', 'image', 'radio', 'range', 'reset', 'submit']

/** Everything that Tab reaches on the screen in use, in its order: what a dialog or another page covers is left out. */
export function focusables(): HTMLElement[] {
  return [...document.querySelectorAll<HTMLElement>(controls)].filter(
    (control) =>
      control.tabIndex >= 0 &&
      !control.matches(':disabled') &&
      !control.closest('[inert]') &&
      control.checkVisibility(),
  )
}

export type TextControl = HTMLInputElement | HTMLTextAreaElement

/** Whether letters typed now go into this element. */
export function isTextField(element: Element | null): element is TextControl {
  if (element instanceof HTMLInputElement) return !notTyped.includes(element.type)
  return element instanceof HTMLTextAreaElement || (element instanceof HTMLElement && element.isContentEditable)
}

/** What the screen says about a field: its label and hint, in small letters. */
export function fieldWords(field: HTMLElement): string {
  const label = field.dataset.label ?? field.getAttribute('aria-label') ?? labelText(field)
  return `${field.getAttribute('placeholder') ?? ''} ${label}`.trim().toLowerCase()
}

function labelText(field: HTMLElement): string {
  return (field as Partial<HTMLInputElement>).labels?.[0]?.textContent ?? ''
}

/** Puts the user into a field, ready to type over what stands in it. */
export function focusField(field: HTMLInputElement | HTMLTextAreaElement | null): void {
  field?.focus()
  field?.select()
}

/** Puts a text into a field as if it had been typed, so that the screen hears of it. */
export function typeInto(field: TextControl, text: string): void {
  const setValue = Object.getOwnPropertyDescriptor(Object.getPrototypeOf(field), 'value')!.set!
  setValue.call(field, text)
  field.setSelectionRange(text.length, text.length)
  field.dispatchEvent(new Event('input', { bubbles: true }))
}

/** Whether a field may take the focus unasked: a phone would open its keyboard over the screen. */
export const hasKeyboard = (): boolean => matchMedia('(pointer: fine)').matches

/** Whether a drop-down, menu or calendar is open: arrows, Enter and Escape belong to it alone. */
export function hasOpenList(): boolean {
  return document.querySelector('[data-mantine-escape-popover]') !== null
}
