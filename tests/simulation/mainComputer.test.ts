import { expect, test, vi } from 'vitest'
import { signOutAndFlush } from '#core/account/signOutAndFlush.ts'
import { products } from '#core/products/product.ts'
import { findDifferences } from './compare.ts'
import type { Device } from './Device.ts'
import { copyStore } from './storeCopy.ts'
import { World } from './World.ts'
import { switchMainDevice, takeRole } from './wifiEvents.ts'

test.each<[string, ('hub' | 'cloud')[]]>([
  ['the Main device', ['hub']],
  ['the server behind the Main device', ['cloud']],
  ['both', ['hub', 'cloud']],
])('a day of work on the Wi-Fi survives when last night’s copy is put back on %s', async (_, stores) => {
  vi.spyOn(console, 'warn').mockReturnValue()
  const world = new World(1)
  const settle = async () => {
    for (let round = 0; round < 4; round++) {
      world.time += 60_000
      await world.syncAll()
    }
  }
  try {
    world.mainDevice.isOn = true
    await world.addDevice('hub')
    const counter = await world.addDevice('client')
    const { id } = counter.do.saveProductEntry({ product: { name: 'Chawal', stockQuantity: 18 } })
    await settle()
    world.copies = { hub: copyStore(world.hub), cloud: copyStore(world.cloud) }
    counter.do.adjustStock(id, -2, '')
    counter.do.addCustomer({ name: 'Umar', balanceToGet: 2300 })
    await settle()
    for (const store of stores) await world.putBack(store)
    counter.do.adjustStock(id, -1, '')
    await settle()
    const { shop } = await world.addDevice('off')
    await settle()
    expect(findDifferences(world)).toEqual([])
    expect([shop.products.rows[0].stockQuantity, shop.customers.rows[0].balanceToGet]).toEqual([15, 2300])
  } finally {
    world.close()
  }
})

test.each<[string, (counter: Device) => unknown]>([
  ['at once', () => {}],
  ['after a backup', (counter) => counter.store.exportFile()],
])('what is sold after a new sign-in counts beside what a server has lost: sent %s', async (_, wait) => {
  // of this seed the devices have files
  const world = new World(2)
  try {
    const [owner, counter] = [await world.addDevice('off'), await world.addDevice('off')]
    const sell = (pieces: number) => {
      counter.do.adjustStock(counter.rows(products)[0].id, -pieces, '')
      wait(counter)
    }
    owner.do.saveProductEntry({ product: { name: 'Chawal', stockQuantity: 18 } })
    await world.syncAll()
    owner.do.addCustomer({ name: 'Umar' })
    await world.syncAll()
    world.copies.cloud = copyStore(world.cloud)
    sell(2)
    await world.syncAll([counter, owner])
    await world.putBack('cloud')
    await world.turns.until(signOutAndFlush(counter.shop, false))
    world.signIn(counter)
    await world.turns.until(counter.restart())
    await world.syncAll([counter])
    sell(1)
    await world.syncAll([counter, owner, counter])
    expect(world.devices.map((device) => device.rows(products)[0].stockQuantity)).toEqual([15, 15])
  } finally {
    world.close()
  }
})

test('what a counter sold before the server was set up anew counts when it becomes the Main device', async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  const world = new World(1)
  try {
    world.mainDevice.isOn = false
    const [counter, owner] = [await world.addDevice('hub'), await world.addDevice('off')]
    const { id } = counter.do.saveProductEntry({ product: { name: 'Chawal', stockQuantity: 18 } })
    await world.syncAll()
    counter.do.adjustStock(id, -3, '')
    await world.syncAll([counter])
    world.loseServer()
    await world.syncAll([owner])
    await switchMainDevice(world, true)
    await takeRole(world, counter)
    for (let round = 0; round < 4; round++) {
      world.time += 60_000
      await world.syncAll()
    }
    expect(world.devices.map((device) => device.rows(products)[0].stockQuantity)).toEqual([15, 15])
  } finally {
    world.close()
  }
})
