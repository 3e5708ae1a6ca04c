import { createHmac } from 'node:crypto'
import type { HubStore } from '../store/HubStore.ts'
import { copyPairings, newToken } from '../store/openHubDatabase.ts'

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
  copyPairings(store)
  return token
}

/** Those heard of last come first. */
export const pairedDevices = ({ database }: HubStore): PairedDevice[] =>
  database.all<PairedDevice>('SELECT token, name, ip, last_seen FROM devices ORDER BY last_seen DESC')

export function removeDevice(store: HubStore, token: string): void {
  const { database, now } = store
  database.all('INSERT OR REPLACE INTO removed_devices SELECT token, ? FROM devices WHERE token = ?', now(), token)
  database.all('DELETE FROM devices WHERE token = ?', token)
  copyPairings(store)
}

/** Enough for every shop, and little enough for a ping. */
const maxProofs = 100

/**
 * Shows a device that this is the Main device it has joined, without saying the token: anybody on the Wi-Fi could answer
 * under its name while it is off. A removed device is to hear of that, so its token counts as well.
 */
export const proofs = ({ database }: HubStore, question: string): string[] =>
  database
    .all<{ token: string }>(
      `SELECT token FROM (SELECT token, last_seen AS at FROM devices UNION ALL SELECT token, at FROM removed_devices)
        ORDER BY at DESC LIMIT ?`,
      maxProofs,
    )
    .map(({ token }) => proofOf(token, question))

/**
 * A question names the address that was asked, or a false device could pass it on to the real one and answer with its
 * proof.
 */
export const isAskedOf = (address: string, question: string): boolean => question.endsWith(`@${address}`)

export const proofOf = (token: string, question: string): string =>
  createHmac('sha256', token).update(question).digest('hex')
