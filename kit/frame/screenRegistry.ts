import { type RefObject, useLayoutEffect, useRef, useState } from 'react'
import { type SharedValue, sharedValue } from '../sharedValue.ts'
import { useIsActive } from './Stage.tsx'

/** Values that the active screens register for global handlers, such as their shortcuts. */
interface ScreenRegistry<T> {
  entries: Set<{ order: number; value: RefObject<T> }>
  /** how often a screen has come or gone */
  changes: SharedValue<number>
  /** A page comes before the shell around it. */
  innermostFirst(): T[]
}

let orders = 0

export function screenRegistry<T>(): ScreenRegistry<T> {
  const entries: ScreenRegistry<T>['entries'] = new Set()
  return {
    entries,
    changes: sharedValue(0),
    innermostFirst: () => [...entries].sort((a, b) => b.order - a.order).map((entry) => entry.value.current),
  }
}

/** Keeps `value` in the registry while its screen is shown, under a dialog only with `alsoCovered`. */
export function useRegistered<T>(
  registry: ScreenRegistry<T>,
  value: T,
  { enabled = true, alsoCovered = false } = {},
): void {
  // numbered during render, because a parent renders before its children but its effects run after theirs
  const [order] = useState(() => ++orders)
  const latest = useRef(value)
  const active = useIsActive()
  const takesPart = enabled && (active || alsoCovered)
  useLayoutEffect(() => {
    latest.current = value
  })
  useLayoutEffect(() => {
    if (!takesPart) return
    const entry = { order, value: latest }
    const count = () => registry.changes.set(registry.changes.get() + 1)
    registry.entries.add(entry)
    count()
    return () => {
      registry.entries.delete(entry)
      count()
    }
  }, [registry, order, takesPart])
}
