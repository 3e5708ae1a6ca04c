import { roundMoney } from '../../core/formats/rounding.ts'
import type { Choice } from '../../kit/buttons/Chips.tsx'
import { confirm } from '../../kit/overlays/confirm.tsx'

/** A number as a field begins with it: at most two decimals, and empty for 0. */
export const fieldText = (value: number): string => (value === 0 ? '' : String(roundMoney(value)))

export const textChoices = (texts: readonly string[]): Choice<string>[] =>
  texts.map((text) => ({ value: text, label: text }))

/** What a form's `otherSave` answers when the user backs out of deleting: the form stays open. */
export const notDeleted = 'Delete nahi kiya'

export const confirmDelete = (title: string, text: string): Promise<boolean> =>
  confirm({ title, text, no: 'Cancel', yes: 'Delete', danger: true })
