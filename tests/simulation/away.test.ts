import { expect, test, vi } from 'vitest'
import { expenses } from '#core/closing/expense.ts'
import { suppliers } from '#core/khata/party.ts'
import { products } from '#core/products/product.ts'
import { rentalBookings } from '#core/rentals/rentalBooking.ts'
import type { Device } from './Device.ts'
import { World } from './World.ts'

type Act = (device: Device) => unknown

const expense = (device: Device) => device.rows(expenses).at(0)
const rental = (device: Device) => device.rows(rentalBookings).at(0)
const noor = (device: Device) => device.rows(suppliers)[0]
const tea = (device: Device) => device.rows(products)[0]

const bill: Act = ({ do: press }) => press.saveExpense({ title: 'Bijli', amount: 500 })
const booking: Act = ({ do: press }) => press.saveRental({ customerName: 'Ali', itemName: 'Sherwani', dailyRate: 900 })
const oldBalance: Act = ({ do: press }) => press.addSupplier({ name: 'Noor', balanceToGive: 5000, totalOrders: 7000 })
const balance =
  (typed: number): Act =>
  (device) =>
    device.do.updateSupplier(noor(device).id, {}, typed - noor(device).balanceToGive)
const purchase: Act = (device) =>
  device.do.recordSupplierBill({ uid: 'one', supplierId: noor(device).id, bill: 300, payment: 0, note: '' })
const goods: Act = ({ do: press }) => press.saveProductEntry({ product: { name: 'Chai', unit: 'Kg', salePrice: 100 } })
const price =
  (salePrice: number, unit = 'Kg'): Act =>
  (device) =>
    device.do.updateProduct(tea(device).id, { salePrice, unit })

const rate: Act = (device) => [tea(device).salePrice, tea(device).unit]
const owed: Act = (device) => [noor(device).balanceToGive, noor(device).totalOrders]

test.each<[string, made: Act, then: ['shop' | 'home', Act][], read: Act, unknown]>([
  [
    'an expense that was corrected at home',
    bill,
    [['home', (device) => device.do.saveExpense({ ...expense(device), amount: 900 })]],
    (device) => expense(device)?.amount,
    900,
  ],
  [
    'an expense that was deleted there',
    bill,
    [['home', (device) => device.do.deleteExpense(expense(device)!.id)]],
    expense,
    undefined,
  ],
  [
    'a rental that came back',
    booking,
    [['home', (device) => device.do.updateRental(rental(device)!.id, { isReturned: true })]],
    (device) => rental(device)?.isReturned,
    true,
  ],
  ['a supplier’s old balance', oldBalance, [['home', balance(6000)]], owed, [6000, 7000]],
  [
    'that balance, typed twice, with a purchase in the shop',
    oldBalance,
    [
      ['home', balance(6000)],
      ['shop', purchase],
      ['home', balance(6500)],
    ],
    owed,
    [6800, 7000],
  ],
  [
    'the later of two prices, which is that of home',
    goods,
    [
      ['shop', price(110)],
      ['home', price(120)],
    ],
    rate,
    [120, 'Kg'],
  ],
  [
    'the later of two prices, which is that of the shop',
    goods,
    [
      ['home', price(120)],
      ['shop', price(110)],
    ],
    rate,
    [110, 'Kg'],
  ],
  [
    'the latest of three prices',
    goods,
    [
      ['shop', price(110)],
      ['home', price(120)],
      ['shop', price(130)],
    ],
    rate,
    [130, 'Kg'],
  ],
  [
    'the later of two prices, though the other one’s device has changed the name since',
    goods,
    [
      ['shop', price(110)],
      ['home', price(120)],
      ['shop', (device) => device.do.updateProduct(tea(device).id, { name: 'Chai Patti' })],
    ],
    rate,
    [120, 'Kg'],
  ],
  [
    'the price of a bag beside a later one of a kilogram',
    goods,
    [
      ['shop', price(5000, 'Bag')],
      ['home', price(120)],
    ],
    rate,
    [5000, 'Bag'],
  ],
])('what the shop and its owner at home enter while the shop has no internet: %s', async (...given) => {
  const [, made, then, read, outcome] = given
  vi.spyOn(console, 'warn').mockReturnValue()
  // of this seed the second device has a login of its own
  const world = new World(4)
  const { down } = world.network
  const meet = async () => {
    for (let round = 0; round < 4; round++) {
      world.time += 60_000
      await world.syncAll()
    }
  }
  try {
    world.mainDevice.isOn = true
    const shop = await world.addDevice('hub')
    const home = await world.addDevice('client')
    expect(home.hasEmailLogin).toBe(true)
    await meet()
    down.add('cloud.test')
    made(shop)
    await meet()
    const forward = vi.spyOn(world.mainDevice, 'forward').mockResolvedValue()
    down.clear()
    down.add('hub-0.test')
    for (const [place, act] of then) {
      world.time += 60_000
      act(place === 'shop' ? shop : home)
    }
    await meet()
    forward.mockRestore()
    down.clear()
    await meet()
    expect([read(shop), read(home)]).toEqual([outcome, outcome])
  } finally {
    world.close()
  }
})

test('who has seen a price and changes it has the later one, also when his computer’s clock is put right before that is sent', async () => {
  const world = new World(4)
  try {
    const [shop, home] = [await world.addDevice('off'), await world.addDevice('off')]
    const meet = () => world.syncAll([shop, home, shop])
    goods(shop)
    await meet()
    price(110)(home)
    await meet()
    shop.clockError = -2 * 86_400_000
    world.time += 60_000
    price(120)(shop)
    shop.clockError = 0
    await meet()
    expect([rate(shop), rate(home)]).toEqual([
      [120, 'Kg'],
      [120, 'Kg'],
    ])
  } finally {
    world.close()
  }
})
