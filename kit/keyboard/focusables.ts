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
