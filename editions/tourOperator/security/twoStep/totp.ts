// Time-based one-time codes (RFC 6238) with the settings that every authenticator app assumes.

const stepSeconds = 30
const codeDigits = 6
const base32 = 'ABCDEFGHIJKLMNOPQRSTUVWXYZ234567'
/** Without I, O, 0 and 1, which are mixed up on paper. */
const recoveryLetters = 'ABCDEFGHJKLMNPQRSTUVWXYZ23456789'

/** Both alphabets have 32 letters, so every letter is as likely as any other. */
const randomText = (alphabet: string, length: number) =>
  Array.from(crypto.getRandomValues(new Uint8Array(length)), (byte) => alphabet[byte % alphabet.length]).join('')

/** 160 bits, the length that RFC 4226 recommends. */
export const newTotpSecret = (): string => randomText(base32, 32)

export const newRecoveryCode = (): string => [4, 4, 4].map((length) => randomText(recoveryLetters, length)).join('-')

/** The text whose digest is stored for a recovery code, also when it is typed without its hyphens. */
export const recoveryText = (code: string): string =>
  `rc|${code
    .toUpperCase()
    .replace(/[^A-Z\d]/g, '')
    .replace(/(.{4})(?=.)/g, '$1-')}`

/** What an authenticator app reads from the QR code. */
export const totpKeyUri = (account: string, secret: string): string =>
  `otpauth://totp/Caravo:${encodeURIComponent(account)}?secret=${secret}&issuer=Caravo`

/** Empty for a secret that is no base32 text. */
function secretBytes(secret: string): Uint8Array<ArrayBuffer> {
  const values = Array.from(secret.toUpperCase().replace(/[\s=]/g, ''), (letter) => base32.indexOf(letter))
  const bits = values.includes(-1) ? '' : values.map((value) => value.toString(2).padStart(5, '0')).join('')
  return Uint8Array.from(bits.match(/.{8}/g) ?? [], (byte) => Number.parseInt(byte, 2))
}

/** The code at a time in milliseconds; none for a missing or damaged secret. */
export async function totpCode(secret: string, time: number): Promise<string | undefined> {
  const bytes = secretBytes(secret)
  if (bytes.length === 0) return undefined
  const key = await crypto.subtle.importKey('raw', bytes, { name: 'HMAC', hash: 'SHA-1' }, false, ['sign'])
  const counter = new DataView(new ArrayBuffer(8))
  counter.setBigUint64(0, BigInt(Math.floor(time / 1000 / stepSeconds)))
  const digest = new DataView(await crypto.subtle.sign('HMAC', key, counter))
  const number = digest.getUint32(digest.getUint8(19) & 0x0f) & 0x7fff_ffff
  return String(number % 10 ** codeDigits).padStart(codeDigits, '0')
}

/** The codes before and after the present one count too: a phone's clock is never quite the computer's. */
export async function verifyTotpCode(secret: string, code: string, now = Date.now()): Promise<boolean> {
  const codes = await Promise.all([-1, 0, 1].map((steps) => totpCode(secret, now + steps * stepSeconds * 1000)))
  return codes.includes(code.trim())
}
