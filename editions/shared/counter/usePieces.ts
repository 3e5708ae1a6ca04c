import { useRef } from 'react'
import { notice } from '#kit/overlays/notice.ts'

/**
 * A number typed alone says how many there are of what was scanned or picked last, which is `latest`. Who scans and types
 * without looking up types it also for what nobody knows: then it must not change the line before.
 */
export function usePieces<Line>(latest: Line | undefined, change: (line: Line, pieces: number) => unknown) {
  const unknown = useRef<{ text: string; latest: unknown }>(undefined)
  return {
    tellUnknown(text: string): void {
      unknown.current = /\d{6}/.test(text) ? { text, latest } : undefined
      notice(text, true)
    },
    /** Whether the number was taken: false when the line refuses it, undefined when there is nothing that it could count. */
    take(pieces: number | undefined): boolean | undefined {
      if (pieces === undefined) return undefined
      const { current } = unknown
      unknown.current = undefined
      if (current && current.latest === latest) {
        notice(`${current.text}. ${pieces} kisi line par nahi laga.`, true)
        return true
      }
      return latest === undefined ? undefined : change(latest, pieces) !== false
    },
  }
}
