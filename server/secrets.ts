import { createHash, randomBytes, type ScryptOptions, scrypt, timingSafeEqual } from 'node:crypto'
import { authTexts } from '#core/account/authErrorText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { ApiError } from '#core/sync/client/ApiError.ts'

const scryptCost = 2 ** 15

/** Node has four threads for this and for reading files: a rush of sign-ups must leave some to the page. */
const atATime = 2
/** A shop's twenty devices may all sign in at once, after a power cut. */
const maxOfOne = 40
const maxInAll = 1000
/** by the address that they come from; the one that is served next stands first */
const waiting = new Map<string, (() => void)[]>()
let running = 0

/** Waits for its turn. Addresses take turns, so who sends fifty holds up the others by one at a time. */
async function turnOf(caller: string): Promise<void> {
  if (running < atATime) return void running++
  const own = waiting.get(caller) ?? []
  const inAll = sumOf([...waiting.values()], ({ length }) => length)
  if (own.length >= maxOfOne || inAll >= maxInAll)
    throw new ApiError(429, 'too-many-requests', authTexts['too-many-requests'])
  waiting.set(caller, own)
  await new Promise<void>((resolve) => own.push(resolve))
}

function endTurn(): void {
  const [next] = waiting
  if (!next) return void running--
  const [caller, own] = next
  waiting.delete(caller)
  own.shift()!()
  if (own.length > 0) waiting.set(caller, own)
}

async function derive(password: string, salt: Buffer, N: number, caller: string): Promise<Buffer> {
  await turnOf(caller)
  try {
    return await new Promise<Buffer>((resolve, reject) => {
      const options: ScryptOptions = { N, r: 8, p: 1, maxmem: 256 * N * 8 }
      scrypt(password.normalize('NFC'), salt, 32, options, (error, key) => (error ? reject(error) : resolve(key)))
    })
  } finally {
    endTurn()
  }
}

/** What is stored in place of a password. */
export async function hashPassword(password: string, caller = ''): Promise<string> {
  const salt = randomBytes(16)
  return [
    scryptCost,
    salt.toString('base64'),
    (await derive(password, salt, scryptCost, caller)).toString('base64'),
  ].join('$')
}

export async function isPassword(password: string, hash: string, caller = ''): Promise<boolean> {
  const [N, salt, key] = hash.split('$')
  const given = await derive(password, Buffer.from(salt, 'base64'), Number(N), caller)
  return timingSafeEqual(Buffer.from(key, 'base64'), given)
}

export const newSecret = () => randomBytes(32).toString('base64url')

/** Secrets are stored as hashes, so that a stolen database signs nobody in. */
export const sha256 = (text: string) => createHash('sha256').update(text).digest('hex')
