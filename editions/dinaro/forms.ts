import { roundMoney } from '../../core/formats/rounding.ts'
import type { Choice } from '../../kit/buttons/Chips.tsx'
import { typedNumber } from '../../kit/formats/typedNumber.ts'
import { confirm } from '../../kit/overlays/confirm.tsx'

/** The values that the user changed in a form. Only they are written, so another device's changes of the others stay. */
export function changedValues<V extends object>(before: V, after: V): Partial<V> {
  const differs = ([key, value]: [string, unknown]) => JSON.stringify(value) !== JSON.stringify(before[key as keyof V])
  return Object.fromEntries(Object.entries(after).filter(differs)) as Partial<V>
}

/** A number as a field begins with it: at most two decimals, and empty for 0. */
export const fieldText = (value: number): string => (value === 0 ? '' : String(roundMoney(value)))

/** An empty field counts as 0. */
export const numberIn = (text: string): number => typedNumber(text) ?? 0

export const textChoices = (texts: readonly string[]): Choice<string>[] =>
  texts.map((text) => ({ value: text, label: text }))

/** What a form's `otherSave` answers when the user backs out of deleting: the form stays open. */
export const notDeleted = 'Delete nahi kiya'

export const confirmDelete = (title: string, text: string): Promise<boolean> =>
  confirm({ title, text, no: 'Cancel', yes: 'Delete', danger: true })
