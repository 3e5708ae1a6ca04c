import { expect, test, vi } from 'vitest'
import { accepted } from '#core/database/refusal.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { customers, suppliers } from '#core/khata/party.ts'
import { products } from '#core/products/product.ts'
import { testBill } from '#core/sales/checkout/testBill.ts'
import { saleItems, sales } from '#core/sales/sale.ts'
import { undoneDeeds } from '#core/sync/undoneDeeds.ts'
import { repairJobs } from '#editions/mobile/repairs/repairJob.ts'
import { findDeviceDifferences } from './compare.ts'
import type { Device } from './Device.ts'
import { copyStore, putBack, type StoreCopy } from './storeCopy.ts'
import { World } from './World.ts'

/** What somebody does at a counter. The keys that its page makes are its own. */
type Act = (counter: Device, key: string) => unknown

const soap = (counter: Device) => counter.rows(products).find(({ name }) => name === 'Soap')!
const ali = (counter: Device) => counter.rows(customers).find(({ name }) => name === 'Ali')!
const karim = (counter: Device) => counter.rows(suppliers).find(({ name }) => name === 'Karim')!
const bill = (counter: Device) => counter.rows(sales).find(({ uid }) => uid === 'bill')!

const sell: Act = (counter, uid) =>
  accepted(counter.do.checkout(testBill(uid, [[soap(counter), 5]], { customer: 'Ali', paymentMethod: 'Udhaar' })))
const theBill: Act = (counter) => sell(counter, 'bill')
const returned: Act = (counter) => counter.do.returnBill(bill(counter).id)
const exchanged: Act = (counter, uid) => {
  const { id } = bill(counter)
  const [line] = counter.rows(saleItems).filter(({ saleId }) => saleId === id)
  const terms = { newLines: [], onKhata: true, paidNow: 0, refundMode: 'cash' as const }
  accepted(counter.do.completeExchange({ uid, oldSaleId: id, returned: { [line.id]: 2 }, ...terms }))
}
const count =
  (counted: number): Act =>
  (counter) => {
    const { id, stockQuantity: stock, corrected } = soap(counter)
    accepted(counter.do.applyStockCount([[id, { counted, stock, corrected }]]))
  }

const phone = { uid: 'phone', imei: '350000000000001', model: 'Nova', purchasePrice: 900, supplier: 'Karim' }
const service = {
  ...{ uid: 'svc_one', saleUid: 'bill', type: 'Software', detail: '', device: '', phone: '', note: '' },
  ...{ cost: 0, costMode: 'none', supplierName: '', charge: 300, customerName: 'Ali', paid: 0 },
}
const thePayment: Act = (counter) =>
  counter.do.receiveCustomerPayment({ uid: 'one', customerId: ali(counter).id, amount: 200, note: '' })
const theSupplierPayment: Act = (counter) =>
  counter.do.recordSupplierBill({ uid: 'one', supplierId: karim(counter).id, bill: 0, payment: 300, note: '' })
const thePurchase: Act = (counter) => {
  const { uid: u, name: n } = soap(counter)
  const lines = [{ u, n, q: 20, r: 60, p: '', pq: 0 }]
  return accepted(counter.do.savePurchaseBill({ uid: 'one', lines, paid: 0, supplierUid: karim(counter).uid }))
}
const thePhone: Act = (counter) => counter.do.stockImeiUnits([{ ...phone, supplierUdhaar: 900 }], 'one')
const phoneTakenIn: Act = (counter, uid) => counter.do.stockImeiUnits([{ ...phone, uid, supplierUdhaar: 900 }], uid)
const theService: Act = (counter) => accepted(counter.do.saveService(service))

const paymentDeleted: Act = (counter) => counter.do.deleteCustomerPayment('rp_one')
const supplierPaymentDeleted: Act = (counter) => counter.do.deleteSupplierPayment('sp_one')
const purchaseDeleted: Act = (counter) => accepted(counter.do.deletePurchaseBill('pb_one'))
const phoneDeleted: Act = (counter) => counter.do.deleteImeiUnit('phone')
const phoneSentBack: Act = (counter) => accepted(counter.do.returnUnitToSupplier('phone'))
const phoneLost: Act = (counter) => accepted(counter.do.writeOffImeiUnit('phone'))
const phoneCorrected: Act = (counter) => accepted(counter.do.editImeiUnit('phone', { purchasePrice: 700 }))
const twoPhones: Act = (counter) => {
  thePhone(counter, '')
  counter.do.stockImeiUnits([{ ...phone, uid: 'other', imei: '350000000000002', supplierUdhaar: 900 }], 'two')
}
const modelCorrected: Act = (counter) => accepted(counter.do.editImeiUnit('phone', { model: 'Nova 7' }))
const phoneSold: Act = (counter, uid) =>
  accepted(
    counter.do.sellImeiUnits({
      ...{ uid, customer: 'Ali', phone: '', units: [{ uid: 'phone', price: 1000 }], lines: [], discount: 0 },
      ...{ onUdhaar: true, paidNow: 0, warrantyDays: 0, warrantyMonths: 0 },
    }),
  )
const theRepair: Act = (counter) => accepted(counter.do.saveRepairJob({ uid: 'job', fields: { model: 'Nova' } }))
const repairReady: Act = (counter) =>
  accepted(counter.do.saveRepairJob({ uid: 'job', fields: { status: 'ready' }, wasStored: true }))
const repairDelivered: Act = (counter, saleUid) =>
  accepted(
    counter.do.deliverRepairJob({ uid: 'job', fields: { charges: 500 } }, { saleUid, onUdhaar: false, paidNow: 0 }),
  )
const serviceDeleted: Act = (counter) => accepted(counter.do.deleteService('svc_one'))
const soapExpired: Act = (counter) => counter.do.writeOffExpired(soap(counter).id, 100)
const aliDeleted: Act = (counter) => counter.do.deleteCustomer(ali(counter).id)

interface Outcome {
  /** pieces of soap: 100 unless given */
  stock?: number
  phones?: number
  /** what Ali owes, and what Karim is owed: nothing unless given */
  owes?: number
  owed?: number
  /** repairs that were not handed over yet */
  repairs?: number
  /** how many alerts there are */
  told?: number
}

/** Two acts at two counters that have not heard of each other, after another one of which both have heard. */
const pairs: [name: string, before: Act, here: Act, there: Act, Outcome][] = [
  ['one bill, returned and returned', theBill, returned, returned, { told: 1 }],
  ['one bill, exchanged and exchanged', theBill, exchanged, exchanged, { stock: 97, owes: 300, told: 1 }],
  ['a payment, deleted and deleted', thePayment, paymentDeleted, paymentDeleted, { told: 1 }],
  ['a supplier’s, too', theSupplierPayment, supplierPaymentDeleted, supplierPaymentDeleted, { told: 1 }],
  ['a purchase, deleted and deleted', thePurchase, purchaseDeleted, purchaseDeleted, { told: 1 }],
  ['a phone, deleted and deleted', thePhone, phoneDeleted, phoneDeleted, { told: 1 }],
  ['a phone, sent back and sent back', thePhone, phoneSentBack, phoneSentBack, { told: 1 }],
  ['a phone, deleted and sent back', thePhone, phoneDeleted, phoneSentBack, { told: 1 }],
  ['a phone, corrected twice', thePhone, phoneCorrected, phoneCorrected, { phones: 1, owed: 700, told: 1 }],
  ['a phone’s model, corrected twice', twoPhones, modelCorrected, modelCorrected, { phones: 2, owed: 1800, told: 1 }],
  ['a phone, sold and sold', thePhone, phoneSold, phoneSold, { phones: -1, owes: 2000, owed: 900, told: 1 }],
  ['a phone, sold and sent back', thePhone, phoneSold, phoneSentBack, { phones: -1, owes: 1000, told: 1 }],
  ['a phone, sold and lost', thePhone, phoneSold, phoneLost, { phones: -1, owes: 1000, owed: 900, told: 1 }],
  ['a phone, sold and deleted', thePhone, phoneSold, phoneDeleted, { phones: -1, owes: 1000, told: 1 }],
  [
    'a phone, sold and its model corrected',
    twoPhones,
    phoneSold,
    modelCorrected,
    { phones: 1, owes: 1000, owed: 1800, told: 1 },
  ],
  [
    'a phone, taken in twice',
    theBill,
    phoneTakenIn,
    phoneTakenIn,
    { stock: 95, phones: 2, owes: 500, owed: 1800, told: 1 },
  ],
  ['a repair, handed over and marked ready', theRepair, repairDelivered, repairReady, {}],
  ['expired goods, thrown away twice', theBill, soapExpired, soapExpired, { stock: 0, owes: 500, told: 1 }],
  ['a service, deleted and deleted', theService, serviceDeleted, serviceDeleted, { told: 1 }],
  ['a service, deleted, and its bill returned', theService, serviceDeleted, returned, { told: 1 }],
  ['a customer deleted who is sold to', thePurchase, aliDeleted, sell, { stock: 115, owes: 500, owed: 1200 }],
  ['a shelf counted that was sold from', theBill, sell, count(90), { stock: 90, owes: 1000 }],
  ['a shelf counted that is sold from', theBill, count(90), sell, { stock: 85, owes: 1000 }],
  ['a shelf counted twice', theBill, count(90), count(90), { stock: 90, owes: 500 }],
]

/** Where the two counters and a third device send their changes. */
const lines: Record<string, Device['role'][]> = {
  'the Wi-Fi': ['hub', 'client', 'client'],
  'a server': ['off', 'off', 'off'],
  'the Wi-Fi and a server': ['hub', 'client', 'off'],
}

/** What each counter has in the end. `between` comes after the first of the two acts. */
async function play(
  roles: Device['role'][],
  order: number,
  [, before, here, there]: (typeof pairs)[number],
  between = async (_world: World, _one: Device, _copy: StoreCopy) => {},
): Promise<Outcome[]> {
  vi.spyOn(console, 'warn').mockReturnValue()
  const world = new World(1)
  const meet = async (devices = world.devices) => {
    for (let round = 0; round < 4; round++) {
      world.time += 60_000
      await world.syncAll(devices)
    }
  }
  try {
    world.mainDevice.isOn = roles[0] === 'hub'
    for (const role of roles) await world.addDevice(role)
    const [first, one, other] = world.devices
    const prices = { purchasePrice: 60, salePrice: 100, stockQuantity: 100 }
    first.do.saveProductEntry({ product: { name: 'Soap', ...prices } })
    first.do.addCustomer({ name: 'Ali' })
    first.do.addSupplier({ name: 'Karim' })
    before(first, 'before')
    await meet()
    const copy = copyStore(world.cloud)
    world.time += 60_000
    here(one, 'key1')
    await between(world, one, copy)
    world.time += 60_000
    there(other, 'key2')
    await meet([first, one, other].toSorted((a, b) => order * (world.devices.indexOf(a) - world.devices.indexOf(b))))
    expect(findDeviceDifferences(world.devices)).toEqual([])
    return world.devices.map((counter) => {
      const models = counter.rows(products).filter(({ name }) => name.startsWith(phone.model))
      return {
        stock: soap(counter).stockQuantity,
        phones: sumOf(models, ({ stockQuantity }) => stockQuantity),
        owes: ali(counter).balanceToGet,
        owed: karim(counter).balanceToGive,
        repairs: counter.docs(repairJobs).filter(({ status }) => status !== 'delivered').length,
        told: counter.docs(undoneDeeds).length,
      }
    })
  } finally {
    world.close()
  }
}

const nothing: Outcome = { stock: 100, phones: 0, owes: 0, owed: 0, repairs: 0, told: 0 }

for (const [line, roles] of Object.entries(lines))
  for (const order of [1, -1])
    test.each(pairs)(`over ${line}, ${order > 0 ? 'the first' : 'the second'} heard first: %s`, async (...pair) => {
      const outcome = { ...nothing, ...pair[4] }
      expect(await play(roles, order, pair)).toEqual(roles.map(() => outcome))
    })

/** What counts once. Of a model that both correct each counter makes a product, and a store that has lost the first keeps both. */
const once = pairs.filter(([name, , , , { told }]) => told && name !== 'a phone’s model, corrected twice')

test.each(once)('a server that was put back after the first act: %s', async (...pair) => {
  const found = await play(lines['a server'], -1, pair, async (world, one, copy) => {
    await world.syncAll([one])
    putBack(world.cloud, copy)
  })
  const { told: _told, ...outcome } = { ...nothing, ...pair[4] }
  for (const counter of found) expect(counter).toMatchObject(outcome)
})

test('an alert that somebody has seen does not come back with a counter that hears of the deed later', async () => {
  const world = new World(1)
  try {
    for (const role of lines['a server']) await world.addDevice(role)
    const [first, one, late] = world.devices
    first.do.addCustomer({ name: 'Ali' })
    first.do.addSupplier({ name: 'Karim' })
    thePhone(first, '')
    await world.syncAll()
    phoneSold(one, 'key1')
    phoneSold(first, 'key2')
    await world.syncAll([one, late, first, one])
    const [alert] = one.docs(undoneDeeds)
    one.do.deleteDoc(undoneDeeds.collection, alert.uid)
    await world.syncAll([one, late, late, one])
    expect(world.devices.map((counter) => counter.docs(undoneDeeds))).toEqual([[], [], []])
  } finally {
    world.close()
  }
})
