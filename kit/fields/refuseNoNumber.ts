import { numberProblem } from '../formats/typedNumber.ts'
import { focusables, focusField, isNumberField } from '../keyboard/focus.ts'

/** Leads to a text that is no number and says why it is refused: it would be taken for an empty field. */
export function refuseNoNumber(fields: Element | null = document.body): string | undefined {
  if (!fields?.querySelector('input[data-number="wrong"]')) return undefined
  const shown = focusables().filter((control) => fields.contains(control))
  const field = shown.filter(isNumberField).find(({ dataset }) => dataset.number === 'wrong')
  if (!field) return undefined
  focusField(field)
  return numberProblem(field.value)
}
