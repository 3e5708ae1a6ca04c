import type { LanClient } from '../core/shop/lanClient.ts'

const nothingToHear = () => () => {}

/** A device on its own: no Main device, and none that it has joined. */
export const lanOff: LanClient = {
  role: 'off',
  pairedHub: undefined,
  hubInfo: undefined,
  connected: undefined,
  listen: nothingToHear,
  listenToHub: nothingToHear,
  restartHubOnLaunch: async () => {},
  stopLanSync: async () => {},
  leaveMainDevice: async () => {},
  resolveEndpoint: async () => undefined,
}
