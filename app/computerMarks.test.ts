/*
 * Builds a made-up system folder in a temporary place and checks which of its card addresses
 * `networkCards` returns, and in what order.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { networkCards } from './computerMarks.ts'

test('on Linux the addresses burnt into network cards mark the computer, and no others', () => {
  const system = mkdtempSync(join(tmpdir(), 'cards-'))
  onTestFinished(() => rmSync(system, { recursive: true }))
  const add = (part: string, file: string, address: string, ...links: string[]) => {
    for (const link of links) mkdirSync(join(system, part, link), { recursive: true })
    mkdirSync(join(system, part), { recursive: true })
    writeFileSync(join(system, part, file), `${address}\n`)
  }
  // The loopback has no `device` entry, as nothing physical stands behind it; the same goes for
  // `docker0`.
  add('net/lo', 'address', '00:00:00:00:00:00')
  add('net/eth0', 'address', '3c:97:0e:11:22:33', 'device')
  add('net/docker0', 'address', '02:42:ac:11:00:01')
  // This one has a `device`, but its second hex digit is 6, and only 0, 4, 8 or c there passes the
  // filter.
  add('net/usb0', 'address', '96:aa:bb:cc:dd:ee', 'device')
  // A wireless card shows another address to each network, and its own here.
  add('net/wlan0', 'address', '3c:00:00:00:00:01', 'device', 'phy80211')
  add('ieee80211/phy0', 'macaddress', '10:02:b5:44:55:66', 'device')
  // Sorted as text, so the wireless card comes first although `net` is read before `ieee80211`.
  expect(networkCards(system)).toEqual(['10:02:b5:44:55:66', '3c:97:0e:11:22:33'])
})
