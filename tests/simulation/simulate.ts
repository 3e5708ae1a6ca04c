import { signOutAndFlush } from '#core/account/signOutAndFlush.ts'
import { restoreDatabase } from '#core/shop/backup/backup.ts'
import { requestSync, uploadAllData } from '#core/sync/runs/sync.ts'
import { contentOfDevice, findDifferences, findForgottenPresses, findMiscounts, findUntruths } from './compare.ts'
import type { Device } from './Device.ts'
import { noTroubles } from './Network.ts'
import { copyStore } from './storeCopy.ts'
import { World } from './World.ts'
import { switchMainDevice, takeRole, wifiEvents } from './wifiEvents.ts'

type Event = (world: World) => unknown

/** Nobody works at a device that shows the sign-in page. */
const anyDevice = ({ random, devices }: World) => random.pick(devices.filter(({ shop }) => shop.account.currentUid))

/** What may happen next, each as often as it stands here. */
const events: Event[] = [
  ...Array<Event>(12).fill((world) => world.turns.give(1 + world.random.below(12))),
  ...Array<Event>(10).fill((world) => world.press(anyDevice(world))),
  ...Array<Event>(4).fill((world) => world.pressTwice([anyDevice(world), anyDevice(world)])),
  ...Array<Event>(6).fill((world) => world.orders.press(anyDevice(world))),
  ...Array<Event>(5).fill((world) => {
    void requestSync(anyDevice(world).shop, { pull: world.random.chance(0.8) })
  }),
  ...Array<Event>(2).fill((world) => {
    void world.mainDevice.forward()
  }),
  (world) => {
    if (world.random.chance(0.3)) void uploadAllData(anyDevice(world).shop)
  },
  (world) => {
    const device = anyDevice(world)
    device.isOnline = !device.isOnline
  },
  ...wifiEvents,
  (world) => {
    const { down } = world.network
    if (!down.delete('cloud.test')) down.add('cloud.test')
  },
  (world) => world.turns.until(anyDevice(world).restart()),
  (world) => {
    anyDevice(world).clockError = (world.random.below(9) - 4) * 3_600_000
  },
  (world) => {
    if (world.random.chance(0.05)) world.loseServer()
  },
  async (world) => {
    if (world.devices.length < 4 && world.random.chance(0.3))
      await world.addDevice(world.random.pick(['client', 'off']))
  },
  (world) => {
    const device = anyDevice(world)
    if (world.folder) device.backup = device.store.exportFile()
  },
  async (world) => {
    const device = anyDevice(world)
    if (!device.backup || world.random.chance(0.8)) return
    // Edits under way elsewhere may come before or after it. The figures have to add up all the same.
    world.edits.isVague = true
    await restore(world, device)
  },
  ({ random, copies, cloud, hub }) => {
    if (random.chance(0.2)) copies.cloud = copyStore(cloud)
    if (random.chance(0.2)) copies.hub = copyStore(hub)
  },
  async (world) => {
    // In the middle of everything, what only the server had is gone.
    if (world.random.chance(0.06) && (await world.putBack(world.random.pick(['cloud', 'hub'])))) world.loseTrack()
  },
  async (world) => {
    const device = anyDevice(world)
    if (world.random.chance(0.7)) return
    const signOut = signOutAndFlush(device.shop, false)
    await world.turns.until(signOut)
    if ((await signOut) === 0) world.signIn(device)
    await world.turns.until(device.restart())
  },
  ({ network, random }) => {
    const often = () => random.pick([0, 0, 0.1, 0.4])
    network.troubles = { lostBefore: often(), lostAfter: often(), refused: often(), late: random.pick([0, 0, 0.1]) }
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
    world.copies.cloud = copyStore(world.cloud)
    const problems = await liveOn(world)
    if (problems.length > 0) return problems
    if (world.folder) return [...(await restoreInPeace(world)), ...(await liveOn(world))]
    // All have seen everything, so nothing may be lost, in whatever order they come and whatever they do meanwhile.
    return random.chance(0.4) && (await world.putBack(random.pick(['cloud', 'cloud', 'hub'])))
      ? await liveOn(world)
      : []
  } finally {
    world.close()
  }
}

async function liveOn(world: World): Promise<string[]> {
  const { random } = world
  for (let left = 40 + random.below(160); left > 0; left--) {
    world.time += random.pick([1, 1000, 60_000, 3_600_000])
    await random.pick(events)(world)
  }
  return settle(world)
}

/** With nothing else under way it is known what a restored backup has to bring about. */
async function restoreInPeace(world: World): Promise<string[]> {
  const device = world.devices.find((device) => device.backup)
  if (!device) return []
  await restore(world, device)
  world.edits.adopt(device)
  return settle(world)
}

async function restore(world: World, device: Device): Promise<void> {
  await world.turns.until(restoreDatabase(device.shop, device.backup!))
  if (device.lostByRestore > 0) world.loseTrack()
  world.orders.adopt(device)
}

/** The goods and people that the presses look for. */
export function stock({ ledger, devices: [first] }: World): void {
  ledger.note(first, () => {
    for (const name of ['Chawal', 'Cheeni', 'Cover', 'Item'])
      first.do.saveProductEntry({ product: { name, purchasePrice: 33.33, salePrice: 50, stockQuantity: 40 } })
    for (const name of ['Ali', 'Umar', 'Sana']) first.do.addCustomer({ name })
    for (const name of ['Bashir', 'Noor']) first.do.addSupplier({ name })
  })
}

/** All troubles are over: soon everybody has to have everything. */
async function settle(world: World): Promise<string[]> {
  const { network, devices } = world
  network.troubles = noTroubles
  network.down.clear()
  await switchMainDevice(world, true)
  for (const device of devices) device.isOnline = true
  let problems: string[] = []
  for (let round = 0; round < 8; round++) {
    world.time += 6 * 60_000
    // A device with a login of its own may stay away from the Main device for good.
    for (const device of devices) if (device.role === 'hub' || !device.hasEmailLogin) await takeRole(world, device)
    await world.syncAll()
    problems = [...findDifferences(world), ...findUntruths(world)]
    if (problems.length === 0) break
  }
  world.orders.restoring.clear()
  const lostEdits = world.edits.findLostEdits(contentOfDevice(devices[0]), world.wasLeftOut)
  return [
    ...problems,
    ...findForgottenPresses(world),
    ...findMiscounts(world, world.wasLeftOut),
    ...lostEdits,
    ...world.orders.findLostEdits(devices[0]),
  ]
}
