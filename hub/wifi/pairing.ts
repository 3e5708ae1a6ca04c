import { ApiError } from '#core/sync/client/ApiError.ts'

const maxWrongPins = 5
const lockMinutes = 5

/** Checks the PINs of devices that want to join. Five wrong ones in a row lock everybody out for five minutes. */
export function pinCheck(now: () => number) {
  let wrongPins = 0
  let lockedUntil = 0
  return {
    /** Throws the refusal unless the PIN is right. */
    check(given: string, expected: string): void {
      const minutesLeft = Math.ceil((lockedUntil - now()) / 60_000)
      if (minutesLeft > 0)
        throw new ApiError(429, 'locked', `Bohat ghalat PIN - ${minutesLeft} minute baad try karein.`)
      if (given !== '' && given === expected) return
      if (++wrongPins === maxWrongPins) {
        wrongPins = 0
        lockedUntil = now() + lockMinutes * 60_000
      }
      throw new ApiError(403, 'bad_pin', 'PIN ghalat hai. Main device ki screen par PIN dekhein.')
    },
    reset(): void {
      wrongPins = 0
    },
  }
}

/** Enough for the owner to recognise the account, too little for a stranger to learn it. */
export function maskEmail(email: string): string {
  const at = email.indexOf('@')
  return at <= 0 ? email : `${email.slice(0, at <= 3 ? 1 : 3)}***${email.slice(at)}`
}
