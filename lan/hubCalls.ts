import { asMap, type DataMap } from '#core/database/field.ts'
import { errorText } from '#core/formats/texts.ts'
import type { LanEndpoint } from '#core/sync/lanClient.ts'
import { waitMilliseconds } from '#core/sync/lanProtocol.ts'
import { watchChanges } from '#core/sync/runs/watchChanges.ts'
import type { WifiClient } from './WifiClient.ts'

/*
 * The requests to a Main device that are no part of a sync run.
 */

const retryAfter = 2000

export const hubApiUrl = ({ host, port }: { host: string; port: number }) => `http://${host}:${port}/api/`

interface HubCall {
  token?: string
  body: object
  timeout: number
}

/** Fails when no JSON comes back. A refusal is an answer like any other. */
export async function postToHub(url: string, { token, body, timeout }: HubCall, send = fetch) {
  const headers = { 'Content-Type': 'application/json', Accept: 'application/json' }
  const response = await send(url, {
    method: 'POST',
    headers: token ? { ...headers, Authorization: `Bearer ${token}` } : headers,
    body: JSON.stringify(body),
    signal: AbortSignal.timeout(timeout),
  })
  const answer: DataMap = asMap(await response.json())
  const message = typeof answer.message === 'string' ? answer.message : ''
  return { ok: response.status === 200 && answer.ok === true, status: response.status, answer, message }
}

/** Returns why the Main device did not print it. */
export async function sendPrintJob({ baseUrl, token }: LanEndpoint, job: object, send?: typeof fetch) {
  try {
    const { ok, status, message } = await postToHub(
      `${baseUrl}?action=print`,
      { token, body: job, timeout: 20_000 },
      send,
    )
    return ok ? undefined : message || `Main device ne print nahi kiya (${status}).`
  } catch (error) {
    return `Main device (PC) se rabta nahi hua: ${errorText(error)}`
  }
}

/**
 * While this device is joined, keeps a request open at the Main device. Calls `onNews` at once when data changes there,
 * and when the Main device goes away or comes back.
 */
export function watchMainDevice(client: WifiClient, onNews: () => void, signal: AbortSignal): Promise<void> {
  async function ask(seen: unknown): Promise<unknown> {
    // Until a request has got through, the address may be another computer's, which must not get the token.
    const endpoint = seen === undefined ? await confirmedEndpoint(client) : client.pairedEndpoint
    return endpoint && waitForChange(endpoint, seen, client.shop.ports.fetch)
  }
  return watchChanges(ask, () => pause(client), onNews, signal)
}

const confirmedEndpoint = async (client: WifiClient) =>
  client.role === 'client' ? client.resolveEndpoint().catch(() => undefined) : undefined

/** The Main device's change counter; undefined when it does not answer or refuses. */
function waitForChange({ baseUrl, token }: LanEndpoint, seen: unknown, send?: typeof fetch): Promise<unknown> {
  const call = { token, body: { seen }, timeout: waitMilliseconds + 3000 }
  return postToHub(`${baseUrl}?action=wait`, call, send).then(
    ({ answer }) => answer.counter,
    () => undefined,
  )
}

/** Ends early when the client's state changes, for example by joining. */
async function pause(client: WifiClient): Promise<void> {
  const { promise, resolve } = Promise.withResolvers<void>()
  const timer = setTimeout(resolve, retryAfter)
  const stopListening = client.listen(resolve)
  await promise
  clearTimeout(timer)
  stopListening()
}
