// Passwords and PINs travel to every device, to the server and into backups, so only a salted, slow digest is stored.

const scheme = 'pbkdf2-sha256'
const rounds = 600_000
/** A stored digest may come from a foreign backup file, and must not be able to keep the page busy for minutes. */
const mostRounds = 5_000_000
const storedForm = new RegExp(`^${scheme}\\$([1-9]\\d*)\\$([0-9a-f]{32})\\$([0-9a-f]{64})$`)

/** The text to store for a password or PIN: `pbkdf2-sha256$rounds$salt$digest`, with a new salt each time. */
export async function makeDigest(secret: string): Promise<string> {
  const salt = hex(crypto.getRandomValues(new Uint8Array(16)))
  return [scheme, rounds, salt, await derive(secret, salt, rounds)].join('$')
}

/** Whether a typed password or PIN is the stored one. An empty or damaged digest matches nothing. */
export async function matchesDigest(typed: string, stored: string): Promise<boolean> {
  const [, storedRounds, salt, digest] = storedForm.exec(stored) ?? []
  if (!digest || Number(storedRounds) > mostRounds) return false
  return (await derive(typed, salt, Number(storedRounds))) === digest
}

/** True for a digest made with fewer rounds than today's: replace it while the password is at hand. */
export const isOutdatedDigest = (stored: string): boolean => Number(storedForm.exec(stored)?.[1]) < rounds

async function derive(secret: string, salt: string, iterations: number): Promise<string> {
  const bytes = (text: string) => new TextEncoder().encode(text)
  const key = await crypto.subtle.importKey('raw', bytes(secret), 'PBKDF2', false, ['deriveBits'])
  const algorithm = { name: 'PBKDF2', hash: 'SHA-256', salt: bytes(salt), iterations }
  return hex(new Uint8Array(await crypto.subtle.deriveBits(algorithm, key, 256)))
}

const hex = (bytes: Uint8Array) => Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('')
