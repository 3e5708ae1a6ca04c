import { type BusinessType, readBusinessType } from '#core/kinds.ts'

// What a start wants to know before the database is open. These are only hints, and a browser may refuse to keep them.

const animationsKey = 'tallivo_animations'

function hint(key: string): string {
  try {
    return localStorage.getItem(key) ?? ''
  } catch {
    return ''
  }
}

/** The kind that was open here last, which `index.html` keeps for its icons. */
export const lastKind = (): BusinessType => readBusinessType(hint('tallivo_biz')) ?? 'general'

export function lastAnimations(): boolean | undefined {
  const kept = hint(animationsKey)
  return kept ? kept === 'true' : undefined
}

export function keepAnimations(areOn: boolean): void {
  try {
    localStorage.setItem(animationsKey, String(areOn))
  } catch {
    // The next splash then waits for the settings.
  }
}
