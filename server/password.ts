import { randomBytes, type ScryptOptions, scrypt, timingSafeEqual } from 'node:crypto'

const work = 2 ** 15

const derive = (password: string, salt: Buffer, N: number) =>
  new Promise<Buffer>((resolve, reject) => {
    const options: ScryptOptions = { N, r: 8, p: 1, maxmem: 256 * N * 8 }
    scrypt(password.normalize('NFC'), salt, 32, options, (error, key) => (error ? reject(error) : resolve(key)))
  })

/** What is stored in place of a password. */
export async function digestPassword(password: string): Promise<string> {
  const salt = randomBytes(16)
  return [work, salt.toString('base64'), (await derive(password, salt, work)).toString('base64')].join('$')
}

export async function isPassword(password: string, digest: string): Promise<boolean> {
  const [N, salt, key] = digest.split('$')
  return timingSafeEqual(Buffer.from(key, 'base64'), await derive(password, Buffer.from(salt, 'base64'), Number(N)))
}
