import { expenses } from '#core/closing/expense.ts'
import type { RecordTable } from '#core/database/recordTable.ts'
import { customers, suppliers } from '#core/khata/party.ts'
import { products } from '#core/products/product.ts'
import { rentalBookings } from '#core/rentals/rentalBooking.ts'
import { offers } from '#core/sales/offers/offer.ts'
import { counterSteps } from '../sequences/counterSteps.ts'
import { stockSteps } from '../sequences/stockSteps.ts'
import { worldOf } from '../sequences/world.ts'
import type { Device } from './Device.ts'
import type { Random } from './random.ts'

/** Something that a user does at a device. */
export type Press = (device: Device, random: Random) => unknown

/** Records that no other press relies on: these may be deleted. */
const spare = 'Spare '

const anyOf = <R extends { id: number }>(device: Device, table: RecordTable<R>, random: Random): R | undefined =>
  random.pick(device.rows(table))
const spareOf = <R extends { id: number; name: string }>(device: Device, table: RecordTable<R>, random: Random) =>
  random.pick(device.rows(table).filter((record) => record.name.startsWith(spare)))

/** What shopkeepers do anywhere. */
const common = [...Object.values(counterSteps), ...Object.values(counterSteps), ...Object.values(stockSteps)].map(
  (step): Press =>
    (device, random) => {
      const choices = Array.from({ length: 10 }, () => random.below(1000))
      step(
        worldOf(device, () => random.hex(20)),
        choices,
      )?.()
    },
)

const ownPresses: Press[] = [
  (device, random) => {
    const name = spare + random.below(100)
    device.do.saveProductEntry({ product: { name, salePrice: random.below(900), stockQuantity: random.below(40) / 4 } })
  },
  (device, random) => {
    const product = anyOf(device, products, random)
    const change = random.chance(0.5) ? random.below(20) - 8 : 0
    if (product) device.do.updateProduct(product.id, { salePrice: 10 + random.below(990) }, change)
  },
  (device, random) => {
    const product = spareOf(device, products, random)
    if (product) device.do.deleteProduct(product.id)
  },
  (device, random) => {
    device.do.addCustomer({ name: spare + random.below(100), balanceToGet: random.below(500) })
  },
  (device, random) => {
    const customer = anyOf(device, customers, random)
    const change = random.chance(0.5) ? random.below(200) - 80 : 0
    if (customer) device.do.updateCustomer(customer.id, { phone: `0300 ${random.below(10_000)}` }, change)
  },
  (device, random) => {
    const customer = spareOf(device, customers, random)
    if (customer) device.do.deleteCustomer(customer.id)
  },
  (device, random) => {
    const supplier = anyOf(device, suppliers, random)
    const change = random.chance(0.3) ? random.below(900) - 400 : 0
    if (supplier) device.do.updateSupplier(supplier.id, { company: `C${random.below(100_000)}` }, change)
  },
  (device, random) => {
    const expense = random.chance(0.4) ? anyOf(device, expenses, random) : undefined
    if (expense && random.chance(0.5)) device.do.deleteExpense(expense.id)
    else device.do.saveExpense({ ...expense, title: 'Bijli', amount: random.below(900) })
  },
  (device, random) => {
    const booking = random.chance(0.5) ? anyOf(device, rentalBookings, random) : undefined
    if (booking) device.do.updateRental(booking.id, { isReturned: true, returnDate: random.below(9_000) })
    else device.do.saveRental({ customerName: 'Ali', itemName: 'Sherwani', dailyRate: random.below(900) })
  },
  (device, random) => {
    const offer = random.pick(device.docs(offers))
    const uid = offer && random.chance(0.7) ? offer.uid : `offer${random.below(10)}`
    if (offer && random.chance(0.4)) device.do.deleteDoc(offers.collection, offer.uid)
    else
      device.do.upsertDoc({
        collection: offers.collection,
        uid,
        data: { title: `Sale ${random.below(100)}`, category: random.pick(['', 'Ration']) },
      })
  },
]

export const presses: readonly Press[] = [...common, ...ownPresses]
