import { flag, integer, isMap, listOf, optional, readFields, shape, text } from '../database/field.ts'
import type { HubInfo, LanHubRecord } from './lanClient.ts'

/*
 * What the page and the desktop program agree on about a Main device, beside the sync actions of `protocol.ts`.
 */

/** HTTP and UDP, unless the settings name other ports. */
export const hubPort = 47300
export const searchPort = 47301

/** How long a Main device holds a `wait` request open when nothing changes. */
export const waitMilliseconds = 5000

/** Tells the Main devices of one account from others without showing the account's id (32-bit FNV-1a). */
export function uidFingerprint(accountId: string): string {
  let hash = 0x811c9dc5
  for (const byte of new TextEncoder().encode(`poslan:${accountId}`)) hash = Math.imul(hash ^ byte, 0x01000193)
  return (hash >>> 0).toString(16).padStart(8, '0')
}

const hubRecord = {
  hubId: text(),
  name: text('Main device'),
  host: text(),
  port: integer(hubPort),
  email: text(),
  uidHash: text(),
  proof: optional(text()),
}

const hubInfo = {
  hubId: text(),
  localToken: text(),
  host: text('127.0.0.1'),
  port: integer(hubPort),
  ips: { read: (value: unknown) => (Array.isArray(value) ? value.map(String) : []) },
  records: integer(),
  needsNewPin: flag(),
  devices: listOf({ token: text(), name: text(), ip: text(), lastSeen: integer() }),
  cloud: shape({
    online: { read: (value: unknown) => value === true },
    waiting: integer(),
    lastOkAt: integer(),
    error: text(),
  }),
}

/** A Main device that was found or paired; none where the value does not say which and where it is. */
export function readHubRecord(value: unknown): LanHubRecord | undefined {
  if (!isMap(value) || typeof value.hubId !== 'string' || typeof value.host !== 'string') return undefined
  return readFields(hubRecord, value)
}

export function readHubInfo(value: unknown): HubInfo | undefined {
  return isMap(value) ? readFields(hubInfo, value) : undefined
}
