import { useEffect, useRef } from 'react'
import type { LeaveQuestion } from './openPages.ts'

let isOnlyTrying = false

/** Whether somebody only wants to know if a page would ask before it is left. No question opens then. */
export const isTryingToLeave = (): boolean => isOnlyTrying

/** Whether a page would ask now. */
export function wouldAsk(mayLeave: LeaveQuestion): boolean {
  isOnlyTrying = true
  try {
    return mayLeave() !== true
  } finally {
    isOnlyTrying = false
  }
}

/** The browser asks before its window is closed or loaded again while something that was typed is not saved. */
export function useUnsaved(isUnsaved: () => boolean): void {
  const latest = useRef(isUnsaved)
  latest.current = isUnsaved
  useEffect(() => {
    const ask = (event: BeforeUnloadEvent) => {
      if (latest.current()) event.preventDefault()
    }
    window.addEventListener('beforeunload', ask)
    return () => window.removeEventListener('beforeunload', ask)
  }, [])
}
