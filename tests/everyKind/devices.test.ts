/*
 * Sells on three devices of one simulated shop while the network fails and the Main device goes on
 * and off, then checks that each sale reached every device once. Time and network belong to
 * `World`, so nothing here waits for a real clock. Setup runs on a good line, the sales on a bad
 * one, and the last rounds on a good one again so that everything can arrive.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { wrongTallies } from '#core/database/documents/tallies.ts'
import { businessTypes } from '#core/kinds.ts'
import { findDifferences } from '../simulation/compare.ts'
import type { Device } from '../simulation/Device.ts'
import { noTroubles } from '../simulation/Network.ts'
import { World } from '../simulation/World.ts'
import { switchMainDevice } from '../simulation/wifiEvents.ts'
import { partsAstray, sampleShops } from './sampleShops.ts'

const badLine = { lostBefore: 0.1, lostAfter: 0.2, refused: 0.05, late: 0.1 }

test.each(businessTypes)(
  '%s: sales on the Main device, on its Wi-Fi and far away reach everybody once',
  async (kind) => {
    vi.spyOn(console, 'warn').mockReturnValue()
    const { fill, sell, sales } = sampleShops[kind]
    const world = new World(businessTypes.indexOf(kind))
    onTestFinished(() => world.close())
    const sync = async (rounds: number) => {
      for (let round = 0; round < rounds; round++) {
        world.time += 60_000
        await world.syncAll()
      }
    }
    // The work moves on only as the world takes its turns, so both are awaited together. Awaiting
    // `work` as well passes on its failure.
    const done = (work: Promise<unknown>) => Promise.all([work, world.turns.until(work)])
    let sold = 0
    const sellWithDoublePress = async ({ shop }: Device) => {
      const key = `sale${++sold}`
      // Both presses carry the same key, and `sold` rises by one. Three rounds on three devices
      // give 9 sales from 18 presses.
      for (const _ of [1, 2]) await done(sell(shop, key))
    }

    world.mainDevice.isOn = true
    const main = await world.addDevice('hub')
    await done(fill(main.shop))
    const counter = await world.addDevice('client')
    const branch = await world.addDevice('off')
    await sync(4)
    // Makes sure that the Wi-Fi link exists, otherwise the sales would not test it.
    expect([main.wifi.role, counter.wifi.role]).toEqual(['hub', 'client'])

    world.network.troubles = badLine
    for (const isMainDeviceOn of [true, false, true]) {
      await switchMainDevice(world, isMainDeviceOn)
      for (const device of [main, counter, branch]) await sellWithDoublePress(device)
      await sync(1)
      await world.turns.until(counter.restart())
    }
    world.network.troubles = noTroubles
    await world.addDevice('off')
    await sync(6)

    expect(findDifferences(world)).toEqual([])
    for (const { shop, tx } of world.devices) {
      expect(sales(shop)).toHaveLength(sold)
      expect(partsAstray(kind, shop)).toEqual([])
      expect(tx(wrongTallies)).toEqual([])
    }
  },
)
