import { combinationName } from './combinationName.ts'

let capture: ((combination: string) => void) | undefined

/** Until the answer is called, every combination goes here and nowhere else. */
export function captureKeys(take: (combination: string) => void): () => void {
  capture = take
  return () => {
    if (capture === take) capture = undefined
  }
}

export function captured(event: KeyboardEvent): boolean {
  if (!capture) return false
  const combination = combinationName(event)
  if (combination && !event.repeat) capture(combination)
  return true
}
