import { createHash, randomBytes } from 'node:crypto'

export const newSecret = () => randomBytes(32).toString('base64url')

/** Of a secret only this is stored: whoever reads the database cannot sign in with it. */
export const sha256 = (text: string) => createHash('sha256').update(text).digest('hex')
