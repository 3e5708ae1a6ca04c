import { type NetworkInterfaceInfo, networkInterfaces } from 'node:os'
import { hubPort, searchPort } from '#core/sync/lanProtocol.ts'

/** Where a Main device listens, and whom a search for one may ask. */
export interface WifiSettings {
  /** HTTP; 0 takes any free port */
  port: number
  /** UDP */
  searchPort: number
  /** undefined: all addresses of this computer */
  listenAddress?: string
  /** A search asks these addresses and nobody else. Undefined: it broadcasts, and then asks the local networks. */
  searchAddresses?: string[]
}

/** Naming a listening address also confines the search, to that address unless others are named. */
export function wifiSettings(env: NodeJS.ProcessEnv): WifiSettings {
  const listenAddress = env.TALLIVO_WIFI_LISTEN || undefined
  const searched = env.TALLIVO_WIFI_SEARCH || listenAddress
  return {
    port: Number(env.TALLIVO_WIFI_PORT || hubPort),
    searchPort: Number(env.TALLIVO_WIFI_SEARCH_PORT || searchPort),
    listenAddress,
    searchAddresses: searched
      ?.split(',')
      .map((address) => address.trim())
      .filter(Boolean),
  }
}

export type LocalAddress = Pick<NetworkInterfaceInfo, 'address' | 'netmask'>

const likeliestFirst = ['192.168.', '10.', '172.', '']

/** This computer's IPv4 addresses in networks, those that look like a shop's Wi-Fi first. */
export function localIps(interfaces = networkInterfaces()): LocalAddress[] {
  const rank = ({ address }: LocalAddress) => likeliestFirst.findIndex((start) => address.startsWith(start))
  return Object.values(interfaces)
    .flatMap((addresses) => addresses ?? [])
    .filter(({ family, internal, address }) => family === 'IPv4' && !internal && !address.startsWith('169.254.'))
    .sort((a, b) => rank(a) - rank(b))
}
