/*
 * Runs shop devices against servers started in this process, and checks what becomes of a shop's
 * data when users sign in and out, change servers, or lose or damage files. The setup makes a new
 * folder and one server, which is `servers[0]` in every test. `newDevice` connects to it through
 * `send`, which fails while `isOffline` is set. Since changes travel with `syncNow`, a test often
 * syncs one device and then looks at a second one, or at a new login, to see what the server
 * holds.
 */
import { randomUUID } from 'node:crypto'
import { readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { login, register, sendPasswordReset } from '#core/account/signIn.ts'
import { signOutAndFlush } from '#core/account/signOutAndFlush.ts'
import { nodeFiles } from '#core/database/files/nodeFiles.ts'
import { accepted } from '#core/database/refusal.ts'
import { ShopStore } from '#core/database/ShopStore.ts'
import { addToCart } from '#core/sales/cart/cart.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { setServerUrl, syncNow } from '#core/sync/runs/sync.ts'
import { seededKey } from '#core/sync/syncKeys.ts'
import { openServer } from '#server/api.ts'
import { allData } from '#web/data.ts'
import { listen, openDevice } from './openDevice.ts'

/**
 * The address outlives `loseData` and `damage`, so to a device it is still the same server, only
 * with other contents.
 */
interface TestServer {
  address: string
  stop(): void
  loseData(): void
  /** Breaks files of the server while it is off, and starts it again. */
  damage(file: RegExp, how: (bytes: Buffer) => Buffer): void
}

/**
 * Shared by the helpers below and set anew before each test, so no server, file or offline state
 * carries over.
 */
let folder: string
let servers: TestServer[]
let isOffline: boolean

/** One that many devices use, or that of the desktop program. */
async function startServer(onThisComputer = false, now = Date.now): Promise<TestServer> {
  // Both `place` and `api` are replaced while the server runs: `open` reads the current folder,
  // and the listener looks up the current `api` for each request.
  let place = join(folder, randomUUID())
  const open = () => openServer({ folder: place, onThisComputer, isFromOwnWindow: () => true, now })
  let api = open()
  const { address, close } = await listen((request, response) => api.handle(request, response))
  const server = {
    address,
    stop() {
      // Closes the listener first, so that no new connection arrives for an `api` that is already
      // closed.
      close()
      api.close()
    },
    loseData() {
      api.close()
      // A new, unused folder stands for the loss: accounts and documents are gone, while the
      // address remains.
      place = join(folder, randomUUID())
      api = open()
    },
    damage(file: RegExp, how: (bytes: Buffer) => Buffer) {
      // The files are closed before they are rewritten and opened again afterwards, so the server
      // meets the damage as it would at a start.
      api.close()
      for (const path of readdirSync(place, { recursive: true, encoding: 'utf8' }).filter((name) => file.test(name)))
        writeFileSync(join(place, path), how(readFileSync(join(place, path))))
      api = open()
    },
  }
  servers.push(server)
  return server
}

// The folder must exist before `startServer`, which puts the server's own folder inside it.
beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'account-'))
  servers = []
  isOffline = false
  await startServer()
})
afterEach(async () => {
  // Servers let go of their files before the folder is removed.
  for (const server of servers) server.stop()
  await rm(folder, { recursive: true })
})

/**
 * Rejects with a `TypeError`, as `fetch` does when the network fails. The flag is read on each
 * request, so a test can go offline and back with the same device.
 */
const send: typeof fetch = (input, init) =>
  isOffline ? Promise.reject(new TypeError('fetch failed')) : fetch(input, init)

/**
 * The default store is made anew on each call, so two devices share data only through the server
 * unless a test hands them the same store.
 */
const newDevice = (store = new ShopStore(nodeFiles(), allData)) => openDevice(store, servers[0].address, send)

const profile = {
  shopName: 'Bismillah Store',
  ownerName: 'Ali',
  mobile: '0300 1234567',
  city: 'Lahore',
  email: 'ali@shop.pk',
  businessType: 'general',
  createdAt: 1,
}
const signUp = (shop: ShopController, email = 'ali@shop.pk') => register(shop, email, 'secret1', profile)
const names = (shop: ShopController) => shop.products.rows.map((product) => product.name)

test('a second device of the account gets the shop, its kind and its name on bills', async () => {
  const [first, second] = [await newDevice(), await newDevice()]
  expect(await signUp(first)).toBeUndefined()
  expect(first.sync.firstRunDone).toBe(true)
  await first.db.saveProductEntry({ product: { name: 'Chai', stockQuantity: 5 } })
  await syncNow(first)
  expect(first.sync).toMatchObject({
    isSynced: true,
    pending: 0,
    text: expect.stringMatching(/^All data synced with internet server/),
  })
  // Spaces around the e-mail and capitals in it must not keep the user from the account.
  expect(await login(second, ' ALI@shop.pk ', 'secret1')).toBeUndefined()
  await syncNow(second)
  expect(names(second)).toEqual(['Chai'])
  // Neither value was set on the second device: both come from the profile given at sign-up on the
  // first.
  expect([second.businessKind, second.prefs.businessName]).toEqual(['general', 'Bismillah Store'])
})

test('a sign-up that fails once its account is made leaves the user signed in', async () => {
  const shop = await newDevice()
  // An undefined city makes the sign-up fail at a point where the account already exists.
  const notStorable = { ...profile, city: undefined as never }
  expect(await register(shop, 'ali@shop.pk', 'secret1', notStorable)).toMatch('failed')
  expect(shop.account.email).toBe('ali@shop.pk')
})

test('a device that signs in while the first one still uploads learns at once what kind of shop it is', async () => {
  const line = Promise.withResolvers<void>()
  let commits = 0
  // Lets the first commit through and holds later ones until `line` is resolved. Only commits are
  // counted, because `&&` skips the increment for other requests.
  const slow: typeof fetch = async (input, init) => {
    if (String(input).includes('action=commit') && ++commits > 1) await line.promise
    return fetch(input, init)
  }
  const first = await openDevice(new ShopStore(nodeFiles(), allData), servers[0].address, slow)
  await first.db.saveProductEntry({ product: { name: 'Chai' } })
  await signUp(first)
  // Waits until the second commit has been sent and hangs; from here on the first device is in the
  // middle of its upload.
  await expect.poll(() => commits).toBe(2)
  const second = await newDevice()
  await login(second, 'ali@shop.pk', 'secret1')
  await syncNow(second)
  // The kind of shop is already known although no product has arrived.
  expect([second.businessKind, names(second)]).toEqual(['general', []])
  line.resolve()
  await syncNow(first)
  await syncNow(second)
  expect(names(second)).toEqual(['Chai'])
})

test('a sign-out with unsent changes names their number and keeps them', async () => {
  const shop = await newDevice()
  await signUp(shop)
  await syncNow(shop)
  isOffline = true
  await shop.db.saveProductEntry({ product: { name: 'Chai' } })
  await shop.db.saveProductEntry({ product: { name: 'Cheeni' } })
  // The answer is the number of unsent changes, here the two products. The user stays signed in
  // and the products stay on the device.
  expect(await signOutAndFlush(shop, false)).toBe(2)
  expect(shop.sync.text).toBe('Offline: 2 change(s) not uploaded yet')
  expect([names(shop), shop.account.email]).toEqual([['Chai', 'Cheeni'], 'ali@shop.pk'])
  isOffline = false
  // Back online, the same call uploads first and then empties the device; the login below finds
  // both products on the server.
  expect(await signOutAndFlush(shop, false)).toBe(0)
  expect([names(shop), shop.account.currentUid, shop.profile]).toEqual([[], undefined, undefined])
  await login(shop, 'ali@shop.pk', 'secret1')
  await syncNow(shop)
  expect(names(shop)).toEqual(['Chai', 'Cheeni'])
})

test("nobody gets another account's data, and its unsent changes only go when the user says so", async () => {
  const shop = await newDevice()
  // Makes the other account and leaves it, so that it exists on the server when this device later
  // wants to change over to it.
  await signUp(shop, 'b@shop.pk')
  await signOutAndFlush(shop, true)
  await signUp(shop)
  // What follows is made offline, so it exists on this device alone.
  isOffline = true
  addToCart(shop, accepted(await shop.db.saveProductEntry({ product: { name: 'Chai', stockQuantity: 1 } })), 1)
  expect(shop.cart.lines).toHaveLength(1)
  await shop.prefs.set({ currency_symbol: 'AED' })
  // The login ended by itself: the data stays, without an owner at the counter.
  await shop.account.signOut()
  isOffline = false
  // Without consent the login is refused with the number of changes that would be lost, and nobody
  // is signed in.
  expect(await login(shop, 'b@shop.pk', 'secret1')).toEqual({ unsent: 3 })
  expect([names(shop), shop.account.currentUid]).toEqual([['Chai'], undefined])
  // Consent alone removes nothing: with a wrong password the data must still be there afterwards.
  expect(await login(shop, 'b@shop.pk', 'wrong', true)).toBe('Email ya password ghalat hai.')
  expect(names(shop)).toEqual(['Chai'])
  expect(await login(shop, 'b@shop.pk', 'secret1', true)).toBeUndefined()
  await syncNow(shop)
  expect([names(shop), shop.cart.lines, shop.profile?.email]).toEqual([[], [], 'ali@shop.pk'])
  // The currency set to AED under the first account must not carry over either.
  expect(shop.prefs.currencySymbol).toBe('PKR')
})

test('a new server address asks for a sign-up there and keeps the data, which other devices find there', async () => {
  const shop = await newDevice()
  await signUp(shop)
  await shop.db.saveProductEntry({ product: { name: 'Chai', stockQuantity: 5 } })
  await syncNow(shop)
  const { address } = await startServer()
  // Changing the server ends the login but leaves the products on the device.
  await setServerUrl(shop, address)
  expect([shop.account.currentUid, names(shop)]).toEqual([undefined, ['Chai']])
  // Mistyped there, the e-mail would be another account: nothing goes unasked.
  expect(await signUp(shop, 'alli@shop.pk')).toEqual({ unsent: 3 })
  // The same e-mail as before counts as the same owner, so the data goes up without a question.
  expect(await signUp(shop)).toBeUndefined()
  await syncNow(shop)
  expect(names(shop)).toEqual(['Chai'])
  const second = await newDevice()
  // `newDevice` points at the first server, so this device has to be sent to the new one before it
  // logs in.
  await second.prefs.set({ server_url: address })
  await login(second, 'ali@shop.pk', 'secret1')
  await syncNow(second)
  expect(second.products.rows[0]).toMatchObject({ name: 'Chai', stockQuantity: 5 })
})

test('the server of the own computer takes over what went past it, and forgets what was deleted meanwhile', async () => {
  const own = await startServer(true)
  const shop = await newDevice()
  await setServerUrl(shop, own.address)
  await signUp(shop)
  const deleted = accepted(await shop.db.saveProductEntry({ product: { name: 'Purana' } }))
  const kept = accepted(await shop.db.saveProductEntry({ product: { name: 'Chai', stockQuantity: 5 } }))
  await syncNow(shop)
  // On this second server the shop goes on without its own computer: one product is deleted there
  // and the other goes from 5 to 3.
  await setServerUrl(shop, (await startServer()).address)
  await signUp(shop)
  await syncNow(shop)
  await shop.db.deleteProduct(deleted.id)
  await shop.db.adjustStock(kept.id, -2, '')
  await syncNow(shop)
  // Returns without a new sign-up. The own server still has the old state, with both products and
  // a stock of 5.
  await setServerUrl(shop, own.address)
  await syncNow(shop)
  expect([shop.account.email, shop.products.rows]).toMatchObject(['ali@shop.pk', [{ name: 'Chai', stockQuantity: 3 }]])
  // Signing out empties the device, so the rows seen after the next login come from the server and
  // prove that it took over the changes.
  await signOutAndFlush(shop, false)
  await login(shop, 'ali@shop.pk', 'secret1')
  await syncNow(shop)
  expect(shop.products.rows).toMatchObject([{ name: 'Chai', stockQuantity: 3 }])
})

test('a device that comes back to a server finds there what others did meanwhile', async () => {
  const [first, second] = [await newDevice(), await newDevice()]
  await signUp(first)
  await first.db.saveProductEntry({ product: { name: 'Chai', stockQuantity: 5 } })
  await syncNow(first)
  await login(second, 'ali@shop.pk', 'secret1')
  // The first device moves away while the second stays with the old server and adds a product
  // there.
  await setServerUrl(first, (await startServer()).address)
  await signUp(first)
  await syncNow(first)
  await second.db.saveProductEntry({ product: { name: 'Cheeni' } })
  await syncNow(second)
  // `servers[0]` is still the server of the setup; the one started above was added behind it.
  await setServerUrl(first, servers[0].address)
  await syncNow(first)
  expect([names(first), names(second)]).toEqual([
    ['Chai', 'Cheeni'],
    ['Chai', 'Cheeni'],
  ])
})

test('a device whose clock is wrong says so until it is right, and no other does', async () => {
  // The server's clock reads this variable on each call, so the test can move it while the server
  // runs.
  let ahead = 0
  const { address } = await startServer(false, () => Date.now() + ahead)
  const shop = await openDevice(new ShopStore(nodeFiles(), allData), address, send)
  const warn = vi.spyOn(shop.ports, 'warn')
  await signUp(shop)
  await syncNow(shop)
  expect(warn).not.toHaveBeenCalled()
  // One day in milliseconds. Three syncs with that difference must give one warning, not three.
  ahead = 86_400_000
  for (let time = 0; time < 3; time++) await syncNow(shop)
  expect(warn.mock.calls).toEqual([[expect.stringContaining('Ghariyan alag hain')]])
})

test('a shop whose own computer has lost the accounts is told the way back, and finds all its data', async () => {
  const said = vi.spyOn(console, 'error').mockReturnValue()
  onTestFinished(() => said.mockRestore())
  const server = await startServer(true)
  const shop = await openDevice(new ShopStore(nodeFiles(), allData), server.address, send)
  await signUp(shop)
  await shop.db.saveProductEntry({ product: { name: 'Chai', stockQuantity: 5 } })
  await syncNow(shop)
  // The server knows its accounts at this point, so an unknown e-mail is answered with advice to
  // check the spelling. After the damage the advice has to be another.
  expect(await login(shop, 'alli@shop.pk', 'secret1')).toContain('Email dobara dekhein')
  // as on a Main device, whose other server lies in the same folder
  await shop.prefs.set({ [seededKey(`${shop.account.currentUid}@lan_hub`)]: true })
  server.damage(/server\.sqlite$/, overwritten)
  // The device learns of the lost accounts by syncing, which ends its login.
  await syncNow(shop)
  expect(shop.account.currentUid).toBeUndefined()
  for (const answer of [await login(shop, 'ali@shop.pk', 'secret1'), await sendPasswordReset(shop, 'ali@shop.pk')])
    expect(answer).toContain('"Free account banayein"')
  // with another e-mail than before, what is on this device alone would go
  expect(await signUp(shop, 'new@shop.pk')).toEqual({ unsent: expect.any(Number) })
  expect(await signUp(shop)).toBeUndefined()
  await syncNow(shop)
  expect(shop.products.rows).toMatchObject([{ name: 'Chai', stockQuantity: 5 }])
})

test('a server that lost everything gets it again from a device', async () => {
  const [first, second] = [await newDevice(), await newDevice()]
  await signUp(first)
  await first.db.saveProductEntry({ product: { name: 'Chai', stockQuantity: 5 } })
  await syncNow(first)
  // The device keeps its data while the server has none. The account is unknown there too, so the
  // login fails and the same e-mail can sign up again.
  servers[0].loseData()
  expect(await login(first, 'ali@shop.pk', 'secret1')).toBe('Email ya password ghalat hai.')
  expect(await signUp(first)).toBeUndefined()
  await syncNow(first)
  // The second device has never synced before, so what it shows can only have come through the
  // refilled server.
  await login(second, 'ali@shop.pk', 'secret1')
  await syncNow(second)
  expect(second.products.rows).toMatchObject([{ name: 'Chai', stockQuantity: 5 }])
})

/**
 * Keeps the length, so the file has its old size but no readable content.
 */
const overwritten = (bytes: Buffer) => Buffer.from('x'.repeat(bytes.length))
/** The first page still says what tables there are. */
const brokenBehindFirstPage = (bytes: Buffer) =>
  Buffer.concat([bytes.subarray(0, 4096), overwritten(bytes.subarray(4096))])

// The table is built while the module loads, so the damage functions must be defined above it. A
// sign-up is needed only where the file with the accounts is overwritten as a whole; losing its
// last 4096 bytes or the documents leaves the account usable.
test.each([
  { file: /server\.sqlite$/, how: overwritten, needsSignUp: true },
  { file: /server\.sqlite$/, how: (bytes: Buffer) => bytes.fill('x', bytes.length - 4096), needsSignUp: false },
  { file: /documents\.sqlite$/, how: overwritten, needsSignUp: false },
  { file: /documents\.sqlite$/, how: brokenBehindFirstPage, needsSignUp: false },
])(
  'a server whose $file is damaged ($how.name) begins anew, and the device fills it',
  async ({ file, how, needsSignUp }) => {
    const said = vi.spyOn(console, 'error').mockReturnValue()
    const [first, second] = [await newDevice(), await newDevice()]
    await signUp(first)
    await first.db.saveProductEntry({ product: { name: 'Chai', stockQuantity: 5 } })
    await syncNow(first)
    servers[0].damage(file, how)
    if (needsSignUp) expect(await signUp(first)).toBeUndefined()
    // A change made after the damage has to arrive together with the product that the server had
    // before it.
    await first.db.saveProductEntry({ product: { name: 'Cheeni' } })
    for (let time = 0; time < 3; time++) await syncNow(first)
    expect(first.sync.text).toMatch(/^All data synced/)
    expect(await login(second, 'ali@shop.pk', 'secret1')).toBeUndefined()
    await syncNow(second)
    expect(names(second).sort()).toEqual(['Chai', 'Cheeni'])
    expect(said).toHaveBeenCalledWith(expect.stringContaining('set aside'))
    said.mockRestore()
  },
)

/**
 * Overwrites only the 4096-byte blocks that contain this product's name. `subarray` shares its
 * memory with `bytes`, so filling a block changes the buffer that is returned. The closing quote
 * in the text keeps the match to exactly `Chai 20`.
 */
const brokenWhereTeaIs = (bytes: Buffer) => {
  for (let at = 0; at < bytes.length; at += 4096) {
    const page = bytes.subarray(at, at + 4096)
    if (page.includes('"name":"Chai 20"')) page.fill('x')
  }
  return bytes
}

test.each([
  { how: brokenWhereTeaIs, awayFirst: false },
  { how: brokenWhereTeaIs, awayFirst: true },
  { how: overwritten, awayFirst: false },
  { how: overwritten, awayFirst: true },
])(
  'a damaged server ($how.name) costs no stock, also when who was away comes first ($awayFirst)',
  async ({ how, awayFirst }) => {
    const said = vi.spyOn(console, 'error').mockReturnValue()
    onTestFinished(() => said.mockRestore())
    const [counter, phone] = [await newDevice(), await newDevice()]
    await signUp(counter)
    const goods = Array.from({ length: 40 }, (_, number) => ({ name: `Chai ${number}`, stockQuantity: 10 }))
    for (const product of goods) await counter.db.saveProductEntry({ product })
    await syncNow(counter)
    await login(phone, 'ali@shop.pk', 'secret1')
    // Brings the 40 products to the phone before it sells from them.
    for (let time = 0; time < 2; time++) await syncNow(phone)
    const sellAll = async (shop: ShopController) => {
      for (const { id } of shop.products.rows) await shop.db.adjustStock(id, -1, '')
    }
    await sellAll(counter)
    // The counter's sales reach the server before the damage, while the phone's are still unsent.
    // So both kinds have to survive.
    await syncNow(counter)
    await sellAll(phone)
    servers[0].damage(/documents\.sqlite$/, how)
    // Who syncs first decides whose state the damaged server sees first; the stock must come out
    // the same.
    const devices = awayFirst ? [phone, counter] : [counter, phone]
    for (let time = 0; time < 4; time++) for (const shop of devices) await syncNow(shop)
    const stock = (shop: ShopController) => shop.products.rows.map((product) => product.stockQuantity)
    // 10 less one sold at the counter and one on the phone leaves 8 of each product, on both
    // devices.
    expect(devices.map(stock)).toEqual([Array(40).fill(8), Array(40).fill(8)])
    expect(said).toHaveBeenCalledWith(expect.stringContaining('set aside'))
  },
)

test('a device whose own data is damaged begins empty, signs in and has the shop again', async () => {
  // A fixed folder, so that the same files can be opened again after the damage and once more at
  // the end.
  const place = join(folder, 'till')
  const open = () => new ShopStore(nodeFiles(place), allData)
  const before = open()
  const shop = await newDevice(before)
  await signUp(shop)
  const tea = accepted(await shop.db.saveProductEntry({ product: { name: 'Chai', stockQuantity: 5 } }))
  await syncNow(shop)
  // Device and store are closed before the file is overwritten, so neither can write to it
  // afterwards.
  shop.end()
  before.close()
  writeFileSync(join(place, 'shop.db'), overwritten(readFileSync(join(place, 'shop.db'))))

  const store = open()
  // The damage shows on the first read, not when the store is made; `beginEmpty` then makes the
  // store usable again.
  expect(() => store.readPreferences()).toThrow('not a database')
  store.beginEmpty()
  const again = await newDevice(store)
  expect([again.account.currentUid, names(again)]).toEqual([undefined, []])
  expect(await login(again, 'ali@shop.pk', 'secret1')).toBeUndefined()
  await syncNow(again)
  expect(names(again)).toEqual(['Chai'])
  const [stored] = again.products.rows
  // Spreading the stored row keeps its id, so this renames the product instead of adding one.
  accepted(await again.db.saveProductEntry({ product: { ...stored, name: 'Chai Patti' } }))
  await syncNow(again)
  store.close()
  expect(readdirSync(place)).toContain('shop.db')

  // The first device opens the same folder again, the second starts empty. Both must show the new
  // name: one from its files, the other from the server.
  const [restarted, second] = [await newDevice(open()), await newDevice()]
  await login(second, 'ali@shop.pk', 'secret1')
  await syncNow(second)
  expect([names(restarted), names(second)]).toEqual([['Chai Patti'], ['Chai Patti']])
  expect(tea.id).toBeGreaterThan(0)
})

test('a login that the server has ended leaves the data and asks again', async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  const store = new ShopStore(nodeFiles(), allData)
  const shop = await newDevice(store)
  await setServerUrl(shop, (await startServer(true)).address)
  await signUp(shop)
  await shop.db.saveProductEntry({ product: { name: 'Chai' } })
  await syncNow(shop)
  // Uses the same store as `shop`, so it starts with that account signed in and with its data.
  const again = await newDevice(store)
  expect(again.account.email).toBe('ali@shop.pk')
  await again.account.choosePassword({ email: 'ali@shop.pk', password: 'secret2' })
  await syncNow(again)
  // The ended login is gone, but the product stays on the device.
  expect([again.account.currentUid, names(again)]).toEqual([undefined, ['Chai']])
})
