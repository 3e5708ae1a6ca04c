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
  /** whether it knows this device's token; not every Main device can say */
  proof?: string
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
  /** too many wrong ones were tried */
  needsNewPin: boolean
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
  /** Aborts when the Main device is found to be gone. After a power cut it closes no connection, so requests would hang. */
  lost?: AbortSignal
}

/** What the shop needs of Wi-Fi sync. */
export interface LanClient {
  /** false in a plain browser, which has no desktop program behind it */
  readonly available: boolean
  readonly role: LanRole
  readonly pairedHub: LanHubRecord | undefined
  /** of the Main device that runs here */
  readonly hubInfo: HubInfo | undefined
  /** on a joined device: whether the Main device answered last time; none before the first try */
  readonly connected: boolean | undefined
  /** for status chips: whether the own Main device runs or the joined one answers; undefined without Wi-Fi sync */
  readonly linked: boolean | undefined
  /** the Main device has removed this one, and the user has not yet decided how to go on */
  readonly wasRemoved: boolean
  /** a Main device of this account is on the Wi-Fi, but this device is not joined to it: a new one, or put back to an old copy */
  readonly isForgotten: boolean
  /** tells after each change of the above; gives the way to stop listening */
  listen(listener: () => void): () => void
  /** tells when data has changed on the Main device, and when a joined one goes away or comes back */
  listenToHub(listener: () => void): () => void
  restartHubOnLaunch(): Promise<void>
  /** before a stop: the own Main device sends what it can to the internet server; returns how many batches are left */
  flushHub(): Promise<number>
  stopLanSync(): Promise<void>
  /** forgets the pairing, after the Main device has; one that has taken its place since stays, which it tells */
  leaveMainDevice(refusedToken?: string): Promise<boolean>
  resolveEndpoint(): Promise<LanEndpoint | undefined>
  /** asks the joined Main device to print; returns why it did not */
  forwardPrint(job: object): Promise<string | undefined>
}

export const notJoined = 'Ye device kisi Main device (PC) se jura nahi.'
