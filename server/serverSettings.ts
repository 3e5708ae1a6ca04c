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

const isSwitch = (text: string) => /^[01]$/.test(text)

/** What a setting that is given has to be. */
const rules: readonly [name: string, isRight: (text: string) => boolean, rule: string][] = [
  [
    'TALLIVO_PORT',
    (text) => /^\d+$/.test(text) && Number(text) <= 65535,
    'has to be a number up to 65535, such as 8080.',
  ],
  ['TALLIVO_BEHIND_PROXY', isSwitch, 'has to be 1, or left out.'],
  ['TALLIVO_CLOSED', isSwitch, 'has to be 1, or left out.'],
  [
    'TALLIVO_ADDRESS',
    (text) => isAddress(text, /^https?:$/),
    'has to begin with https:// or http://, as in https://shop.example.',
  ],
  [
    'TALLIVO_SMTP',
    (text) => isAddress(text, /^smtps?:$/),
    'has to look like smtps://user:password@host. In the password write @ as %40, / as %2F, # as %23 and % as %25.',
  ],
]

/** Gives the settings, or one line that says what is wrong with them. Never the value: it may hold a password. */
export function readSettings(env: NodeJS.ProcessEnv): ServerSettings | string {
  const empty = names.find((name) => env[name]?.trim() === '')
  if (empty) return `${empty} is empty. Give it a value, or leave it out.`
  const broken = rules.find(([name, isRight]) => env[name] !== undefined && !isRight(env[name]))
  if (broken) return `${broken[0]} ${broken[2]}`
  const { TALLIVO_PORT: port = '8080', TALLIVO_SMTP: server, TALLIVO_MAIL_FROM: from, TALLIVO_ADDRESS: address } = env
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
