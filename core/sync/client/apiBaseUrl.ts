/** Where the page was served from; the shop's own server answers there under `api/`. */
const pageAddress = () => globalThis.location?.href ?? ''

/** The address of the server's API: the typed one, or without one that of the server which serves the page. */
export function apiBaseUrl(typed: string, page = pageAddress()): string {
  const address = typed.trim()
  return address ? withApiPath(address) : (URL.parse('api/', page)?.href ?? '')
}

/** Whether the server runs on this computer. */
export const isOnThisComputer = (baseUrl: string): boolean =>
  ['localhost', '127.0.0.1'].includes(URL.parse(baseUrl)?.hostname ?? '')

/** Login tokens are sent to this address, so it gets https unless the user typed `http:`. */
function withApiPath(address: string): string {
  const url = URL.parse(/^[a-z][a-z\d+.-]*:\/\//i.test(address) ? address : `https://${address}`)
  if (!url) return address
  const path = url.pathname.replace(/\/*$/, '/')
  return `${url.origin}${path.endsWith('/api/') ? path : `${path}api/`}`
}
