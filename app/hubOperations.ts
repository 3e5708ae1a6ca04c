import type { HostOperations } from '../core/sync/HostOperations.ts'

/** This program cannot be a shop's Main device yet: it says so, and finds none. */
export const hubOperations: HostOperations = {
  startHub: async () => JSON.stringify({ ok: false, message: 'WiFi sync is version mein abhi nahi hai.' }),
  stopHub: async () => null,
  hubInfo: async () => null,
  removeDevice: async () => null,
  update: async () => null,
  changeCounter: async () => 0,
  discover: async () => '[]',
  probe: async () => null,
}
