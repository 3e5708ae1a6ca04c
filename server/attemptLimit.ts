import { authTexts } from '#core/account/authErrorText.ts'
import { ApiError } from '#core/sync/client/ApiError.ts'

/** Allows `max` attempts for a key within `period`. They count from their start, so parallel ones count too. */
export function attemptLimit(max: number, period: number, now: () => number, message = authTexts['too-many-requests']) {
  const attempts = new Map<string, { count: number; until: number }>()
  return {
    take(key: string): void {
      // one that ends later than a new one would was made before the clock was set back
      for (const [old, { until }] of attempts) if (until <= now() || until > now() + period) attempts.delete(old)
      const entry = attempts.get(key) ?? { count: 0, until: now() + period }
      if (entry.count >= max) throw new ApiError(429, 'too-many-requests', message)
      entry.count++
      attempts.set(key, entry)
    },
    /** The attempt was right: the earlier ones are forgiven. */
    clear: (key: string) => void attempts.delete(key),
  }
}
