import type { ShopController } from '../../shop/ShopController.ts'
import { ApiError } from '../client/ApiError.ts'
import { serverWaitMilliseconds } from '../protocol.ts'

/**
 * A counter that was away for weeks sends thousands of bills one by one. The others fetch what has come in this time
 * together, and so leave the server free to take the rest.
 */
const betweenNews = 300
const aMoment = () => new Promise<void>((resolve) => setTimeout(resolve, betweenNews))

/**
 * Keeps a request open at a server or Main device that answers when something has changed there. `ask` gives its change
 * counter, or undefined when there is no answer; `rest` then lets some time pass. A server that is too old to know the
 * request is asked only once.
 */
export async function watchChanges(
  ask: (seen: unknown) => Promise<unknown>,
  rest: () => Promise<void>,
  onNews: () => void,
  signal: AbortSignal,
): Promise<void> {
  let seen: unknown
  let isOlder = false
  while (!signal.aborted && !isOlder) {
    const counter = await ask(seen).catch((error) => {
      isOlder = error instanceof ApiError && error.isUnknownAction
    })
    const isNews = counter !== seen
    if (isNews && !signal.aborted) onNews()
    seen = counter
    if (counter === undefined) await rest()
    else if (isNews) await aMoment()
  }
}

/** A proxy on the way may be slower than the server. */
export const waitTimeout = serverWaitMilliseconds + 10_000
export const restMilliseconds = 5_000

/** Calls `onNews` as soon as another device has changed something at the internet server, while this one works with it. */
export function watchServer(shop: ShopController, onNews: () => void): void {
  async function ask(seen: unknown): Promise<unknown> {
    const { account, sync } = shop
    const isShared = account.hasEmailLogin && account.isVerified && !account.isOnOwnServer
    const isInUse = sync.target === 'cloud' && sync.firstRunDone && !globalThis.document?.hidden
    if (!isShared || !isInUse) return undefined
    return (await shop.server('wait', { body: { seen }, timeout: waitTimeout })).counter
  }
  const rest = () => new Promise<void>((resolve) => setTimeout(resolve, restMilliseconds))
  void watchChanges(ask, rest, onNews, shop.alive)
}
