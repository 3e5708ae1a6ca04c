import type { HubStore } from '../store/HubStore.ts'
import { newToken } from '../store/openHubDatabase.ts'

interface PairedDevice {
  token: string
  name: string
  ip: string
  last_seen: number
}

/** Devices ask every few seconds; their last contact is written down less often. */
const contactStep = 10_000

/** The caller's name, or nothing when the token is not one of ours. */
export function checkToken(store: HubStore, token: string, address: string): string | undefined {
  if (!token) return undefined
  if (token === store.localToken) return 'this device'
  const device = store.database.all<PairedDevice>('SELECT name, ip FROM devices WHERE token = ?', token)[0]
  if (device) noteContact(store, token, address || device.ip)
  return device?.name
}

function noteContact({ database, now }: HubStore, token: string, ip: string): void {
  try {
    database.all(
      'UPDATE devices SET last_seen = ?, ip = ? WHERE token = ? AND (last_seen < ? OR ip <> ?)',
      now(),
      ip,
      token,
      now() - contactStep,
      ip,
    )
  } catch (error) {
    // A full disk must not keep the devices from reading.
    console.warn(`LAN hub: contact not noted: ${(error as Error).message}`)
  }
}

/** Gives the new device its token. One that pairs again replaces its earlier pairing. */
export function addDevice(store: HubStore, name: string, installId: string, address: string): string {
  const token = newToken()
  const now = store.now()
  store.tx(() => {
    if (installId) store.database.all('DELETE FROM devices WHERE install_id = ?', installId)
    store.database.all(
      'INSERT INTO devices (token, name, install_id, ip, created_at, last_seen) VALUES (?, ?, ?, ?, ?, ?)',
      token,
      name || 'Device',
      installId,
      address,
      now,
      now,
    )
  })
  return token
}

/** Those heard of last come first. */
export const pairedDevices = ({ database }: HubStore): PairedDevice[] =>
  database.all<PairedDevice>('SELECT token, name, ip, last_seen FROM devices ORDER BY last_seen DESC')

export function removeDevice({ database }: HubStore, token: string): void {
  database.all('DELETE FROM devices WHERE token = ?', token)
}
