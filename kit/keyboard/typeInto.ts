import type { TextControl } from './focusables.ts'

/** Puts a text into a field as if it had been typed, so that the screen hears of it. */
export function typeInto(field: TextControl, text: string): void {
  const setValue = Object.getOwnPropertyDescriptor(Object.getPrototypeOf(field), 'value')!.set!
  setValue.call(field, text)
  field.setSelectionRange(text.length, text.length)
  field.dispatchEvent(new Event('input', { bubbles: true }))
}
