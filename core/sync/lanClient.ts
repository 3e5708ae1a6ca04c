/** This device's part in the shop's Wi-Fi sync: none, the Main device, or joined to it. */
export type LanRole = 'off' | 'hub' | 'client'

/** A Main device as found on the network or as paired. */
export interface LanHubRecord {
  hubId: string
  name: string
  host: string
  port: number
  /** the account's e-mail, masked */
  email: string
  uidHash: string
}

export interface HubDevice {
  token: string
  name: string
  ip: string
  lastSeen: number
}

/** The Main device's own link to the internet server. */
export interface HubCloudStatus {
  online: boolean
  /** batches that still have to reach the internet server */
  waiting: number
  lastOkAt: number
  error: string
}

export interface HubInfo {
  hubId: string
  localToken: string
  /** where the page on the same computer reaches it */
  host: string
  port: number
  ips: string[]
  records: number
  devices: HubDevice[]
  cloud: HubCloudStatus
}

/** Where the calls of a sync run go when they go to a Main device. */
export interface LanEndpoint {
  /** ends in `/api/` */
  baseUrl: string
  token: string
  hubId: string
  isThisDevice: boolean
}

/** What the shop needs of Wi-Fi sync. */
export interface LanClient {
  readonly role: LanRole
  readonly pairedHub: LanHubRecord | undefined
  /** of the Main device that runs here */
  readonly hubInfo: HubInfo | undefined
  /** on a joined device: whether the Main device answered last time; none before the first try */
  readonly connected: boolean | undefined
  /** tells after each change of the above; gives the way to stop listening */
  listen(listener: () => void): () => void
  /** tells when another device has changed something on the Main device that runs here */
  listenToHub(listener: () => void): () => void
  restartHubOnLaunch(): Promise<void>
  stopLanSync(): Promise<void>
  /** forgets the pairing, after the Main device has */
  leaveMainDevice(): Promise<void>
  resolveEndpoint(): Promise<LanEndpoint | undefined>
}

const nothing = async () => undefined

/** Wi-Fi sync as it is where there is none. */
export const lanOff: LanClient = {
  role: 'off',
  pairedHub: undefined,
  hubInfo: undefined,
  connected: undefined,
  listen: () => () => undefined,
  listenToHub: () => () => undefined,
  restartHubOnLaunch: nothing,
  stopLanSync: nothing,
  leaveMainDevice: nothing,
  resolveEndpoint: nothing,
}
