import { screenRegistry, useRegistered } from '../frame/screenRegistry.ts'
import { isTextField, typeInto } from './focus.ts'

/** Uses a code; false when it is none of its own. */
type TakeScan = (code: string) => boolean

const takers = screenRegistry<TakeScan>()

/** Milliseconds between two characters of one code. */
const SLOWEST = 120
const SHORTEST = 6

const nothing = { code: '', at: Number.NEGATIVE_INFINITY, before: '' }
let typed = nothing

/**
 * A scanner types its code wherever the focus is: into the cash received, the rate of another item. While this screen is
 * shown `take` gets the code first. What it uses is taken out of the field again, and its Enter presses nothing.
 */
export function useScans(take: TakeScan, options: { alsoCovered?: boolean } = {}): void {
  useRegistered(takers, take, options)
}

/** Follows what is typed; true for the Enter of a scan that a screen has used. */
export function takeScan({ key, timeStamp, repeat }: KeyboardEvent): boolean {
  const field = document.activeElement
  const isNext = timeStamp - typed.at < SLOWEST
  if (key.length === 1) {
    if (!isNext || repeat) typed = { ...nothing, before: isTextField(field) ? field.value : '' }
    typed = { ...typed, code: typed.code + key, at: timeStamp }
  }
  if (key !== 'Enter') return false
  const { code, before } = typed
  typed = nothing
  if (!isNext || code.length < SHORTEST || !takers.innermostFirst().some((take) => take(code))) return false
  if (isTextField(field)) typeInto(field, before)
  return true
}
