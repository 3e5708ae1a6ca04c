import { authTexts } from '#core/account/authErrorText.ts'
import { ApiError } from '#core/sync/client/ApiError.ts'

interface AttemptLimit {
  message?: string
  /** One more is let through after each such time, so that nobody is kept out for good. */
  oneEvery?: number
}

/** Allows `max` attempts for a key within `period`. They count from their start, so parallel ones count too. */
export function attemptLimit(
  max: number,
  period: number,
  now: () => number,
  { message = authTexts['too-many-requests'], oneEvery = Number.POSITIVE_INFINITY }: AttemptLimit = {},
) {
  const attempts = new Map<string, { made: Set<string>; last: number; until: number }>()
  return {
    /** Answers how many were made. An attempt that is the `same` as an earlier one counts once. */
    take(key: string, same?: string): number {
      // one that ends later than a new one would was made before the clock was set back
      for (const [old, { until }] of attempts) if (until <= now() || until > now() + period) attempts.delete(old)
      const entry = attempts.get(key) ?? { made: new Set(), last: 0, until: now() + period }
      const attempt = same ?? String(entry.made.size)
      if (entry.made.has(attempt)) return entry.made.size
      if (entry.made.size >= max && now() - entry.last < oneEvery) throw new ApiError(429, 'too-many-requests', message)
      entry.made.add(attempt)
      entry.last = now()
      attempts.set(key, entry)
      return entry.made.size
    },
    /** The attempt was right: the earlier ones are forgiven. */
    clear: (key: string) => void attempts.delete(key),
  }
}
