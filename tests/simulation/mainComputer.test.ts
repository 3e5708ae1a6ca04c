import { expect, test, vi } from 'vitest'
import { findDifferences } from './compare.ts'
import { copyStore } from './storeCopy.ts'
import { World } from './World.ts'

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
