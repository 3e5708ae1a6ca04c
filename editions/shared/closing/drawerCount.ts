import { isReasonFor } from '#core/closing/drawer.ts'
import { quantityText } from '#core/formats/numberText.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { numberIn, numberProblem, typedNumber, wholeIn } from '#kit/formats/typedNumber.ts'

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
  /** what `counted` has more than the cash that was counted: it had left the drawer by then; below 0 it came in since */
  gone: number
  /** what stays in the drawer; below 0 more was taken out than lay there */
  left: number
  /** counted - expected */
  difference: number
  state: DrawerState
}

export const noteFields = [...banknotes, 'coins'] as const
export type CountFields = Record<
  'opening' | 'counted' | 'taken' | 'deposit' | 'note' | (typeof noteFields)[number],
  string
>

/** Less than a rupee is no difference: nobody counts paisas. */
const belowOneRupee = (size: number) => size < 1

export const drawerState = (difference: number, isEven = belowOneRupee): DrawerState =>
  isEven(Math.abs(difference)) ? 'even' : difference < 0 ? 'short' : 'over'

/**
 * The form before the user types anything. On a day that `goesOn`, what was taken out is gone: the drawer holds the rest of
 * what was counted, and its banknotes are others.
 */
export function storedFields(opening: number, stored: StoredCount = { note: '' }, goesOn = false): CountFields {
  const unlessZero = (amount = 0) => (amount ? quantityText(amount) : '')
  const { counted, deposit = 0, notes } = stored
  const taken = goesOn ? deposit : 0
  return {
    ...Object.fromEntries(noteFields.map((key) => [key, taken > 0 ? '' : unlessZero(notes?.[key])])),
    opening: quantityText(opening),
    counted: counted === undefined ? '' : quantityText(roundMoney(counted - taken)),
    taken: unlessZero(taken),
    deposit: unlessZero(deposit - taken),
    note: stored.note,
  } as CountFields
}

export const hasBadNumber = ({ note: _, ...numbers }: CountFields): boolean =>
  Object.values(numbers).some((text) => numberProblem(text) !== undefined)

/**
 * What the drawer held when the day ended. Counted banknotes take the place of the typed total. Cash that was gone before it
 * was counted is added, and what came in `since` the day is left out. An opening that nobody has typed is what was too much.
 */
export function readCount(
  fields: CountFields,
  netCash: number,
  isEven?: (size: number) => boolean,
  since = 0,
): DrawerCount {
  const notes = noteFields.map((key) => [key, wholeIn(fields[key])] as const).filter(([, count]) => count > 0)
  const inNotes = notes.reduce((sum, [key, count]) => sum + count * (key === 'coins' ? 1 : Number(key)), 0)
  const inDrawer = inNotes > 0 ? inNotes : typedNumber(fields.counted)
  const isCounted = inDrawer !== undefined
  const known = typedNumber(fields.opening)
  const deposit = numberIn(fields.deposit)
  const taken = numberIn(fields.taken)
  const lacks = isCounted ? (known ?? 0) + netCash - inDrawer - taken : 0
  // what had moved by then, and what is still to be taken out
  const reasons = [
    [-since, deposit],
    [deposit, 0],
    [deposit - since, 0],
  ].filter(([moved]) => isReasonFor(moved, lacks))
  const [moved, toTake] = reasons.sort(([a], [b]) => Math.abs(lacks - a) - Math.abs(lacks - b))[0] ?? [0, deposit]
  const gone = taken + moved
  const counted = isCounted ? roundMoney(inDrawer + gone) : 0
  const opening = known ?? (isCounted ? Math.max(roundMoney(counted - netCash), 0) : 0)
  const expected = roundMoney(opening + netCash)
  const difference = roundMoney(counted - expected)
  return {
    opening,
    expected,
    counted,
    isCounted,
    gone,
    left: roundMoney((inDrawer ?? 0) - toTake),
    difference,
    state: drawerState(difference, isEven),
    deposit: roundMoney(taken + deposit),
    notes: Object.fromEntries(notes),
    note: fields.note.trim(),
  }
}
