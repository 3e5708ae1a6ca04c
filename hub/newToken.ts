import { randomBytes } from 'node:crypto'

/** Whoever shows one is let in. */
export const newToken = () => randomBytes(24).toString('hex')
export const newHubId = () => randomBytes(8).toString('hex')
