import { roundMoney } from '#core/formats/rounding.ts'
import { numberFieldText } from '#kit/formats/typedNumber.ts'

/** A number as a field begins with it: at most two decimals, and empty for 0. */
export const fieldText = (value: number): string => numberFieldText(roundMoney(value))

/** What a form's `otherSave` answers when the user backs out of deleting: the form stays open. */
export const notDeleted = 'Delete nahi kiya'
