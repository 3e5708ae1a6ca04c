import { quantityText } from '#core/formats/numberText.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { numberIn, numberProblem, typedNumber, wholeIn } from '#kit/formats/typedNumber.ts'

const banknotes = ['5000', '1000', '500', '100', '50', '20', '10'] as const

/** What a day was closed with. */
export interface StoredCount {
  counted?: number
  note: string
  /** taken out of the drawer, to the bank or home */
  deposit?: number
  /** how many of each banknote; under `coins` their amount */
  notes?: Readonly<Record<string, number>>
}

export type DrawerState = 'even' | 'short' | 'over'

/** The form's figures, as they are typed now. */
export interface DrawerCount extends Required<StoredCount> {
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
export function storedFields(
  opening: number,
  { counted, deposit, notes, note }: StoredCount = { note: '' },
): CountFields {
  const unlessZero = (amount = 0) => (amount ? quantityText(amount) : '')
  return {
    ...Object.fromEntries(noteFields.map((key) => [key, unlessZero(notes?.[key])])),
    opening: unlessZero(opening),
    counted: counted === undefined ? '' : quantityText(counted),
    deposit: unlessZero(deposit),
    note,
  } as CountFields
}

export const hasBadNumber = ({ note: _, ...numbers }: CountFields): boolean =>
  Object.values(numbers).some((text) => numberProblem(text) !== undefined)

/** Counted banknotes take the place of the typed total. */
export function readCount(fields: CountFields, netCash: number, isEven?: (size: number) => boolean): DrawerCount {
  const notes = noteFields.map((key) => [key, wholeIn(fields[key])] as const).filter(([, count]) => count > 0)
  const inNotes = notes.reduce((sum, [key, count]) => sum + count * (key === 'coins' ? 1 : Number(key)), 0)
  const typed = inNotes || typedNumber(fields.counted)
  const counted = typed ?? 0
  const opening = numberIn(fields.opening)
  const expected = roundMoney(opening + netCash)
  const difference = roundMoney(counted - expected)
  return {
    opening,
    expected,
    counted,
    isCounted: typed !== undefined,
    difference,
    state: drawerState(difference, isEven),
    deposit: numberIn(fields.deposit),
    notes: Object.fromEntries(notes),
    note: fields.note.trim(),
  }
}
