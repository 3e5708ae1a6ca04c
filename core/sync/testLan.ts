import { type LanClient, notJoined } from './lanClient.ts'

const nothing = async () => undefined

/** Wi-Fi sync as it is where there is none. */
export const lanOff: LanClient = {
  available: false,
  role: 'off',
  linked: undefined,
  wasRemoved: false,
  isForgotten: false,
  pairedHub: undefined,
  hubInfo: undefined,
  connected: undefined,
  listen: () => () => undefined,
  listenToHub: () => () => undefined,
  restartHubOnLaunch: nothing,
  flushHub: async () => 0,
  stopLanSync: nothing,
  leaveMainDevice: async () => false,
  resolveEndpoint: nothing,
  forwardPrint: async () => notJoined,
}
