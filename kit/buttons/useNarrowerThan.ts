import { useSyncExternalStore } from 'react'

/** Whether the window is narrower than so many px; 0 is never. */
export function useNarrowerThan(width: number): boolean {
  return useSyncExternalStore(follow, () => window.innerWidth < width)
}

function follow(listener: () => void): () => void {
  window.addEventListener('resize', listener)
  return () => window.removeEventListener('resize', listener)
}
