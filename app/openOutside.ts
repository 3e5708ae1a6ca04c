import { spawn } from 'node:child_process'

/** Anything else could start a program or open a file of this computer. */
const allowed = ['http:', 'https:', 'mailto:', 'tel:', 'whatsapp:']

const openers: Partial<Record<NodeJS.Platform, string[]>> = {
  win32: ['rundll32', 'url.dll,FileProtocolHandler'],
  darwin: ['open'],
}

function startOpener(address: string): void {
  const [command, ...args] = openers[process.platform] ?? ['xdg-open']
  const opener = spawn(command, [...args, address], { stdio: 'ignore', detached: true })
  opener.on('error', (error) => console.error(`Could not open ${address}: ${error.message}`))
  opener.unref()
}

/** Hands an address to the system's browser, mail or phone program. Answers whether it may be opened at all. */
export function openOutside(address: string, open = startOpener): boolean {
  const url = URL.parse(address)
  if (!url || !allowed.includes(url.protocol)) return false
  open(url.href)
  return true
}
