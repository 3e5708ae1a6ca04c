import { useState } from 'react'
import { savedMeanwhile, withNewer } from '../database/documents/savedMeanwhile.ts'
import { refusalOf } from '../database/refusal.ts'

/**
 * For a form on a stored record: `seen` is the record as the form last took it in, which its save hands to the operation.
 * `takeIn` gets the answer. When somebody else has saved meanwhile, it shows the newer values with those typed here.
 */
export function useSeenRecord<R, V>(opened: R | undefined, newest: () => R | undefined, valuesOf: (record: R) => V) {
  const [seen, setSeen] = useState(opened)
  const takeIn = (answer: unknown, typed: V, show: (values: V) => void) => {
    const newer = newest()
    if (refusalOf(answer) !== savedMeanwhile || !seen || !newer) return
    show(withNewer(typed, valuesOf(seen), valuesOf(newer)))
    setSeen(newer)
  }
  return { seen, takeIn }
}
