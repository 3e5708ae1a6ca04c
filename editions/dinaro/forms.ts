import { roundMoney } from '../../core/formats/rounding.ts'
import { confirm } from '../../kit/overlays/confirm.tsx'

/** A number as a field begins with it: at most two decimals, and empty for 0. */
export const fieldText = (value: number): string => (value === 0 ? '' : String(roundMoney(value)))

/** What a form's `otherSave` answers when the user backs out of deleting: the form stays open. */
export const notDeleted = 'Delete nahi kiya'

export const confirmDelete = (title: string, text: string): Promise<boolean> =>
  confirm({ title, text, no: 'Cancel', yes: 'Delete', danger: true })
