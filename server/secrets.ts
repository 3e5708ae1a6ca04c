import { createHash, randomBytes, type ScryptOptions, scrypt, timingSafeEqual } from 'node:crypto'
import { authTexts } from '#core/account/authErrorText.ts'
import { ApiError } from '#core/sync/client/ApiError.ts'

const scryptCost = 2 ** 15

/** Node has four threads for this and for reading files: a rush of sign-ups must leave some to the page. */
const atATime = 2
const maxWaiting = 40
const waiting: (() => void)[] = []
let running = 0

async function derive(password: string, salt: Buffer, N: number): Promise<Buffer> {
  if (waiting.length >= maxWaiting) throw new ApiError(429, 'too-many-requests', authTexts['too-many-requests'])
  if (running === atATime) await new Promise<void>((resolve) => waiting.push(resolve))
  else running++
  try {
    return await new Promise<Buffer>((resolve, reject) => {
      const options: ScryptOptions = { N, r: 8, p: 1, maxmem: 256 * N * 8 }
      scrypt(password.normalize('NFC'), salt, 32, options, (error, key) => (error ? reject(error) : resolve(key)))
    })
  } finally {
    const next = waiting.shift()
    if (next) next()
    else running--
  }
}

/** What is stored in place of a password. */
export async function hashPassword(password: string): Promise<string> {
  const salt = randomBytes(16)
  return [scryptCost, salt.toString('base64'), (await derive(password, salt, scryptCost)).toString('base64')].join('$')
}

export async function isPassword(password: string, hash: string): Promise<boolean> {
  const [N, salt, key] = hash.split('$')
  return timingSafeEqual(Buffer.from(key, 'base64'), await derive(password, Buffer.from(salt, 'base64'), Number(N)))
}

export const newSecret = () => randomBytes(32).toString('base64url')

/** Secrets are stored as hashes, so that a stolen database signs nobody in. */
export const sha256 = (text: string) => createHash('sha256').update(text).digest('hex')
