import type { ProgramOperations } from '#core/sync/HostOperations.ts'

type Value = string | number | null

/** What the host puts into the page's global scope for `pageSide`. */
interface HostScope {
  callTallivo?: (call: string) => void
  answerTallivo?: (id: number, failure: string | null, value: Value) => void
  posLan?: ProgramOperations & { available: true }
}

/**
 * The page's end of the bridge. It runs in the window before the page's own scripts and is sent there as text, so it can
 * use nothing that stands outside of it.
 */
export function pageSide(origin: string): void {
  const scope = globalThis as HostScope
  const send = scope.callTallivo
  delete scope.callTallivo
  if (!send || location.origin !== origin || self !== top) return

  const waiting = new Map<number, { resolve: (value: never) => void; reject: (error: Error) => void }>()
  let calls = 0
  const call = <T extends Value>(name: string, ...args: Value[]) =>
    new Promise<T>((resolve, reject) => {
      calls++
      waiting.set(calls, { resolve, reject })
      send(JSON.stringify({ id: calls, name, args }))
    })
  const answer = (id: number, failure: string | null, value: Value) => {
    const caller = waiting.get(id)
    waiting.delete(id)
    if (failure === null) caller?.resolve(value as never)
    else caller?.reject(new Error(failure))
  }
  Object.defineProperty(scope, 'answerTallivo', { value: answer })

  const posLan = {
    available: true,
    startHub: (configuration: string) => call<string>('startHub', String(configuration)),
    stopHub: () => call<null>('stopHub'),
    flushHub: () => call<number>('flushHub'),
    hubInfo: () => call<string | null>('hubInfo'),
    removeDevice: (token: string) => call<null>('removeDevice', String(token)),
    update: (configuration: string) => call<null>('update', String(configuration)),
    changeCounter: () => call<number>('changeCounter'),
    discover: (timeout: number) => call<string>('discover', Number(timeout)),
    probe: (host: string, port: number, token?: string) =>
      call<string | null>('probe', String(host), Number(port), String(token ?? '')),
    copies: (shop: string) => call<string>('copies', String(shop)),
    keepCopiesIn: (place: string) => call<string | null>('keepCopiesIn', String(place)),
    copyAddress: (shop: string, name: string) => call<string>('copyAddress', String(shop), String(name)),
    removeCopy: (shop: string, name: string) => call<null>('removeCopy', String(shop), String(name)),
    computer: () => call<string>('computer'),
  } as const
  Object.defineProperty(scope, 'posLan', { value: Object.freeze(posLan) })

  // What belongs into another program leaves here, before a window opens for it. The host stops what gets past this.
  const addressOutside = (address: string | URL) => {
    const url = URL.parse(address, location.href)
    return url && url.origin !== origin && /^(https?|mailto|tel|whatsapp):$/.test(url.protocol) ? url.href : null
  }
  const openWindow = window.open.bind(window)
  window.open = (url = '', target, features) => {
    const outside = addressOutside(url)
    // without features a window would have the tabs and the address bar of a browser
    if (!outside) return openWindow(url, target, features || 'popup')
    call('openOutside', outside)
    return null
  }
  const followOutside = (event: MouseEvent) => {
    const link = event.target instanceof Element ? event.target.closest('a') : null
    const outside = link?.href && addressOutside(link.href)
    if (!outside || event.defaultPrevented) return
    event.preventDefault()
    call('openOutside', outside)
  }
  window.addEventListener('click', followOutside)
  // the wheel opens a link as well, the right button does not
  window.addEventListener('auxclick', (event) => event.button === 1 && followOutside(event))

  // The window's own keys; the browser acts on them, the page never hears of them.
  const isWindowKey = (event: KeyboardEvent) =>
    event.key === 'F5' || event.key === 'F11' || (event.ctrlKey && event.shiftKey && event.key.toLowerCase() === 'i')
  window.addEventListener('keydown', (event) => isWindowKey(event) && event.stopImmediatePropagation(), true)

  // Keys that would show a browser instead of the shop, or close it in the middle of a sale.
  const browserKeys = ['n', 't', 'w', 'o', 's', 'u', 'j', 'h', 'p']
  window.addEventListener('keydown', (event) => {
    if ((event.ctrlKey || event.metaKey) && browserKeys.includes(event.key.toLowerCase())) event.preventDefault()
  })
}
