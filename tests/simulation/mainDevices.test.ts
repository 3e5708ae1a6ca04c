import { expect, test, vi } from 'vitest'
import { customers } from '#core/khata/party.ts'
import { products } from '#core/products/product.ts'
import { testBill } from '#core/sales/checkout/testBill.ts'
import type { Device } from './Device.ts'
import { simulateMainDevices, WifiShop } from './mainDevices.ts'
import { World } from './World.ts'

test('who joins the Main device again while a sync is under way stays joined', async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  const roles: string[] = []
  for (let steps = 0; steps < 10; steps++) {
    const world = new World(steps, { hasManyPrograms: true })
    try {
      const shop = new WifiShop(world)
      const [main, counter] = await shop.open('pin')
      // Whoever has joined sends and fetches at once.
      await shop.join(main, counter)
      await world.turns.give(steps)
      await shop.join(main, counter)
      await shop.meet()
      roles.push(counter.wifi.role)
    } finally {
      world.close()
    }
  }
  expect(roles).toEqual(roles.map(() => 'client'))
})

test.each([
  ['nobody is away', 32, 400],
  ['the owner sells 2 at home meanwhile', 30, 500],
])(
  'what is sold and changed while the Main device is in repair for a day stays so when it is back: %s',
  async (_, stock, khata) => {
    vi.spyOn(console, 'warn').mockReturnValue()
    const world = new World(1, { hasManyPrograms: true })
    const rice = (device: Device) => device.rows(products).find(({ name }) => name === 'Chawal')!
    const ali = (device: Device) => device.rows(customers).find(({ name }) => name === 'Ali')!
    const sell = (device: Device, uid: string, count: number) => {
      world.time += 60_000
      device.do.checkout(testBill(uid, [[rice(device), count]], { customer: 'Ali', paymentMethod: 'Udhaar' }))
    }
    try {
      const shop = new WifiShop(world)
      const [old, next, ...others] = await shop.open('pin')
      const home = await world.addDevice('off', true)
      shop.working.add(home)
      sell(others[0], 'monday', 5)
      await shop.meet()
      await shop.breakDown(old)
      await shop.becomeMain(next)
      await shop.join(next, ...others)
      await shop.meet()
      sell(others[0], 'tuesday', 3)
      next.do.updateProduct(rice(next).id, { salePrice: 70 })
      if (stock === 30) sell(home, 'home', 2)
      await shop.meet()
      await shop.mend(old)
      await world.turns.until(next.wifi.stopLanSync())
      await shop.join(old, next, ...others)
      await shop.meet()
      for (const device of world.devices)
        expect([rice(device).stockQuantity, rice(device).salePrice, ali(device).balanceToGet]).toEqual([
          stock,
          70,
          khata,
        ])
    } finally {
      world.close()
    }
  },
)

test.each([
  ['replaced, and comes back', 'server'],
  ['replaced, and takes its place again', 'pin'],
  ['replaced twice', 'none'],
  ['two side by side', 'server'],
  ['two worked alone', 'copies'],
  ['put back, then replaced', 'pin'],
] as const)('a Main device: %s; the internet server: %s', async (course, line) => {
  vi.spyOn(console, 'warn').mockReturnValue()
  for (let seed = 2001; seed <= 2004; seed++)
    expect({ seed, problems: await simulateMainDevices(seed, line, course) }).toEqual({ seed, problems: [] })
})
