import { homedir } from 'node:os'
import { join } from 'node:path'

/** What the environment says about the server. */
export interface ServerSettings {
  port: number
  /** none: all addresses */
  listenAddress?: string
  folder: string
  behindProxy: boolean
  closed: boolean
  mail?: { server: string; from: string; address: string }
}

const names = [
  'TALLIVO_PORT',
  'TALLIVO_LISTEN',
  'TALLIVO_SERVER_FOLDER',
  'TALLIVO_BEHIND_PROXY',
  'TALLIVO_CLOSED',
  'TALLIVO_SMTP',
  'TALLIVO_MAIL_FROM',
  'TALLIVO_ADDRESS',
  'TALLIVO_PAGE',
]

/** Gives the settings, or one line that says what is wrong with them. Never the value: it may hold a password. */
export function readSettings(env: NodeJS.ProcessEnv): ServerSettings | string {
  const empty = names.find((name) => env[name]?.trim() === '')
  if (empty) return `${empty} is empty. Give it a value, or leave it out.`
  const { TALLIVO_PORT: port = '8080', TALLIVO_SMTP: server, TALLIVO_MAIL_FROM: from, TALLIVO_ADDRESS: address } = env
  if (!/^\d+$/.test(port) || Number(port) > 65535) return 'TALLIVO_PORT has to be a number up to 65535, such as 8080.'
  const unclear = ['TALLIVO_BEHIND_PROXY', 'TALLIVO_CLOSED'].find((name) => !/^[01]$/.test(env[name] ?? '0'))
  if (unclear) return `${unclear} has to be 1, or left out.`
  if (address && !isAddress(address, /^https?:$/))
    return 'TALLIVO_ADDRESS has to begin with https:// or http://, as in https://shop.example.'
  if (server && !isAddress(server, /^smtps?:$/))
    return 'TALLIVO_SMTP has to look like smtps://user:password@host. In the password write @ as %40, / as %2F, # as %23 and % as %25.'
  if (server && !(from && address)) return 'TALLIVO_SMTP also needs TALLIVO_MAIL_FROM and TALLIVO_ADDRESS.'
  return {
    port: Number(port),
    listenAddress: env.TALLIVO_LISTEN,
    folder: env.TALLIVO_SERVER_FOLDER ?? join(homedir(), 'tallivo-server'),
    behindProxy: env.TALLIVO_BEHIND_PROXY === '1',
    closed: env.TALLIVO_CLOSED === '1',
    mail: server && from && address ? { server, from, address } : undefined,
  }
}

/** An unescaped sign in a password would make the rest of it part of the host or path, which error texts name. */
function isAddress(text: string, protocol: RegExp): boolean {
  const url = URL.parse(text)
  return url !== null && protocol.test(url.protocol) && url.hostname !== '' && !/@/.test(url.pathname + url.hash)
}
