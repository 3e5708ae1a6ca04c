import { useRef } from 'react'
import { notice } from '#kit/overlays/notice.ts'

/**
 * Who scans and types without looking up also types how many there are of what nobody knows. That number must not change the
 * line before, which is `latest`.
 */
export function useUnknownCode(latest: unknown) {
  const unknown = useRef<{ text: string; latest: unknown }>(undefined)
  return {
    tell(text: string): void {
      unknown.current = /\d{6}/.test(text) ? { text, latest } : undefined
      notice(text, true)
    },
    /** Whether a number was typed for such a code, which is then told again. The next one is for the line. */
    takes(pieces: number): boolean {
      const { current } = unknown
      unknown.current = undefined
      if (!current || current.latest !== latest) return false
      notice(`${current.text}. ${pieces} kisi line par nahi laga.`, true)
      return true
    },
  }
}
