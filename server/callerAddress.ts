import type { IncomingMessage } from 'node:http'
import { isIP } from 'node:net'

/** Where a request comes from: a proxy adds the address that it saw itself at the end. */
export function callerAddress({ headers, socket }: IncomingMessage, behindProxy: boolean): string {
  const forwarded = behindProxy ? String(headers['x-forwarded-for'] ?? '').split(',') : []
  return networkOf(forwarded.pop()?.trim() || (socket.remoteAddress ?? ''))
}

/** One line has one IPv4 address, but any number of IPv6 addresses, which share their first half. */
function networkOf(address: string): string {
  if (isIP(address) !== 6 || /^::ffff:/i.test(address)) return address
  const [start, end = []] = address
    .split('%')[0]
    .split('::')
    .map((part) => part.split(':').filter(Boolean))
  const groups = [...start, ...Array(8 - start.length - end.length).fill('0')]
  return groups
    .slice(0, 4)
    .map((group) => Number.parseInt(group, 16).toString(16))
    .join(':')
}
