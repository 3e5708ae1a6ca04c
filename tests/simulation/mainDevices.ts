import { requestSync } from '#core/sync/runs/sync.ts'
import { contentOfDevice, findDeviceDifferences, findMiscounts } from './compare.ts'
import type { Device } from './Device.ts'
import type { Ledger, OncePress } from './ledger.ts'
import { stock } from './simulate.ts'
import { copyStore, putBack } from './storeCopy.ts'
import { World } from './World.ts'
import { typePin } from './wifiEvents.ts'

/*
 * Shops in which more than one computer is the Main device: one after another, or side by side. In the end all have joined the
 * same one again, and everything that anybody sold is to be there, and counted once.
 */

/**
 * `server`: with an internet server, at which all sign in; `pin`: only the first does; `none`: the shop has none; `copies`: nor
 * has this one, but each computer has the shop's login, as copies of one have.
 */
export const lines = ['server', 'pin', 'none', 'copies'] as const
type Line = (typeof lines)[number]

/** A shop of four computers on one Wi-Fi. */
export class WifiShop {
  readonly world: World
  /** the computers at which somebody works */
  readonly working = new Set<Device>()

  constructor(world: World) {
    this.world = world
  }

  async open(line: Line): Promise<Device[]> {
    const { world } = this
    for (const role of ['hub', 'client', 'client', 'client'] as const) {
      const device = await world.addDevice(role, role === 'hub' || line === 'server' || line === 'copies')
      device.program.isOn = true
      this.working.add(device)
      if (role === 'hub') {
        stock(world)
        await this.becomeMain(device)
      } else await this.join(world.devices[0], device)
    }
    await this.meet()
    return world.devices
  }

  async becomeMain(device: Device): Promise<void> {
    device.program.isOn = true
    const started = device.wifi.becomeMainDevice()
    await this.world.turns.until(started)
    const refusal = await started
    if (refusal) throw new Error(refusal)
  }

  /** Types the Main device's PIN on the others. */
  async join(main: Device, ...others: Device[]): Promise<void> {
    for (const { wifi } of others) {
      const join = async () => {
        const found = await wifi.discover()
        const refusal = await typePin(
          wifi,
          main,
          found.find(({ hubId }) => hubId === main.wifi.hubInfo?.hubId),
        )
        if (refusal) throw new Error(refusal)
      }
      const joined = join()
      await this.world.turns.until(joined)
      await joined
    }
  }

  /** The computer does not start any more, until it is `mended`. */
  async breakDown(device: Device): Promise<void> {
    this.working.delete(device)
    Object.assign(device, { isOnline: false })
    device.program.isOn = false
    await this.world.turns.until(Promise.all([device.restart(), device.program.hub.stop()]))
  }

  async mend(device: Device): Promise<void> {
    this.working.add(device)
    device.isOnline = true
    device.program.isOn = true
    await this.world.turns.until(device.restart())
    await this.world.turns.until(device.wifi.restartHubOnLaunch())
  }

  /** People sell, and most of it reaches the others within moments. */
  async work(): Promise<void> {
    const { world, working } = this
    const { random, turns } = world
    for (let left = 10 + random.below(25); left > 0; left--) {
      world.time += random.pick([1000, 60_000, 600_000])
      const device = random.pick([...working])
      if (random.chance(0.3)) world.orders.press(device)
      else world.press(device)
      if (random.chance(0.7)) void requestSync(device.shop, { pull: true })
      if (random.chance(0.3)) void device.program.forward()
      await turns.give(random.below(25))
    }
  }

  /** Everybody who works sends and fetches until nothing is new. */
  async meet(): Promise<void> {
    const { world, working } = this
    for (let round = 0; round < 4; round++) {
      world.time += 6 * 60_000
      for (const device of working) {
        await world.turns.until(requestSync(device.shop, { pull: true }))
        await world.turns.until(device.program.forward())
      }
    }
  }
}

type Course = (shop: WifiShop, devices: Device[]) => Promise<Device>

/** The Main device breaks down, the next one takes its place, and it comes back later. */
async function replace(shop: WifiShop, [old, next, ...others]: Device[]): Promise<void> {
  await shop.breakDown(old)
  await shop.becomeMain(next)
  await shop.join(next, ...others)
  await shop.work()
  await shop.mend(old)
}

/** What can happen. Each gives the computer that is the Main device in the end. */
export const courses: Record<string, Course> = {
  async 'replaced, and comes back'(shop, devices) {
    await shop.work()
    await replace(shop, devices)
    return devices[1]
  },
  async 'replaced, and takes its place again'(shop, devices) {
    await shop.work()
    await replace(shop, devices)
    return devices[0]
  },
  async 'replaced twice'(shop, [old, next, last, other]) {
    await shop.work()
    await shop.breakDown(old)
    await shop.becomeMain(next)
    await shop.join(next, last, other)
    await shop.work()
    await shop.breakDown(next)
    await shop.becomeMain(last)
    await shop.join(last, other)
    await shop.work()
    await shop.mend(old)
    await shop.mend(next)
    return last
  },
  async 'two side by side'(shop, [old, next, ...others]) {
    await shop.work()
    await shop.becomeMain(next)
    await shop.join(next, others[0])
    await shop.work()
    return shop.world.random.pick([old, next])
  },
  async 'put back, then replaced'(shop, devices) {
    const { world } = shop
    const { hub } = devices[0].program
    await shop.work()
    await shop.meet()
    const copy = copyStore(hub.running!.store)
    await shop.work()
    await shop.meet()
    putBack(hub.running!.store, copy)
    world.time += 60_000
    await shop.work()
    await replace(shop, devices)
    return world.random.pick(devices.slice(0, 2))
  },
  async 'two worked alone'(shop, [main, ...others]) {
    await shop.work()
    for (const { wifi } of others.slice(0, 2)) await shop.world.turns.until(wifi.stopLanSync())
    await shop.work()
    return main
  },
}

/** Presses at two computers that ended the same record: one of them does not count, and only the stores know which. */
function contestedPresses({ once }: Ledger): Set<OncePress> {
  const ends = [...once.values()].flatMap((press) => press.ended.map((ended) => ({ ended, press })))
  const same = [...Map.groupBy(ends, ({ ended }) => ended).values()].filter((group) => group.length > 1)
  return new Set(same.flat().map(({ press }) => press))
}

/** Lets a shop live through one course of events, and gives what is wrong in the end. */
export async function simulateMainDevices(seed: number, line: Line, course: string): Promise<string[]> {
  const world = new World(seed, { hasManyPrograms: true, isAlone: line === 'none' || line === 'copies' })
  try {
    const shop = new WifiShop(world)
    const devices = await shop.open(line)
    const main = await courses[course](shop, devices)
    const others = devices.filter((device) => device !== main)
    for (const { wifi } of others) if (wifi.role === 'hub') await world.turns.until(wifi.stopLanSync())
    if (main.wifi.role !== 'hub') await shop.becomeMain(main)
    await shop.join(main, ...others)
    await shop.meet()
    const contested = contestedPresses(world.ledger)
    for (const { changes } of contested) for (const key of changes.keys()) world.ledger.open.add(key)
    return [
      ...findDeviceDifferences(devices),
      ...findMiscounts(world, () => false),
      ...world.edits.findLostEdits(contentOfDevice(devices[0]), (press) => contested.has(press)),
      ...world.orders.findLostEdits(devices[0]),
    ]
  } finally {
    world.close()
  }
}
