import { randomBytes } from 'node:crypto'
import { createSocket, type Socket } from 'node:dgram'
import { lookup } from 'node:dns/promises'
import { once } from 'node:events'
import { get, type IncomingMessage } from 'node:http'
import { setTimeout } from 'node:timers/promises'
import { parseMap } from '#core/database/field.ts'
import { errorText } from '#core/formats/texts.ts'
import type { LanHubRecord } from '#core/sync/lanClient.ts'
import { readHubRecord } from '#core/sync/lanProtocol.ts'
import { appName } from './hubApi.ts'
import { proofOf } from './pairedDevices.ts'
import { type LocalAddress, localIps, type WifiSettings } from './wifiSettings.ts'

/*
 * How a device finds a Main device: by a UDP broadcast and, where the network blocks that, by asking each address over
 * HTTP. Nothing here fails; whatever goes wrong counts as no Main device at that place.
 */

const questionPrefix = 'POSLAN?'
const answerPrefix = 'POSLAN!'
const maxPingLength = 65_536
const parallelProbes = 64
/** Anybody on the Wi-Fi can answer a search, and every answer becomes a card on the screen. */
const maxAnswers = 20
const maxAnswerBytes = 2048

/** Answers searches until the returned function is called. Without it a hub can still be found, only more slowly. */
export async function answerSearches(settings: WifiSettings, pingInfo: () => object): Promise<() => Promise<void>> {
  const socket = createSocket({ type: 'udp4', reuseAddr: true })
  socket.on('message', (message, { address, port }) => {
    if (String(message).startsWith(questionPrefix))
      send(socket, answerPrefix + JSON.stringify(pingInfo()), address, port)
  })
  try {
    await once(socket.bind(settings.searchPort, settings.listenAddress), 'listening')
  } catch (error) {
    console.warn(`LAN hub: UDP discovery not available: ${errorText(error)}`)
  }
  socket.on('error', (error) => console.warn(`LAN hub UDP: ${error.message}`))
  return () => new Promise((resolve) => socket.close(resolve))
}

function send(socket: Socket, text: string, address: string, port: number): void {
  try {
    socket.send(text, port, address, () => {})
  } catch {
    // A forged datagram can name port 0 as its sender, which `send` refuses at once.
  }
}

/** The Main devices on the network, each once. `timeout` limits the broadcast part. */
export async function discover(settings: WifiSettings, timeout = 3000): Promise<LanHubRecord[]> {
  const { byDatagram, byProbe } = searchTargets(settings, localIps())
  const found = await askByDatagram(settings, byDatagram, Math.max(1500, Math.min(timeout, 4000)))
  if (found.size > 0) return [...found.values()]
  for (let first = 0; first < byProbe.length; first += parallelProbes) {
    const probes = byProbe.slice(first, first + parallelProbes).map((host) => probe(host, settings.port, 1200))
    for (const hub of await Promise.all(probes)) if (hub) found.set(hub.hubId, hub)
  }
  return [...found.values()]
}

/** Whom a search asks. For the probes each of the first three networks counts as a /24, whatever its size. */
export function searchTargets({ searchAddresses }: WifiSettings, own: LocalAddress[]) {
  if (searchAddresses) return { byDatagram: searchAddresses, byProbe: searchAddresses }
  const neighbours = ({ address }: LocalAddress) =>
    Array.from({ length: 254 }, (_, index) => address.replace(/\d+$/, String(index + 1))).filter(
      (host) => host !== address,
    )
  return {
    byDatagram: [...new Set(['255.255.255.255', ...own.map(broadcastAddr)])],
    byProbe: [...new Set(own.slice(0, 3).flatMap(neighbours))],
  }
}

function broadcastAddr({ address, netmask }: LocalAddress): string {
  const mask = (netmask || '255.255.255.0').split('.').map(Number)
  return address
    .split('.')
    .map((octet, index) => Number(octet) | (~mask[index] & 255))
    .join('.')
}

/** Asks up to three times, because Wi-Fi loses broadcasts easily. */
async function askByDatagram({ listenAddress, searchPort }: WifiSettings, targets: string[], limit: number) {
  const found = new Map<string, LanHubRecord>()
  const socket = createSocket('udp4').on('error', () => {})
  socket.on('message', (message, { address }) => {
    if (found.size >= maxAnswers || message.length > maxAnswerBytes) return
    const text = String(message)
    const hub = text.startsWith(answerPrefix) && readPing(text.slice(answerPrefix.length), { host: address })
    if (hub) found.set(hub.hubId, hub)
  })
  const signal = AbortSignal.timeout(limit)
  try {
    await once(socket.bind(0, listenAddress), 'listening')
    socket.setBroadcast(true)
    for (let burst = 1; ; burst++) {
      for (const target of targets) send(socket, `${questionPrefix}{"v":1}`, target, searchPort)
      if (burst === 3 || found.size > 0) break
      await setTimeout(500, undefined, { signal })
    }
    await setTimeout(found.size > 0 ? 200 : 600, undefined, { signal })
  } catch {
    // No socket, or the time is up: what has been found so far is the result.
  }
  socket.close()
  return found
}

/** The Main device at this address, if there is one. To a device that has joined it, it proves that it knows its token. */
export async function probe(host: string, port: number, timeout = 2500, token = ''): Promise<LanHubRecord | undefined> {
  // Node would take these for "localhost" and port 80.
  if (!host || !port) return undefined
  try {
    const { address } = await lookup(host, 4)
    const question = token && `${randomBytes(16).toString('hex')}@${address}`
    const path = `/api/?action=ping${question && `&question=${question}`}`
    const request = get({ host: address, port, path, agent: false, signal: AbortSignal.timeout(timeout) })
    const [response] = (await once(
      request.on('error', () => {}),
      'response',
    )) as [IncomingMessage]
    let text = ''
    for await (const part of response.setEncoding('utf8')) {
      text += part
      if (text.length > maxPingLength) return undefined
    }
    const hub = response.statusCode === 200 ? readPing(text, { host, port }) : undefined
    const { proofs } = parseMap(text)
    if (hub && token && Array.isArray(proofs)) hub.proof = proofs.includes(proofOf(token, question)) ? 'right' : 'wrong'
    return hub
  } catch {
    return undefined
  }
}

function readPing(json: string, place: { host: string; port?: number }): LanHubRecord | undefined {
  const ping = parseMap(json)
  if (ping.app !== appName || !ping.hubId) return undefined
  return readHubRecord({ ...ping, name: ping.name || undefined, ...place, proof: undefined })
}
