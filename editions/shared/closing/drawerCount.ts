import { quantityText } from '#core/formats/numberText.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { numberIn, numberProblem, typedNumber } from '#kit/formats/typedNumber.ts'

const banknotes = ['5000', '1000', '500', '100', '50', '20', '10'] as const

/** What a day was closed with. */
export interface StoredCount {
  /** when it was counted */
  at?: number
  counted?: number
  note: string
  /** taken out of the drawer, to the bank or home */
  deposit?: number
  /** how many of each banknote; under `coins` their amount */
  notes?: Readonly<Record<string, number>>
}

export const takenTooMuch = 'Bank jama / ghar le gaye, gine hue cash se zyada nahi ho sakta'

export type DrawerState = 'even' | 'short' | 'over'

/** The form's figures, as they are typed now. */
export interface DrawerCount extends Required<Omit<StoredCount, 'at'>> {
  opening: number
  expected: number
  /** false while nothing is typed; `counted` is 0 then */
  isCounted: boolean
  /** counted - expected */
  difference: number
  state: DrawerState
}

export const noteFields = [...banknotes, 'coins'] as const
export type CountFields = Record<'opening' | 'counted' | 'deposit' | 'note' | (typeof noteFields)[number], string>

/** Less than a rupee is no difference: nobody counts paisas. */
const belowOneRupee = (size: number) => size < 1

export const drawerState = (difference: number, isEven = belowOneRupee): DrawerState =>
  isEven(Math.abs(difference)) ? 'even' : difference < 0 ? 'short' : 'over'

/** The form before the user types anything. */
export function storedFields(opening: number, stored: StoredCount = { note: '' }): CountFields {
  const unlessZero = (amount = 0) => (amount ? quantityText(amount) : '')
  return {
    ...Object.fromEntries(noteFields.map((key) => [key, unlessZero(stored.notes?.[key])])),
    opening: quantityText(opening),
    counted: stored.counted === undefined ? '' : quantityText(stored.counted),
    deposit: unlessZero(stored.deposit),
    note: stored.note,
  } as CountFields
}

export const hasBadNumber = ({ note: _, ...numbers }: CountFields): boolean =>
  Object.values(numbers).some((text) => numberProblem(text) !== undefined)

/** Counted banknotes take the place of the typed total. */
export function readCount(fields: CountFields, netCash: number, isEven?: (size: number) => boolean): DrawerCount {
  const notes = noteFields
    .map((key) => [key, Math.round(numberIn(fields[key]))] as const)
    .filter(([, count]) => count > 0)
  const inNotes = notes.reduce((sum, [key, count]) => sum + count * (key === 'coins' ? 1 : Number(key)), 0)
  const counted = inNotes > 0 ? inNotes : typedNumber(fields.counted)
  const opening = numberIn(fields.opening)
  const expected = roundMoney(opening + netCash)
  const difference = roundMoney((counted ?? 0) - expected)
  return {
    opening,
    expected,
    counted: counted ?? 0,
    isCounted: counted !== undefined,
    difference,
    state: drawerState(difference, isEven),
    deposit: numberIn(fields.deposit),
    notes: Object.fromEntries(notes),
    note: fields.note.trim(),
  }
}
