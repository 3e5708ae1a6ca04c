import { useSyncExternalStore } from 'react'

/** One value of the whole page that plain functions change and components follow. */
export interface SharedValue<T> {
  get(): T
  set(next: T): void
  subscribe(listener: () => void): () => void
}

export function sharedValue<T>(start: T): SharedValue<T> {
  let value = start
  const listeners = new Set<() => void>()
  return {
    get: () => value,
    set(next) {
      if (Object.is(next, value)) return
      value = next
      for (const listener of [...listeners]) listener()
    },
    subscribe(listener) {
      listeners.add(listener)
      return () => listeners.delete(listener)
    },
  }
}

export function useShared<T>(value: SharedValue<T>): T {
  return useSyncExternalStore(value.subscribe, value.get)
}

/** Changes some keys of a shared object. */
export const changeShared = <T extends object>(shared: SharedValue<T>, change: NoInfer<Partial<T>>): void =>
  shared.set({ ...shared.get(), ...change })
