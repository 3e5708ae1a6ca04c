import type { LanHubRecord } from '#core/sync/lanClient.ts'
import { pairWithHub } from '#lan/pairWithHub.ts'
import type { WifiClient } from '#lan/WifiClient.ts'
import type { Device } from './Device.ts'
import type { World } from './World.ts'

/** The user reads the PIN from the Main device's screen. Gives why that refused it. */
export async function typePin(
  wifi: WifiClient,
  main: Device,
  hub: LanHubRecord | undefined,
): Promise<string | undefined> {
  // Within a second the Main device hears of a new PIN.
  await main.wifi.bridge.tick()
  const pin = main.shop.prefs.text('lan_pin')
  return hub ? pairWithHub(wifi, hub, pin, { mayDiscard: async () => false }) : 'No Main device.'
}

/** The user sets up the Wi-Fi role that the device is meant to have. It may fail, as anything on this network. */
export async function takeRole(world: World, { wifi, role }: Device): Promise<void> {
  if (wifi.role === role) return
  if (role === 'hub') return world.turns.until(wifi.becomeMainDevice())
  const join = async () => {
    const [hub] = await wifi.discover()
    await typePin(wifi, world.devices[0], hub)
  }
  await world.turns.until(join())
}

/** The Main device's program ends, or can start again, perhaps under another address. */
export async function switchMainDevice(world: World, isOn: boolean): Promise<void> {
  const { mainDevice, turns, devices } = world
  if (mainDevice.isOn === isOn) return
  mainDevice.isOn = isOn
  if (isOn) return
  await turns.until(Promise.all([devices[0].restart(), mainDevice.hub.stop()]))
  mainDevice.move()
}

export const wifiEvents: ((world: World) => unknown)[] = [
  (world) => switchMainDevice(world, !world.mainDevice.isOn),
  async (world) => {
    for (const device of world.devices) if (world.random.chance(0.8)) await takeRole(world, device)
  },
  async ({ random, mainDevice, devices, turns }) => {
    // Whatever waits is left waiting: the user has answered every question with yes.
    if (random.chance(0.25)) await turns.until(random.pick(devices).wifi.stopLanSync())
    // Sorted, because the order of devices seen at the same moment depends on their random tokens.
    const paired = mainDevice.hub.info()?.devices.sort((a, b) => a.name.localeCompare(b.name)) ?? []
    if (paired.length > 0 && random.chance(0.3))
      await turns.until(devices[0].wifi.removeDevice(random.pick(paired).token))
  },
]
