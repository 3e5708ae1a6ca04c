import type { ShopController } from '../../shop/ShopController.ts'
import { ApiError } from '../client/ApiError.ts'
import { serverWaitMilliseconds } from '../protocol.ts'

/**
 * Keeps a request open at a server or Main device that answers when something has changed there. `ask` gives its change
 * counter, or undefined when there is no answer; `rest` then lets some time pass.
 */
export async function watchChanges(
  ask: (seen: unknown) => Promise<unknown>,
  rest: () => Promise<void>,
  onNews: () => void,
  signal: AbortSignal,
): Promise<void> {
  let seen: unknown
  while (!signal.aborted) {
    const counter = await ask(seen)
    if (counter !== seen && !signal.aborted) onNews()
    seen = counter
    if (counter === undefined) await rest()
  }
}

const restMilliseconds = 5_000

/** Calls `onNews` as soon as another device has changed something at the internet server, while this one works with it. */
export function watchServer(shop: ShopController, onNews: () => void): void {
  /** the server that is too old to answer */
  let older = ''
  async function ask(seen: unknown): Promise<unknown> {
    const { account, prefs, sync } = shop
    const isShared = account.hasEmailLogin && account.isVerified && !account.isOnOwnServer
    const isInUse = sync.target === 'cloud' && sync.firstRunDone && !globalThis.document?.hidden
    if (!isShared || !isInUse || older === prefs.serverUrl) return undefined
    const options = { body: { seen }, timeout: serverWaitMilliseconds + 10_000 }
    return shop.server('wait', options).then(
      ({ counter }) => counter,
      (error) => {
        if (error instanceof ApiError && error.isUnknownAction) older = prefs.serverUrl
      },
    )
  }
  const rest = () => new Promise<void>((resolve) => setTimeout(resolve, restMilliseconds))
  void watchChanges(ask, rest, onNews, shop.alive)
}
