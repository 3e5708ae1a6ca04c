import { focusables, focusField, isNumberField } from '../keyboard/focus.ts'

/** Leads to a number that its field cannot take, and says why. */
export function refuseNoNumber(fields: Element | null = document.body): string | undefined {
  if (!fields?.querySelector('input[data-number]:not([data-number=""])')) return undefined
  const shown = focusables().filter((control) => fields.contains(control))
  const field = shown.filter(isNumberField).find(({ dataset }) => dataset.number)
  if (!field) return undefined
  focusField(field)
  return field.dataset.number
}
