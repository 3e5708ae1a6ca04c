import { execFile } from 'node:child_process'
import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { promisify } from 'node:util'

/** What asks the system for the number of the computer's main board. */
const boardCommands: Partial<Record<NodeJS.Platform, string>> = {
  win32: 'reg query HKLM\\SYSTEM\\HardwareConfig /v LastConfig',
  darwin: 'ioreg -rd1 -c IOPlatformExpertDevice',
}
const boardNumber = /[\dA-F]{8}(-[\dA-F]{4}){3}-[\dA-F]{12}/i
/** Makers of cheap boards leave the same number in all of them. */
const isShared = (number: string) => /^(0+|F+|03000200040005000006000700080009)$/i.test(number.replaceAll('-', ''))

/**
 * Marks of this computer's parts, with blanks between them, by which a copy of its disk in another one is noticed. Empty
 * where the system tells nothing.
 */
export async function computerMarks(): Promise<string> {
  if (process.platform === 'linux') return networkCards().join(' ')
  const [command, ...words] = boardCommands[process.platform]?.split(' ') ?? []
  const { stdout } = await promisify(execFile)(command, words, { windowsHide: true, timeout: 5000 }).catch(() => ({
    stdout: '',
  }))
  const number = boardNumber.exec(stdout)?.[0] ?? ''
  return isShared(number) ? '' : number
}

/** Only the administrator may read the board's number there. A card's own address says as much, one made up by software nothing. */
export function networkCards(system = '/sys/class'): string[] {
  const addressesIn = (kind: string, file: string) => {
    const folder = join(system, kind)
    const parts = existsSync(folder) ? readdirSync(folder).map((name) => join(folder, name)) : []
    return parts
      .filter((part) => existsSync(join(part, 'device')) && !existsSync(join(part, 'phy80211')))
      .map((part) => readFileSync(join(part, file), 'utf8').trim())
  }
  const all = [...addressesIn('net', 'address'), ...addressesIn('ieee80211', 'macaddress')]
  return all.filter((address) => /^[\da-f][048c]:/.test(address)).sort()
}
