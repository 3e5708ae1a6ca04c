/*
 * Tests joining, syncing and the handover of the Main device role with real hubs and servers in
 * one process. newComputer puts a device together from a shop, a WiFi client, a hub and a server;
 * newMainDevice makes one that has the role and ten Chai, and joinTo pairs another with it. The
 * tests then sell single pieces, stop hubs or servers, and sync the computers in a chosen order.
 * The stock at the end tells whether a sale was lost or counted twice.
 */
import { randomUUID } from 'node:crypto'
import { cpSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { createServer } from 'node:http'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, onTestFinished, test, vi } from 'vitest'
import { hubOperations } from '#app/hubOperations.ts'
import { register } from '#core/account/signIn.ts'
import { signOutAndFlush } from '#core/account/signOutAndFlush.ts'
import { nodeFiles, openNodeSqlite } from '#core/database/files/nodeFiles.ts'
import { ShopStore } from '#core/database/ShopStore.ts'
import type { BusinessType } from '#core/kinds.ts'
import type { LanHubRecord } from '#core/sync/lanClient.ts'
import { setServerUrl, syncNow } from '#core/sync/runs/sync.ts'
import { probe } from '#hub/wifi/discovery.ts'
import { createHub } from '#hub/wifi/hubServer.ts'
import { LanBridge } from '#lan/LanBridge.ts'
import { pairByAddress, type WifiLogin } from '#lan/pairWithHub.ts'
import { WifiClient } from '#lan/WifiClient.ts'
import { openServer } from '#server/api.ts'
import { allData } from '#web/data.ts'
import { closeDevices, listen, openDevice } from '../openDevice.ts'

const folder = mkdtempSync(join(tmpdir(), 'tallivo-pairing-'))
// The devices have to be closed before the folder with their data goes.
afterAll(() => {
  closeDevices()
  rmSync(folder, { recursive: true })
})

/**
 * isDown destroys connections without an answer, as if the server could not be reached, while its
 * address stays valid for later. The clean-up is tied to the running test, so this has to be
 * called from within one.
 */
async function startServer(onThisComputer: boolean) {
  const api = openServer({ folder: join(folder, randomUUID()), onThisComputer })
  const http = await listen((request, response) => (server.isDown ? response.destroy() : api.handle(request, response)))
  const server = { address: http.address, isDown: false }
  onTestFinished(() => {
    http.close()
    api.close()
  })
  return server
}

/** A desktop program without its screen, with its built-in server. Only a shop in a folder can be copied. */
async function newComputer(port = 0, shopFolder = '', known?: Awaited<ReturnType<typeof startServer>>) {
  // A copied shop is given the server of the first one; other computers get a server of their own.
  const server = known ?? (await startServer(true))
  const hubFolder = join(folder, randomUUID())
  const hub = createHub(hubFolder, { port, searchPort: 0, listenAddress: '127.0.0.1' })
  // Finds nothing unless a test sets another answer. This keeps searches off the real network and
  // lets a test count them.
  const discover = vi.fn<() => Promise<LanHubRecord[]>>(async () => [])
  const host = hubOperations(hub, { discover, probe })
  // The client takes the shop as a function because the shop is made one line later and then gets
  // the client as its port.
  const wifi: WifiClient = new WifiClient(() => shop, new LanBridge(() => host))
  const shop = await openDevice(new ShopStore(nodeFiles(shopFolder), allData), server.address)
  shop.ports.lan = wifi
  // The shop and its client end first, as both may still turn to the hub.
  onTestFinished(async () => {
    shop.end()
    wifi.dispose()
    await hub.stop()
  })
  const profile = {
    shopName: 'Rehmat Store',
    ownerName: 'Ali',
    mobile: '',
    city: '',
    email: '',
    createdAt: 1,
  } as const
  const signUp = async (email = 'ali@shop.pk', businessType: BusinessType = 'general') =>
    expect(await register(shop, email, 'secret1', { ...profile, businessType })).toBeUndefined()
  // Maps product names to quantities, so one comparison also finds a missing or an extra product.
  const stock = () => Object.fromEntries(shop.products.rows.map((row) => [row.name, row.stockQuantity]))
  return { shop, wifi, hub, hubFile: join(hubFolder, 'lan_hub.sqlite'), server, discover, signUp, stock }
}
type Computer = Awaited<ReturnType<typeof newComputer>>

/**
 * The first sync runs against the computer's own server, the second with the role in place, so
 * that those who join find the shop's data at the hub.
 */
async function newMainDevice(port = 0): Promise<Computer> {
  const main = await newComputer(port)
  await main.signUp()
  await main.shop.db.saveProductEntry({ product: { name: 'Chai', stockQuantity: 10 } })
  await syncNow(main.shop)
  expect(await main.wifi.becomeMainDevice()).toBeUndefined()
  await syncNow(main.shop)
  return main
}

/**
 * Resolves to undefined on success and otherwise to the message for the user. Port and PIN are
 * read at the call, so main must have the role by then.
 */
const joinTo = (main: Computer, { wifi }: Computer, login?: WifiLogin) =>
  pairByAddress(wifi, `127.0.0.1:${main.wifi.hubInfo!.port}`, main.shop.prefs.text('lan_pin'), login)
/**
 * Agrees to give up the joining computer's own data. The first test shows that a computer without
 * an account is refused when this is left out.
 */
const mayAlwaysDiscard = { mayDiscard: async () => true }
/**
 * Sells one piece as a change of -1, not as a new quantity, so sales made apart add up: 10 with
 * one sale on each of two computers gives 8. Needs at least one product.
 */
const takeOne = ({ shop }: Computer) => shop.db.updateProduct(shop.products.rows[0].id, {}, -1)
/**
 * The order matters: syncAll(other, main) lets main fetch in the same pass what other has just
 * delivered.
 */
async function syncAll(...computers: Computer[]): Promise<void> {
  for (const { shop } of computers) await syncNow(shop)
}

test('a shop that began without any internet server brings everything to the one it gets later', async () => {
  const [main, other] = [await newMainDevice(), await newComputer()]
  expect(await joinTo(main, other)).toBe('Pehle login karein.')
  expect(await joinTo(main, other, mayAlwaysDiscard)).toBeUndefined()
  await syncAll(other)
  await takeOne(other)
  await syncAll(other, main)
  expect([other.shop.profile?.shopName, main.stock()]).toEqual(['Rehmat Store', { Chai: 9 }])

  const internet = await startServer(false)
  await setServerUrl(main.shop, internet.address)
  // Sold while main already has the internet server's address but no account there. The earlier
  // sale made 9, so 8 has to arrive in all three places.
  await takeOne(other)
  await syncAll(other)
  await main.signUp()
  await main.wifi.bridge.tick()
  // A change goes from the device to the hub, on to the internet server and back, so it takes
  // several rounds.
  for (let round = 0; round < 3; round++) {
    await main.wifi.flushHub()
    await syncAll(main, other)
  }
  await main.wifi.flushHub()
  // Has no contact with the hub, so its stock can come from the internet server alone.
  const elsewhere = await openDevice(new ShopStore(nodeFiles(), allData), internet.address)
  onTestFinished(() => elsewhere.end())
  await elsewhere.account.enter(await elsewhere.account.signIn({ email: 'ali@shop.pk', password: 'secret1' }))
  await syncNow(elsewhere)
  expect([main.stock(), other.stock(), elsewhere.products.rows[0].stockQuantity]).toEqual([{ Chai: 8 }, { Chai: 8 }, 8])
})

test('a shop that has only documents fills its Main device without any server', async () => {
  const [main, other] = [await newComputer(), await newComputer()]
  // No product is saved in this test. The profile must travel by itself, and a type other than the
  // default shows that it is the real one.
  await main.signUp('ali@shop.pk', 'medical')
  await syncNow(main.shop)
  // Cut before main takes the role, so the hub cannot fill itself from the server.
  main.server.isDown = true
  expect(await main.wifi.becomeMainDevice()).toBeUndefined()
  await syncNow(main.shop)
  expect(await joinTo(main, other, mayAlwaysDiscard)).toBeUndefined()
  await syncNow(other.shop)
  expect(other.shop.profile).toMatchObject({ shopName: 'Rehmat Store', businessType: 'medical' })
})

test('a removed device keeps its changes from its own built-in server, and delivers them when it joins again', async () => {
  const [main, other] = [await newMainDevice(), await newComputer()]
  // Gives the computer an account on its own server, so it can join without a login and has
  // something to fall back on after the removal.
  await other.signUp()
  await joinTo(main, other)
  await syncAll(other)
  const { port } = main.wifi.hubInfo!
  // Kept from before the removal, to show below that this PIN is refused afterwards. joinTo reads
  // the current one.
  const oldPin = main.shop.prefs.text('lan_pin')
  await main.wifi.removeDevice(main.hub.info()!.devices[0].token)
  await main.wifi.bridge.tick()
  // Sold after the removal, before the device has been told of it. The sale must stay pending
  // through the refusal.
  await takeOne(other)
  await syncAll(other, other)
  expect([other.wifi.role, other.shop.sync.pending > 0]).toEqual(['off', true])
  expect(other.shop.sync.text).toContain('Main device ne is device ko hata diya')
  expect(await pairByAddress(other.wifi, `127.0.0.1:${port}`, oldPin)).toContain('PIN ghalat hai')
  await joinTo(main, other)
  await syncAll(other, main)
  // 10 less the sale that waited on the removed device.
  expect(main.stock()).toEqual({ Chai: 9 })
})

test("another account's device is refused, and its unsent work only goes when the user agrees", async () => {
  const [main, other] = [await newMainDevice(), await newComputer()]
  await other.signUp('umar@shop.pk')
  expect(await joinTo(main, other)).toContain('Main device doosre account (a***@shop.pk) par hai')
  await syncAll(other)
  await other.shop.account.signOut()
  await other.shop.db.saveProductEntry({ product: { name: 'Cheeni' } })
  // When the user says no, nothing may have changed: no role, no account, and the product entered
  // without an account still there.
  expect(await joinTo(main, other, { mayDiscard: async () => false })).toBeDefined()
  expect([other.wifi.role, other.shop.account.currentUid, other.stock()]).toEqual(['off', undefined, { Cheeni: 0 }])
  // With consent Cheeni is dropped and the computer takes over the Main device's stock. Cheeni
  // must not turn up at main either.
  await joinTo(main, other, mayAlwaysDiscard)
  await syncAll(other, main)
  expect([main.stock(), other.stock()]).toEqual([{ Chai: 10 }, { Chai: 10 }])
})

test('signing out counts what waits on the Main device, after a last try to send it', async () => {
  const main = await newMainDevice()
  // Delivers what was there before, so what waits later stems from the sale made with the server
  // down.
  await main.wifi.flushHub()
  main.server.isDown = true
  await takeOne(main)
  // The result counts the changes that still wait. Here that is the sale; the second call, with
  // the server back, delivers it and reaches 0, and then the role is gone and the hub stopped.
  expect(await signOutAndFlush(main.shop, false)).toBeGreaterThan(0)
  main.server.isDown = false
  expect(await signOutAndFlush(main.shop, false)).toBe(0)
  expect([main.wifi.role, main.hub.running]).toEqual(['off', undefined])
})

test('a request that the Main device never answers ends as soon as it is found to be gone', async () => {
  const [main, other] = [await newMainDevice(), await newComputer()]
  await joinTo(main, other, mayAlwaysDiscard)
  await syncAll(other)
  // Resolves when the request has arrived, so main is certain to stop while that request is open.
  const asked = Promise.withResolvers<void>()
  const silent = await listen(() => asked.resolve())
  onTestFinished(silent.close)
  // Sends the shop's requests to the silent server, whatever address they were meant for.
  other.shop.ports.fetch = (_, init) => fetch(silent.address, init)
  const run = syncNow(other.shop)
  await asked.promise
  await main.wifi.stopLanSync()
  // Notices that the Main device is gone, and that must end the open request. Otherwise the wait
  // for the run would hang.
  await other.wifi.resolveEndpoint()
  await run
  expect(other.shop.sync).toMatchObject({ isSynced: false, text: expect.stringMatching(/^Offline/) })
})

test('an absent Main device is searched for once, not at every run', async () => {
  const [main, other] = [await newMainDevice(), await newComputer()]
  await joinTo(main, other, mayAlwaysDiscard)
  expect(await other.wifi.forwardPrint({})).toBe('Unknown action.')
  await syncAll(other)
  await main.wifi.stopLanSync()
  // Three runs against a stopped Main device. The search count below would be 3 if each run
  // searched.
  await syncAll(other, other, other)
  expect([other.discover.mock.calls.length, other.wifi.linked]).toEqual([1, false])
  expect(other.shop.sync.text).toBe('WiFi: Main device nahi mila - same WiFi check karein')
})

test('a device whose Main device begins on a new computer is told to join it', async () => {
  const [old, other] = [await newMainDevice(), await newComputer()]
  await joinTo(old, other, mayAlwaysDiscard)
  await syncAll(other)
  await old.wifi.stopLanSync()
  // Has the same account but a hub of its own, which does not know the token that the device got
  // from the old one.
  const replacement = await newMainDevice()
  // The search answers with a real probe of the new hub, so the device gets that hub's own record.
  other.discover.mockImplementation(async () => [(await probe('127.0.0.1', replacement.wifi.hubInfo!.port))!])
  await syncAll(other)
  // syncAll does not wait for this to be found out, hence the polling.
  await expect.poll(() => other.wifi.isForgotten).toBe(true)
  await syncAll(other)
  expect(other.shop.sync.text).toContain('us ki screen ka PIN likh kar dobara jorein')
  await joinTo(replacement, other)
  await syncAll(other)
  expect([other.shop.sync.isSynced, other.wifi.isForgotten]).toEqual([true, false])
})

test('another device takes the place of a broken Main device, with what all have sold since', async () => {
  const [main, second, third] = [await newMainDevice(), await newComputer(), await newComputer()]
  for (const other of [second, third]) await joinTo(main, other, mayAlwaysDiscard)
  await takeOne(main)
  await syncAll(main, second, third)
  // Stops the hub without telling main's client, as a breakdown would.
  await main.hub.stop()
  // Main's sale had made 9 on all three. These two sales are made without a hub and have to bring
  // 7.
  for (const other of [second, third]) await takeOne(other)
  await syncAll(second, third)
  expect(second.wifi.connected).toBe(false)

  expect(await second.wifi.becomeMainDevice()).toBeUndefined()
  await syncAll(second)
  expect(await joinTo(second, third)).toBeUndefined()
  // The third delivers its sale, the second takes it in, and the third then sees the result.
  await syncAll(third, second, third)
  expect([second.stock(), third.stock()]).toEqual([{ Chai: 7 }, { Chai: 7 }])
  expect(third.shop.sync.isSynced).toBe(true)
})

/**
 * The hubs are flushed before the shops sync, so a round ends with the computers reading what the
 * flush brought. Several rounds let a change pass through hub and server in both directions.
 */
async function settle(...computers: Computer[]): Promise<void> {
  for (let round = 0; round < 4; round++) {
    for (const { wifi } of computers) {
      await wifi.bridge.tick()
      await wifi.flushHub()
    }
    await syncAll(...computers)
  }
}

test('a new Main device that another one reaches before its own page keeps what that brings, also on a later server', async () => {
  const [main, away, other] = [await newMainDevice(), await newComputer(), await newComputer()]
  for (const device of [away, other]) await joinTo(main, device, mayAlwaysDiscard)
  await syncAll(away)
  // Sold after away has synced, so away still shows 10 when it takes the role.
  await takeOne(other)
  await syncAll(other)
  await main.hub.stop()
  await other.shop.db.saveProductEntry({ product: { name: 'Cheeni', stockQuantity: 3 } })
  await away.wifi.becomeMainDevice()
  // Away has not synced since it took the role, so other is the first to bring data to the new
  // hub. It knows the sale that away missed and the goods added without a hub, hence 9 and 3.
  await joinTo(away, other)
  await syncAll(other, away, other)
  expect([away.stock(), other.stock()]).toEqual(Array(2).fill({ Chai: 9, Cheeni: 3 }))

  const internet = await startServer(false)
  await setServerUrl(away.shop, internet.address)
  // Moving to a server that knows nothing of the shop must not add the stock a second time.
  await away.signUp()
  await settle(away, other)
  expect([away.stock(), other.stock()]).toEqual(Array(2).fill({ Chai: 9, Cheeni: 3 }))
})

test('a new Main device that signs in to the internet server later leaves the stock there as it is', async () => {
  const internet = await startServer(false)
  const [main, away] = [await newComputer(), await newComputer()]
  for (const { shop } of [main, away]) await setServerUrl(shop, internet.address)
  await main.signUp()
  await main.shop.db.saveProductEntry({ product: { name: 'Chai', stockQuantity: 10 } })
  await main.wifi.becomeMainDevice()
  await settle(main)
  await joinTo(main, away, mayAlwaysDiscard)
  await syncAll(away)
  // it has been one before
  await away.wifi.becomeMainDevice()
  await syncAll(away)
  await joinTo(main, away)
  await syncAll(away)
  // settle() carries this sale to the internet server. Away does not sync, so it still knows
  // nothing of it.
  await takeOne(main)
  await settle(main)
  await main.hub.stop()
  // Away goes from 10 to 9 by itself, and the internet server stands at 9 because of main's sale.
  // Both together make 8.
  await takeOne(away)
  await away.wifi.becomeMainDevice()
  await syncAll(away)
  const { account } = away.shop
  // The account on the internet server is entered after away has worked as Main device, so its
  // data meets a stock that is already there.
  await account.enter(await account.signIn({ email: 'ali@shop.pk', password: 'secret1' }))
  await settle(away)
  expect(away.stock()).toEqual({ Chai: 8 })
})

// The role goes from main to other, back to main and to other again, with one sale in each of the
// two middle turns: 10 - 2 = 8.
test('a computer that takes the place of the Main device for the second time counts nothing twice, also on a later server', async () => {
  const [main, other] = [await newMainDevice(), await newComputer()]
  await joinTo(main, other, mayAlwaysDiscard)
  await syncAll(other)
  await main.wifi.stopLanSync()
  await other.wifi.becomeMainDevice()
  await syncAll(other)
  await takeOne(other)
  await syncAll(other)
  await joinTo(other, main)
  await syncAll(main)
  await main.wifi.becomeMainDevice()
  await syncAll(main)
  await joinTo(main, other)
  await takeOne(main)
  await syncAll(main, other)
  await main.hub.stop()
  // This hub still has its file from the first turn. What it held then must not be added to what
  // the shop brings now.
  await other.wifi.becomeMainDevice()
  await syncAll(other, other)
  expect(other.stock()).toEqual({ Chai: 8 })

  const internet = await startServer(false)
  await setServerUrl(other.shop, internet.address)
  await other.signUp()
  await settle(other)
  expect(other.stock()).toEqual({ Chai: 8 })
})

test('beside a new Main device the old one is one again: who turns from it to the new one counts nothing twice', async () => {
  const [old, main, other] = [await newMainDevice(), await newComputer(), await newComputer()]
  for (const device of [main, other]) await joinTo(old, device, mayAlwaysDiscard)
  await syncAll(main, other)
  await old.wifi.stopLanSync()
  await main.wifi.becomeMainDevice()
  await syncAll(main)
  // The one sale in this test, so 9 is right wherever it is counted once.
  await takeOne(main)
  await syncAll(main, old)
  await joinTo(main, old)
  await syncAll(old)
  // From here two hubs run for the same shop, and both know of the sale.
  await old.wifi.becomeMainDevice()
  await syncAll(old)
  await joinTo(old, other)
  await syncAll(other)
  // Other learned of the sale from old and now turns to main, which has it already. Counted again
  // it would give 8.
  await joinTo(main, other)
  await syncAll(other, main)
  expect([old, main, other].map(({ stock }) => stock())).toEqual(Array(3).fill({ Chai: 9 }))
})

test('a device that was away takes the place of the Main device, and the old one takes it back', async () => {
  const computers = [await newMainDevice(), await newComputer(), await newComputer()]
  const [main, away, other] = computers
  for (const device of [away, other]) await joinTo(main, device, mayAlwaysDiscard)
  await syncAll(away)
  await takeOne(other)
  await syncAll(other, main)
  await takeOne(main)
  await syncAll(main)
  await main.hub.stop()

  // Away has heard of neither earlier sale and shows 9 after its own. Other then brings its sale,
  // which makes 8, while main's is still missing.
  await takeOne(away)
  await away.wifi.becomeMainDevice()
  await syncAll(away)
  await joinTo(away, other)
  await syncAll(other, away)
  expect([away.stock(), other.stock()]).toEqual([{ Chai: 8 }, { Chai: 8 }])

  // The old hub runs once more and stops again before main joins away. Main then brings its sale,
  // which makes 7.
  await main.wifi.startHub()
  await main.wifi.flushHub()
  await main.wifi.stopLanSync()
  await syncAll(main)
  await joinTo(away, main)
  await syncAll(main, away, other)
  expect(computers.map(({ stock }) => stock())).toEqual([{ Chai: 7 }, { Chai: 7 }, { Chai: 7 }])

  await takeOne(other)
  await syncAll(other, main)
  await away.hub.stop()
  await syncAll(main)
  await main.wifi.becomeMainDevice()
  // Lets the first sync in the new role fail in the network. The next one has to finish the work
  // without counting anything twice.
  main.shop.ports.fetch = () => Promise.reject(new TypeError('Failed to fetch'))
  await syncAll(main)
  main.shop.ports.fetch = undefined
  await syncAll(main)
  for (const device of [away, other]) await joinTo(main, device)
  // Other's last sale had made 6, and this one makes 5.
  await takeOne(main)
  await syncAll(main, away, other)
  expect(computers.map(({ stock }) => stock())).toEqual([{ Chai: 5 }, { Chai: 5 }, { Chai: 5 }])
})

test.each([
  ['without accounts of their own', false],
  ['with accounts of their own, and older data on their own servers', true],
])(
  'the old Main device is repaired and is one again: the others, %s, bring what was sold meanwhile',
  async (_, areOwn) => {
    const computers = [await newMainDevice(), await newComputer(), await newComputer()]
    const [old, next, other] = computers
    for (const device of [next, other]) {
      if (areOwn) {
        // The device joins, leaves and syncs with its own server again, so that server keeps an
        // older state of the same stock. Its later return must not bring that state back.
        await device.signUp()
        await joinTo(old, device)
        await syncAll(device)
        await device.wifi.stopLanSync()
        await syncAll(device)
      }
      await joinTo(old, device, mayAlwaysDiscard)
      await syncAll(device)
    }
    await takeOne(other)
    await syncAll(other, ...computers)
    await old.hub.stop()
    await next.wifi.becomeMainDevice()
    await syncAll(next)
    expect(next.stock()).toEqual({ Chai: 9 })
    await joinTo(next, other)
    // Two sales that the old Main device cannot know, from 9 down to 7. Next syncs first and last,
    // so it ends with other's sale too.
    for (const device of [next, other]) await takeOne(device)
    await syncAll(next, other, next)
    await next.hub.stop()

    await old.wifi.startHub()
    // Old was stopped at 9 and sells to 8. The two sales made meanwhile then have to bring it to
    // 6, not overwrite its own.
    await takeOne(old)
    await syncAll(old)
    for (const device of [next, other]) {
      await joinTo(old, device)
      await syncAll(device)
    }
    await old.wifi.flushHub()
    await syncAll(...computers)
    expect(computers.map(({ stock }) => stock())).toEqual(Array(3).fill({ Chai: 6 }))

    // Makes 5, and next has to arrive there although its hub file dates from its first turn.
    await takeOne(other)
    await syncAll(other, next)
    await old.hub.stop()
    await next.wifi.becomeMainDevice()
    await syncAll(next)
    await joinTo(next, other)
    await syncAll(other, next)
    expect([next.stock(), other.stock()]).toEqual(Array(2).fill({ Chai: 5 }))
  },
)

test('who was away leaves the stock as it is at a new Main device that had an account of its own', async () => {
  const [old, next, away] = [await newMainDevice(), await newComputer(), await newComputer()]
  await next.signUp()
  for (const device of [next, away]) await joinTo(old, device, mayAlwaysDiscard)
  await syncAll(next, away)
  // Away has synced at 10 and does not hear of this sale until it joins next. It brings nothing
  // new, so its older 10 must not change the 9.
  await takeOne(next)
  await syncAll(next)
  await old.hub.stop()
  await next.wifi.becomeMainDevice()
  await syncAll(next)
  await joinTo(next, away)
  await syncAll(away, next)
  expect([next.stock(), away.stock()]).toEqual(Array(2).fill({ Chai: 9 }))
})

test('a computer that left the Main device and sold alone brings the stock of that when it joins again', async () => {
  const [main, other] = [await newMainDevice(), await newComputer()]
  await other.signUp()
  await joinTo(main, other)
  await syncAll(other)
  // From here the two are apart. Each sells one and shows 9, and joining has to combine the two
  // sales to 8.
  await other.wifi.stopLanSync()
  for (const device of [other, main]) {
    await takeOne(device)
    await syncAll(device)
  }
  await joinTo(main, other)
  await syncAll(other, main)
  expect([main.stock(), other.stock()]).toEqual(Array(2).fill({ Chai: 8 }))
})

test('a Main device whose documents are damaged gets them from its devices, which need not join again', async () => {
  // Silences the error output while this test works with a damaged database.
  const said = vi.spyOn(console, 'error').mockReturnValue()
  onTestFinished(() => said.mockRestore())
  // Finds a free port and gives it back, so main's hub has a fixed number. After its restart the
  // hub is at the same address, and the device needs no new pairing.
  const free = await listen(() => {})
  free.close()
  const [main, other] = [await newMainDevice(Number(new URL(free.address).port)), await newComputer()]
  await joinTo(main, other, mayAlwaysDiscard)
  await syncAll(other)
  // the internet server does not hear of this one
  main.server.isDown = true
  await takeOne(other)
  await syncAll(other, main)
  await main.hub.stop()
  const database = openNodeSqlite(main.hubFile)
  const [{ page }] = database.all<{ page: number }>("SELECT rootpage AS page FROM sqlite_master WHERE name = 'docs'")
  database.close()
  // Overwrites the first page of the docs table. Pages count from 1, so page 5 would be the bytes
  // from 16384 up to 20480. This expects a page size of 4096.
  const bytes = readFileSync(main.hubFile).fill('x', (page - 1) * 4096, page * 4096)
  writeFileSync(main.hubFile, bytes)
  // Sold while the hub is off. With the earlier sale, whose documents the hub has just lost, the
  // stock must come back as 8.
  await takeOne(other)
  main.server.isDown = false
  await main.wifi.becomeMainDevice()
  for (let round = 0; round < 3; round++) {
    await syncAll(other, main)
    await main.wifi.flushHub()
  }
  expect([main.stock(), other.stock()]).toEqual([{ Chai: 8 }, { Chai: 8 }])
})

test('whoever answers for a Main device that is off gets neither the token nor the bills', async () => {
  const [main, other] = [await newMainDevice(), await newComputer()]
  await joinTo(main, other, mayAlwaysDiscard)
  await syncAll(other)
  const { hubId, port } = main.wifi.hubInfo!
  await main.hub.stop()
  const heard: (string | undefined)[] = []
  // Listens at the hub's old port and repeats its id, so a matching id must not be enough. It
  // notes the authorization header of what reaches it.
  const impostor = createServer((request, response) => {
    heard.push(request.headers.authorization)
    response.end(JSON.stringify({ ok: true, app: 'POS LAN Hub', hubId, counter: 1 }))
  }).listen(port, '127.0.0.1')
  onTestFinished(() => void impostor.close().closeAllConnections())
  await takeOne(other)
  await syncAll(other)
  expect(other.shop.sync.text).toContain('Main device nahi mila')
  const found = other.wifi.pairedHub!
  // The same record under another host name. A search result like this must not replace the stored
  // pairing.
  other.discover.mockImplementation(async () => [{ ...found, host: 'localhost' }])
  await other.wifi.searchMainDevice()
  expect(other.wifi.pairedHub).toEqual(found)
  expect(heard.filter(Boolean)).toEqual([])
  // Without this the check above would also pass if nobody had asked at all.
  expect(heard.length).toBeGreaterThan(0)
})

test.each([
  ['goes on selling, and both are joined later', true],
  ['never runs again after all', false],
])('a copy on another computer counts all that it sells, where the first one %s', async (_, isThere) => {
  const [place, copied] = [join(folder, randomUUID()), join(folder, randomUUID())]
  const [first, other] = [await newComputer(0, place), await newComputer()]
  await first.signUp()
  // The folder remembers the name it has settled on, and its copy carries that along. Settling the
  // copy on another name therefore returns true below.
  await first.shop.db.settleOn('board')
  await first.shop.db.saveProductEntry({ product: { name: 'Chai', stockQuantity: 10 } })
  await syncAll(first)
  cpSync(place, copied, { recursive: true })
  // Uses the first one's server, so both copies of the shop start from the same account and the
  // same server data.
  const copy = await newComputer(0, copied, first.server)
  expect(await copy.shop.db.settleOn('another')).toBe(true)
  // "Dono par"
  await copy.wifi.leaveMainDevice()
  await takeOne(copy)
  await syncAll(copy)
  // The copy's sale has to be kept for the Main device that comes later.
  expect(copy.shop.sync.pending).toBeGreaterThan(0)

  if (isThere) await takeOne(first)
  // If the first one goes on, it becomes Main device and the copy joins it: two sales, 8 left.
  // Otherwise the copy takes the role and a new computer joins it: one sale, 9 left.
  const [main, joining] = isThere ? [first, copy] : [copy, other]
  await main.wifi.becomeMainDevice()
  await syncAll(main)
  await joinTo(main, joining, mayAlwaysDiscard)
  await syncAll(joining, main)
  expect([main.stock(), joining.stock()]).toEqual(Array(2).fill({ Chai: isThere ? 8 : 9 }))
})
