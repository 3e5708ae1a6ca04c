import { combinationName } from './combinationName.ts'

let capture: ((combination: string) => void) | undefined

/** Sends all key combinations to one listener, until the returned function is called. */
export function captureKeys(take: (combination: string) => void): () => void {
  capture = take
  return () => {
    if (capture === take) capture = undefined
  }
}

export function captured(event: KeyboardEvent): boolean {
  if (!capture) return false
  const combination = combinationName(event)
  // alone, these lead to the buttons below and press them
  if (combination && ['Tab', 'Enter', 'Space'].includes(combination)) return false
  if (combination && !event.repeat) capture(combination)
  return true
}
