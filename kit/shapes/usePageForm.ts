import { useRef, useState } from 'react'
import type { FormState } from '../overlays/openForm.tsx'

export interface PageForm<V> extends FormState<V> {
  /** what the form began with */
  start: V
  /** the keys whose values are no longer those of `start` */
  changed: (keyof V)[]
  /** the values at this moment, for code that has waited for a dialog */
  latest: () => V
  /** begins again with these values, which count as unchanged */
  reset: (values: V) => void
}

/** What differs from the start. A letter that was typed and deleted again is no change, nor is a scan that was not used. */
export const changedKeys = <V extends object>(start: V, values: V) =>
  (Object.keys(values) as (keyof V)[]).filter((key) => values[key] !== start[key])

/** Holds what is typed into a `FormPage`. */
export function usePageForm<V extends object>(first: () => V): PageForm<V> {
  const [start, setStart] = useState(first)
  const [values, setValues] = useState(start)
  const latest = useRef(start)
  const set = (change: Partial<V>) => {
    latest.current = { ...latest.current, ...change }
    setValues(latest.current)
  }
  const reset = (next: V) => {
    setStart(next)
    latest.current = next
    setValues(next)
  }
  return { start, values, changed: changedKeys(start, values), set, reset, latest: () => latest.current }
}

/** Ties a field to one of a form's values: `<TextField label="Note" {...bound(form, 'note')} />`. */
export const bound = <V, Key extends keyof V>(form: FormState<V>, key: Key) => ({
  value: form.values[key],
  onChange: (value: V[Key]) => form.set({ [key]: value } as object),
})
