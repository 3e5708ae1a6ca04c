import { focusables, retypeNumber } from '../keyboard/focus.ts'
import { notice } from '../overlays/notice.ts'
import { wentBack } from '../overlays/wentBack.ts'
import { fieldOfRefusal, isAboutField, type LabelledField } from './fieldOfRefusal.ts'

/** For a page with a save button of its own: says why it refuses, and leads to the field that is asked for. */
export function tellRefusal(reason: string): void {
  if (!wentBack()) notice(reason, true)
  if (isAboutField(reason)) leadToField(document.body, reason)
  retypeNumber()
}

/** Moves the focus to the field of a form that a refusal names; false when it names none. */
export function leadToField(form: Element | null, reason: string): boolean {
  const fields = focusables().flatMap((control) => (form?.contains(control) ? (labelled(control) ?? []) : []))
  const field = fieldOfRefusal(fields, reason)
  field?.control.focus()
  return field !== undefined
}

function labelled(control: HTMLElement): (LabelledField & { control: HTMLElement }) | undefined {
  if (control instanceof HTMLButtonElement && control.ariaPressed) {
    // the chosen one of several stands for all of them, and the first while nothing is chosen
    const choices = control.closest('fieldset')
    const chosen = choices?.querySelector('[aria-pressed="true"]')
    const stands = control === (chosen ?? choices?.querySelector('[aria-pressed]'))
    return stands && choices?.ariaLabel ? { control, label: choices.ariaLabel, isEmpty: !chosen } : undefined
  }
  const label = control.dataset.label ?? (control instanceof HTMLInputElement && control.ariaLabel)
  if (!label || 'search' in control.dataset) return undefined
  // the first choice of a drop-down, number 0, asks to choose
  const isEmpty = 'value' in control && !(control instanceof HTMLButtonElement) && /^0?$/.test(String(control.value))
  return { control, label, isEmpty: isEmpty || 'empty' in control.dataset }
}
