import { expect, test } from 'vitest'
import type { DataMap } from '#core/database/field.ts'
import { accepted } from '#core/database/refusal.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { hardware } from '#editions/hardware/kind.ts'
import { booksStore } from '#editions/shopTemplate/BooksStore.ts'
import { totalQty } from '#editions/shopTemplate/stock/stock.ts'
import { periodRange } from '#kit/formats/periodRange.ts'
import { NotForThisKind } from './Counter.ts'
import { databaseBackup } from './kinds/backups.ts'
import { kinds } from './kinds.ts'
import { busyDay } from './laws.ts'
import { openShop, type Shop } from './openShop.ts'

/** Done before the copy was made; what is given back is done after it. */
const deeds: ((shop: Shop) => Promise<() => Promise<unknown>>)[] = [
  async (shop) => {
    const bill = await shop.sell(5, 'cash')
    return () => shop.takeBack(bill)
  },
  async (shop) => {
    await shop.sell(3, 'udhaar')
    const payment = await shop.receive(500, 'cash')
    return () => shop.deletePayment(payment)
  },
  async (shop) => {
    const purchase = await shop.buy(10, 1_000)
    return () => shop.deletePurchase(purchase)
  },
  async (shop) => {
    const expense = await shop.spendOn(periodRange('today'), 300)
    return () => shop.deleteExpense(expense)
  },
  async (shop) => () => shop.sell(2, 'udhaar'),
  async (shop) => () => shop.openAli(700),
  async (shop) => () => shop.openKarim(700),
]

/** Nothing where the kind does not have it. */
const ifItCan = <T>(deed: Promise<T>) =>
  deed.catch((error) => {
    if (!(error instanceof NotForThisKind)) throw error
  })

test.each(Object.entries(kinds))('%s: a backup that is restored undoes nothing done since', async (_, kind) => {
  const { shop, device, meet } = await openShop(kind, { backsUp: true })
  const copies = databaseBackup(device)
  const later: (() => Promise<unknown>)[] = []
  for (const deed of deeds) later.push((await ifItCan(deed(shop))) ?? (async () => {}))
  await meet()
  const copy = await copies.backUp()
  const file = await shop.backUp()
  for (const deed of later) await ifItCan(Promise.resolve().then(deed))
  const before = shop.figures()
  if (typeof file === 'string') {
    // a file of documents goes into the running shop, whether or not it was online since
    await shop.restore(file)
    shop.says(before)
    await meet()
    await shop.restore(file)
    shop.says(before)
  }
  await meet()
  await copies.restore(copy)
  await meet()
  shop.says(before)
})

test('goods that were deleted since a daily copy come back with their stock, and corrected ones keep theirs', async () => {
  const { device, meet } = await openShop(kinds.hardware, { backsUp: true })
  const { db } = booksStore(device, hardware)
  const [deleted, corrected] = ['pipe', 'tile'].map(hardware.families.items.keyOf)
  for (const uid of [deleted, corrected]) accepted(await db.addItem(uid, { name: uid, retail: 90, openD: 40 }))
  await meet()
  const copy = await databaseBackup(device).backUp()
  accepted(await db.deleteItem(deleted))
  accepted(await db.changeItem(corrected, { retail: 900, openD: 55 }))
  await meet()
  await databaseBackup(device).restore(copy)
  await meet()
  const now = booksStore(device, hardware)
  const shown = [deleted, corrected].map((uid) => [now.items.get(uid)?.retail, totalQty(now, uid)])
  expect(shown).toEqual([
    [90, 40],
    [90, 55],
  ])
})

test.each(Object.entries(kinds))('%s: a new computer shows what the daily copy had', async (_, kind) => {
  const { shop, device } = await openShop(kind, { backsUp: true })
  await busyDay(shop)
  const copy = await databaseBackup(device).backUp()
  const anew = await openShop(kind, { backsUp: true, isEmpty: true })
  await databaseBackup(anew.device).restore(copy)
  await anew.meet()
  anew.shop.says(shop.figures())
})

test.each([
  ['auto parts', 'ap_cfg', 'pin', ''],
  ['restaurant', 'qd_cfg', 'adminPin', 'user_'],
  ['air tickets', 'zv_cfg', 'adminPass', 'user_'],
  ['tour operator, tickets', 'jd_cfg', 'admin_pass', 'usr_'],
])(
  '%s: a daily copy brings its password and its staff only to a new computer',
  async (name, collection, key, staff) => {
    const people = staff ? ['sana', 'bilal'] : []
    const { device } = await openShop(kinds[name], { backsUp: true })
    const write = (uid: string, data: DataMap) => device.db.upsertDoc({ collection, uid, data })
    const loginsAt = async ({ db }: ShopController) => [
      (await db.storedDoc(collection, 'set_main'))?.data[key],
      ...(await Promise.all(people.map(async (id) => !!(await db.storedDoc(collection, staff + id))))),
    ]
    await write('set_main', { [key]: 'old' })
    await write(`${staff}sana`, { name: 'Sana' })
    const copy = await databaseBackup(device).backUp()
    await write('set_main', { [key]: 'new' })
    await write(`${staff}bilal`, { name: 'Bilal' })
    await device.db.deleteDoc(collection, `${staff}sana`)
    await databaseBackup(device).restore(copy)
    expect(await loginsAt(device)).toEqual(['new', false, true].slice(0, people.length + 1))
    const anew = await openShop(kinds[name], { backsUp: true, isEmpty: true })
    await databaseBackup(anew.device).restore(copy)
    expect(await loginsAt(anew.device)).toEqual(['old', true, false].slice(0, people.length + 1))
  },
)
