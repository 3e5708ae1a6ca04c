import { requestSync } from '../../core/shop/sync.ts'
import { findDifferences, findMiscounts } from './compare.ts'
import { noTroubles } from './Network.ts'
import { World } from './World.ts'

type Event = (world: World) => unknown

const anyDevice = (world: World) => world.random.pick(world.devices)

/** What may happen next, each as often as it stands here. */
const events: Event[] = [
  ...Array<Event>(12).fill((world) => world.turns.give(1 + world.random.below(12))),
  ...Array<Event>(10).fill((world) => world.press(anyDevice(world))),
  ...Array<Event>(5).fill((world) => {
    void requestSync(anyDevice(world).shop, { pull: world.random.chance(0.8) })
  }),
  ...Array<Event>(2).fill((world) => {
    void world.forwarder.runOnce()
  }),
  (world) => {
    const device = anyDevice(world)
    device.isOnline = !device.isOnline
  },
  (world) => {
    world.isMainDeviceOn = !world.isMainDeviceOn
  },
  (world) => {
    const { down } = world.network
    if (!down.delete('cloud.test')) down.add('cloud.test')
  },
  (world) => world.turns.until(anyDevice(world).restart()),
  ({ network, random }) => {
    const often = () => random.pick([0, 0, 0.1, 0.4])
    network.troubles = { lostBefore: often(), lostAfter: often(), refused: often() }
  },
]

/** Lets a shop live through one seed and gives what is wrong in the end. */
export async function simulate(seed: number): Promise<string[]> {
  const world = new World(seed)
  const { random, turns } = world
  try {
    const first = await world.addDevice('hub')
    stock(world)
    await turns.until(requestSync(first.shop, { pull: true }))
    for (let count = 1 + random.below(3); count > 0; count--) await world.addDevice(random.pick(['client', 'off']))
    await world.syncAll()
    for (let left = 40 + random.below(160); left > 0; left--) {
      world.time += random.pick([1, 1000, 60_000, 3_600_000])
      await random.pick(events)(world)
    }
    return await settle(world)
  } finally {
    world.close()
  }
}

/** The goods and people that the presses look for. */
function stock({ ledger, devices: [first] }: World): void {
  ledger.note(first, () => {
    for (const name of ['Chawal', 'Cheeni', 'Cover', 'Item'])
      first.do.addProduct({ name, purchasePrice: 33.33, salePrice: 50, stockQuantity: 40 })
    for (const name of ['Ali', 'Umar', 'Sana']) first.do.addCustomer({ name })
    for (const name of ['Bashir', 'Noor']) first.do.addSupplier({ name })
  })
}

/** All troubles are over: soon everybody has to have everything. */
async function settle(world: World): Promise<string[]> {
  const { network, devices } = world
  network.troubles = noTroubles
  network.down.clear()
  world.isMainDeviceOn = true
  for (const device of devices) device.isOnline = true
  let problems: string[] = []
  for (let round = 0; round < 6; round++) {
    world.time += 6 * 60_000
    await world.syncAll()
    problems = findDifferences(world)
    if (problems.length === 0) break
  }
  return [...problems, ...findMiscounts(world)]
}
