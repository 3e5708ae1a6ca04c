import { integer, isMap, listOf, readFields, shape, text } from '../core/database/field.ts'
import type { HubInfo, LanHubRecord } from '../core/sync/lanClient.ts'

/** Where a Main device listens unless it says otherwise. */
const hubPort = 47300

const hubRecord = {
  hubId: text(),
  name: text('Main device'),
  host: text(),
  port: integer(hubPort),
  email: text(),
  uidHash: text(),
}

const hubInfo = {
  hubId: text(),
  localToken: text(),
  port: integer(hubPort),
  ips: { read: (value: unknown) => (Array.isArray(value) ? value.map(String) : []) },
  records: integer(),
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
