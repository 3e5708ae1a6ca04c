import { createHash, randomBytes, type ScryptOptions, scrypt, timingSafeEqual } from 'node:crypto'
import { authTexts } from '#core/account/authErrorText.ts'
import { ApiError } from '#core/sync/client/ApiError.ts'
import { turns } from '#hub/api/turns.ts'

const scryptCost = 2 ** 15

const inTurn = turns({
  // Node has four threads for this and for reading files: a rush of sign-ups must leave some to the page.
  atATime: 2,
  // A shop's twenty devices may all sign in at once, after a power cut.
  mostOfOne: 40,
  mostInAll: 1000,
  refuse: () => {
    throw new ApiError(429, 'too-many-requests', authTexts['too-many-requests'])
  },
})

/** The salt stands for the account. */
const derive = (password: string, salt: Buffer, N: number, address: string): Promise<Buffer> =>
  inTurn(
    address,
    () =>
      new Promise((resolve, reject) => {
        const options: ScryptOptions = { N, r: 8, p: 1, maxmem: 256 * N * 8 }
        scrypt(password.normalize('NFC'), salt, 32, options, (error, key) => (error ? reject(error) : resolve(key)))
      }),
    salt.toString('hex'),
  )

/** What is stored in place of a password. */
export async function hashPassword(password: string, address = ''): Promise<string> {
  const salt = randomBytes(16)
  return [
    scryptCost,
    salt.toString('base64'),
    (await derive(password, salt, scryptCost, address)).toString('base64'),
  ].join('$')
}

export async function isPassword(password: string, hash: string, address = ''): Promise<boolean> {
  const [N, salt, key] = hash.split('$')
  const given = await derive(password, Buffer.from(salt, 'base64'), Number(N), address)
  return timingSafeEqual(Buffer.from(key, 'base64'), given)
}

export const newSecret = () => randomBytes(32).toString('base64url')

/** Secrets are stored as hashes, so that a stolen database signs nobody in. */
export const sha256 = (text: string) => createHash('sha256').update(text).digest('hex')
