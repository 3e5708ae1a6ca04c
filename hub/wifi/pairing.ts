import { ApiError } from '#core/sync/client/ApiError.ts'

const maxWrongPins = 5
const lockMinutes = 5
/** Whoever has many addresses would guess a PIN after all, so this many wrong ones end it. */
const maxWrongInAll = 50
/** A new PIN is as many guesses more, so it does not follow at once on one that was used up in a moment. */
const pinLasts = 10 * 60_000

/**
 * Checks the PINs of devices that want to join. Five wrong ones in a row lock their address out for five minutes, and
 * nobody else; fifty in all use the PIN up, and the Main device then gets a new one.
 */
export function pinCheck(now: () => number) {
  const callers = new Map<string, { wrongPins: number; lockedUntil: number }>()
  let inAll = { pin: '', wrong: 0, since: 0 }
  const isUsedUp = (pin: string) => inAll.pin === pin && inAll.wrong >= maxWrongInAll
  return {
    /** Whether the page is to choose a new one. The owner can do so at any time. */
    needsNewPin: (pin: string) => isUsedUp(pin) && Math.abs(now() - inAll.since) >= pinLasts,
    /** Throws the refusal unless the PIN is right. */
    check(given: string, expected: string, address: string): void {
      const caller = callers.get(address) ?? { wrongPins: 0, lockedUntil: 0 }
      callers.set(address, caller)
      const minutesLeft = Math.ceil((caller.lockedUntil - now()) / 60_000)
      // with a clock that was set back it could be years
      if (minutesLeft > 0 && minutesLeft <= lockMinutes)
        throw new ApiError(429, 'locked', `Bohat ghalat PIN - ${minutesLeft} minute baad try karein.`)
      if (isUsedUp(expected))
        throw new ApiError(
          403,
          'bad_pin',
          'Yeh PIN ab nahi chalta. Main device par naya PIN dekhein, ya wahan "Naya PIN" dabayein.',
        )
      if (given !== '' && given === expected) return
      if (inAll.pin !== expected) inAll = { pin: expected, wrong: 0, since: now() }
      inAll.wrong++
      if (++caller.wrongPins === maxWrongPins)
        callers.set(address, { wrongPins: 0, lockedUntil: now() + lockMinutes * 60_000 })
      throw new ApiError(403, 'bad_pin', 'PIN ghalat hai. Main device ki screen par PIN dekhein.')
    },
    reset(address: string): void {
      callers.delete(address)
    },
  }
}

/** Enough for the owner to recognise the account, too little for a stranger to learn it. */
export function maskEmail(email: string): string {
  const at = email.indexOf('@')
  return at <= 0 ? email : `${email.slice(0, at <= 3 ? 1 : 3)}***${email.slice(at)}`
}
