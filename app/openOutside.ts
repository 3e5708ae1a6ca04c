import { spawn } from 'node:child_process'
import { randomBytes } from 'node:crypto'

/** Anything else could start a program or open a file of this computer. */
const allowed = ['http:', 'https:', 'mailto:', 'tel:', 'whatsapp:']

const openers: Partial<Record<NodeJS.Platform, string[]>> = {
  win32: ['rundll32', 'url.dll,FileProtocolHandler'],
  darwin: ['open'],
}

function startOpener(address: string, [command, ...args] = openers[process.platform] ?? ['xdg-open']): void {
  const opener = spawn(command, [...args, address], { stdio: 'ignore', detached: true })
  opener.on('error', (error) => console.error(`Could not open ${address}: ${error.message}`))
  opener.unref()
}

/** Hands an address to the system's browser, mail or phone program. Answers whether it may be opened at all. */
export function openOutside(address: string, origin = '', open = startOpener): boolean {
  const url = URL.parse(address)
  if (!url || !allowed.includes(url.protocol)) return false
  open(shortLink(url.href, origin))
  return true
}

/**
 * A Mac whose usual browser also draws our window may hand an address back to that window. It must not go round for ever,
 * so what comes back is opened once by the browser itself, with its own profile.
 */
export function openedOnce(browser: string, openOutside: (address: string) => unknown) {
  let last: string | undefined
  return {
    handOn(address: string): void {
      last = URL.parse(address)?.href
      openOutside(address)
    },
    takeBack(address: string): void {
      if (address === last) startOpener(address, [browser])
      last = undefined
    },
  }
}

/** Windows cuts an address at 2,083 characters, and a bill sent as a message would lose its total. */
const longest = process.platform === 'win32' ? 2000 : Number.POSITIVE_INFINITY
const longLinks = new Map<string, string>()

/** An address that any system hands on whole: a long one stands behind a short one of our own, for one visit. */
export function shortLink(address: string, origin: string, limit = longest): string {
  if (address.length <= limit) return address
  // a browser that keeps our page offline answers all other addresses with it
  const path = `/api/go/${randomBytes(12).toString('hex')}`
  longLinks.set(path, address)
  return origin + path
}

/** Where a short link leads, the first time that it is followed. */
export function followLink(path: string): string | undefined {
  const address = longLinks.get(path)
  longLinks.delete(path)
  return address
}
