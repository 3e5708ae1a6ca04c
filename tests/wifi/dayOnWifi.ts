/*
 * Plays one shop's day on three computers as a list of steps that share one mutable day object and
 * must run in their written order. The first steps create the account, cut off the internet server
 * and join two computers to the Main device. Later ones sell, delete, kill and restart the Main
 * device and let the internet back. The bill counter grows with the sales, and the closing check
 * derives stock, khata and number of bills from it. The network is passed in, so the same day runs
 * on loopback or in network namespaces.
 */
import assert from 'node:assert/strict'
import { once } from 'node:events'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { isDeepStrictEqual } from 'node:util'
import { login } from '#core/account/signIn.ts'
import { nodeFiles } from '#core/database/files/nodeFiles.ts'
import { ShopStore } from '#core/database/ShopStore.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { syncNow } from '#core/sync/runs/sync.ts'
import { openServer } from '#server/api.ts'
import { allData } from '#web/data.ts'
import { typeAt } from '../onScreen.ts'
import { openDevice } from '../openDevice.ts'
import { patience, signUp } from '../openProgram.ts'
import { Computer, type TestNetwork, until } from './Computer.ts'

/**
 * Spread into the day object, so the steps read these settings beside the computers.
 */
interface DayOptions {
  /** how long a sale may take to show on the other computers */
  saleShowsWithin: number
  /** presses "Abhi sync karein" instead of waiting 45 seconds for the next search */
  isImpatient: boolean
  /**
   * Gets progress and measured delays; without it the day runs silently.
   */
  report?: (line: string) => void
}

/**
 * Has to be the login that signUp creates on the Main device, because the second computer and the
 * extra device in meetInternet sign in with it.
 */
const account = ['rehmat@example.com', 'secret12'] as const
/**
 * The barcode of the one product that openShop saves.
 */
const flour = '8960001000011'

/**
 * Three computers of a shop work through a day without internet, in which the Main device loses its power and its
 * address. Throws at the first thing that is wrong.
 */
export async function dayOnWifi(network: TestNetwork, options: DayOptions): Promise<void> {
  // Holds the computers' homes, the server's data and the database copies, so one removal at the
  // end clears them.
  const folder = mkdtempSync(join(tmpdir(), 'tallivo-wifi-'))
  const server = await internetServer(folder, network.serverHost)
  const [main, second, third] = (['main', 'second', 'third'] as const).map(
    (name) => new Computer(name, folder, network),
  )
  // The steps get this same object, so a bill counted in one is seen by the next.
  const day = { ...options, folder, network, server, main, second, third, all: [main, second, third], bills: 0 }
  try {
    await Promise.all(day.all.map((computer) => computer.start()))
    for (const step of [
      openShop,
      joinMainDevice,
      sellEverywhere,
      deleteTwice,
      losePower,
      comeBack,
      meetInternet,
      removeThird,
    ]) {
      // One after another, since a step relies on the screens and data that the one before it
      // left.
      await step(day)
      options.report?.(`${step.name}: done`)
    }
  } finally {
    // Also fits a computer that did not start or was killed: stop() finds no program there and
    // returns. The programs must have ended before their folder is removed.
    await Promise.all(day.all.map((computer) => computer.stop()))
    server.close()
    rmSync(folder, { recursive: true, force: true, maxRetries: 5 })
  }
}

/**
 * The Record part gives the three computers properties under their own names, which lets the steps
 * pick them by destructuring.
 */
interface Day extends DayOptions, Record<Computer['name'], Computer> {
  folder: string
  network: TestNetwork
  server: Awaited<ReturnType<typeof internetServer>>
  all: Computer[]
  /** sold so far */
  bills: number
}

/**
 * Being out of reach is a flag, not a closed listener. The port survives it, so the address typed
 * into the programs still holds when the server returns. Meanwhile the connection is destroyed
 * without an answer, which a client sees as a network failure and not as an HTTP status.
 */
async function internetServer(folder: string, host: string) {
  const api = openServer({ folder: join(folder, 'internet') })
  // The handler uses server, which is assigned further down. That works because it is read when a
  // request arrives, not when the handler is made.
  const http = createServer((request, response) =>
    server.isReachable ? api.handle(request, response) : response.destroy(),
  )
  // Port 0 lets the system choose a free one, which can be read once the server listens.
  await once(http.listen(0, host), 'listening')
  const server = {
    address: `http://${host}:${(http.address() as AddressInfo).port}`,
    isReachable: true,
    // Closing alone would wait for open connections, so these are cut too. The API goes after the
    // listener that feeds it.
    close() {
      http.close().closeAllConnections()
      api.close()
    },
  }
  return server
}

/** Two computers get the account at the internet server, which then goes out of reach. The third has no login. */
async function openShop({ main, second, server }: Day): Promise<void> {
  for (const computer of [main, second]) {
    await computer.press(/^Server:/)
    await computer.page.getByLabel('API address').fill(server.address)
    await computer.press('Save')
    await computer.page.getByText('Server address saved').waitFor()
  }
  await signUp(main.page)
  await main.withShop((shop) => shop.runs.request())
  await second.page.getByLabel('Email address').fill(account[0])
  await second.page.getByLabel('Password', { exact: true }).fill(account[1])
  await second.press('Login Karein')
  await second.page.getByText('Aaj ki Sale').waitFor()
  // From here until meetInternet, the computers have just each other.
  server.isReachable = false
  // Saved after the cut, so the others can get the goods and the customer from the Main device
  // alone. The function goes to the page as text, hence the barcode is written out instead of
  // using the constant. Stock 100 and balance 500 are the starting values for the sums in
  // meetInternet.
  await main.withShop(({ db }) =>
    Promise.all([
      db.saveProductEntry({ product: { name: 'Aata', barcode: '8960001000011', salePrice: 1150, stockQuantity: 100 } }),
      db.addCustomer({ name: 'Haji Saleem', balanceToGet: 500 }),
    ]),
  )
}

/**
 * The PIN is read off the main screen and typed at the others, which come by two ways: the second
 * has a login and joins from its WiFi Sync screen, the third has none and joins from the login
 * screen.
 */
async function joinMainDevice({ main, second, third, network, report }: Day): Promise<void> {
  await main.press(/^WiFi Sync/)
  await main.press(/Main device banayein/)
  const pin = await main.page.getByText(/^\d{3} \d{3}$/).innerText()
  const join = async (computer: Computer) => {
    // The press below waits until the search has listed the Main device, so the time from here is
    // that of the search.
    const searchedAt = Date.now()
    await computer.press(/Rehmat Super Store - PC/)
    report?.(`${computer.name} found the Main device after ${Date.now() - searchedAt} ms`)
    await computer.page.getByRole('textbox', { name: 'PIN' }).fill(pin)
    await computer.press(/^Jurein/)
    await computer.page.getByText('Aaj ki Sale').waitFor()
    // The home screen alone does not prove that the goods have arrived, and sell() needs the
    // product.
    await until(`${computer.name} has the goods`, () => computer.withShop((shop) => shop.products.rows.length === 1))
  }
  await second.press(/^WiFi Sync/)
  await second.press(/^Main device se jurein/)
  await join(second)
  // While search datagrams are dropped, the third has to find the Main device without them.
  network.blockDatagrams(true)
  await third.press(/^WiFi se login/)
  await join(third)
  network.blockDatagrams(false)
  await main.page.getByText('Jure hue devices (2)').waitFor()
  await main.press('Wapas')
}

/** One bag on udhaar, by scanner and keyboard. Returns when it was confirmed. */
async function sell(day: Day, { page }: Computer): Promise<number> {
  await page
    .getByRole('button', { name: /^Counter/ })
    .first()
    .press('Enter')
  await typeAt(page, 'Item ya barcode', flour)
  // This F9 leads to the choice of payment; the second one confirms the bill.
  await page.keyboard.press('F9')
  await page.getByText('Udhaar', { exact: true }).click()
  await page.getByLabel('Customer Name').pressSequentially('Haji')
  await page.getByRole('option', { name: /Haji Saleem/ }).click()
  // Taken before the key press, so a measured delay includes the saving on the seller's own
  // computer.
  const confirmedAt = Date.now()
  await page.keyboard.press('F9')
  await page.getByText('Bill ban gaya').first().waitFor()
  // One synchronous step, so sellers that run side by side in losePower do not lose a count.
  day.bills++
  // Goes back to the home screen, where showsAllSales looks for the total.
  await page.getByRole('button', { name: 'New Sale' }).first().press('Enter')
  await page.getByRole('button', { name: /^Home/ }).first().press('Enter')
  return confirmedAt
}

/** Returns when the computer's home showed the day's total. */
async function showsAllSales({ page }: Computer, bills: number): Promise<number> {
  // A bill is one bag at 1150, so three bills are looked for as "3,450", with the comma that the
  // screen shows.
  const total = (bills * 1150).toLocaleString('en')
  // biome-ignore lint/performance/useDomNodeTextContent: only what is visible counts
  await page.waitForFunction((text) => document.body.innerText.includes(text), total, {
    polling: 20,
    timeout: patience,
  })
  return Date.now()
}

async function sellEverywhere(day: Day): Promise<void> {
  for (const seller of day.all) {
    const others = day.all.filter((computer) => computer !== seller)
    // The watch starts before the sale and expects one bill more, which sell() has not counted
    // yet. Started afterwards, it would add the seller's way back to the home screen to the delay.
    const shown = others.map((computer) => showsAllSales(computer, day.bills + 1))
    const [confirmedAt, ...shownAt] = await Promise.all([sell(day, seller), ...shown])
    // The slower computer decides: confirmed at 1000 and shown at 1400 and 1900, the delay is 900
    // ms.
    const delay = Math.max(...shownAt) - confirmedAt
    day.report?.(`A sale on ${seller.name} showed on both others after ${delay} ms`)
    assert.ok(delay < day.saleShowsWithin, `The sale took ${delay} ms`)
  }
}

/** Notes every status that claims more than is so: "synced" while changes wait, or while nobody can be reached. */
function watchStatus(computer: Computer): Promise<unknown> {
  // The record lives on the page's window, where setCutOff and meetInternet reach it in later
  // calls. A restarted program has a new page, so comeBack has to call this again for main.
  return computer.withShop((shop) => {
    const watch = { isCutOff: false, untrue: [] as string[] }
    Object(window).watch = watch
    shop.changes.listen(() => {
      const { isSynced, pending, text } = shop.sync
      const saysSynced = isSynced || text.startsWith('All data synced')
      const saysLinked = shop.ports.lan.linked || shop.ports.lan.hubInfo?.cloud.online
      // Two pending changes under "All data synced" count as untrue at any time. A claim to be
      // synced or linked counts as untrue once the test has set isCutOff.
      if ((saysSynced && pending > 0) || (watch.isCutOff && (saysSynced || saysLinked))) watch.untrue.push(text)
    })
  })
}

/**
 * Sent as a string with the flag's value written into it. watchStatus must have run in that page
 * first.
 */
const setCutOff = ({ page }: Computer, isCutOff: boolean) => page.evaluate(`watch.isCutOff = ${isCutOff}`)

/** Two people take one payment back in the same moment: it counts once, and all windows say so. */
async function deleteTwice({ all, main, second, third }: Day): Promise<void> {
  // The uid "twice" leads to the document "rp_twice", the name that the checks and deletions below
  // use.
  await main.withShop(({ db, customers }) =>
    db.receiveCustomerPayment({ uid: 'twice', customerId: customers.rows[0].id, amount: 200, note: '' }),
  )
  const hasIt = (computer: Computer) => computer.withShop(({ db }) => db.storedDoc('offers', 'rp_twice').then(Boolean))
  // Both must have the payment before their runs are held, or there would be nothing to delete.
  for (const computer of [second, third]) await until(`${computer.name} has the payment`, () => hasIt(computer))
  // neither hears of the other until both have done it
  for (const step of [
    ({ runs }: ShopController) =>
      new Promise<void>((isHeld) => {
        // The outer promise resolves when the exclusive work has begun, not when it was asked for.
        // The inner one stays open until the last step calls release(), which holds back the
        // page's other runs while the deletion is made.
        void runs.exclusive(() => new Promise<void>((release) => isHeld(void Object.assign(window, { release }))))
      }),
    ({ db }: ShopController) => db.deleteCustomerPayment('rp_twice'),
    (shop: ShopController) => {
      Object(window).release()
      void shop.runs.request()
    },
  ])
    for (const computer of [second, third]) await computer.withShop<unknown>(step)
  for (const { page, name } of all)
    await until(`${name} tells of it`, async () => {
      // until() repeats this, so the dialog is opened afresh for a try and closed again after it.
      await page.getByRole('button', { name: 'Alerts' }).first().click()
      const isTold = await page.getByRole('dialog').getByText('Haji Saleem: wasooli delete, PKR 200').isVisible()
      await page.keyboard.press('Escape')
      return isTold
    })
}

/**
 * Seven bills are made here: two by each of the others during the cut, one by main just before it,
 * and one more by each of the others afterwards. With the three of sellEverywhere that makes ten.
 */
async function losePower(day: Day): Promise<void> {
  const { main, second, third } = day
  // Set up before the cut, to catch a false status that stands for just a moment.
  await Promise.all([watchStatus(second), watchStatus(third)])
  const keepSelling = async (computer: Computer) => {
    for (let count = 0; count < 2; count++) await sell(day, computer)
  }
  const cutPower = async () => {
    await sell(day, main)
    main.freeze()
    const frozenAt = Date.now()
    for (const computer of [second, third]) {
      // The computer cannot know of the cut at once. After it has dropped both claims, isCutOff
      // makes their return an error.
      const hasNoticed = () => computer.withShop((shop) => !shop.ports.lan.linked && !shop.sync.isSynced)
      await until(`${computer.name} misses the Main device`, hasNoticed)
      await setCutOff(computer, true)
    }
    day.report?.(`Both had noticed the Main device's end after ${Date.now() - frozenAt} ms`)
    // Comes after both have noticed. Where freeze() merely stops the process, the connections were
    // still open, so they had to notice it by silence.
    await main.kill()
  }
  await Promise.all([keepSelling(second), keepSelling(third), cutPower()])
  await Promise.all([sell(day, second), sell(day, third)])
  await third.page.getByRole('button', { name: /Main device nahi mila.*change\(s\) mehfooz/ }).waitFor()
  await second.page.getByRole('button', { name: /^Offline: \d+ change\(s\) waiting/ }).waitFor()
  await second.page.getByRole('button', { name: 'WiFi Sync: rabta nahi' }).waitFor()
}

async function comeBack(day: Day): Promise<void> {
  const { main, second, third, network } = day
  // Must come before the Main device returns, or a true "linked" would be noted as untrue.
  for (const computer of [second, third]) await setCutOff(computer, false)
  // Done before the start, so the program comes up at the new address and the others have to find
  // it again.
  network.moveMainDevice()
  await main.start()
  await watchStatus(main)
  await main.page.getByRole('button', { name: 'WiFi Sync: juda hua' }).waitFor()
  // Without impatience this list is empty, and the computers find the Main device by their own
  // next search.
  for (const computer of day.isImpatient ? [second, third] : []) {
    await computer.press(/^WiFi Sync/)
    await computer.page.getByRole('button', { name: 'Abhi sync karein' }).click()
    await computer.page.getByText('Main device se rabta hai').waitFor()
    await computer.press('Wapas')
  }
  // Ten bills show as 11,500. That includes the one main made right before it froze, which has to
  // have survived the kill.
  for (const computer of day.all) await showsAllSales(computer, day.bills)
  // Main stays on this screen, where meetInternet waits for the next text.
  await main.press(/^WiFi Sync/)
  await main.page.getByText('Internet server: abhi nahi').waitFor()
  await main.page.getByText(/change\(s\) internet par bhejne baqi/).waitFor()
}

async function meetInternet(day: Day): Promise<void> {
  const { main, server, folder, bills } = day
  server.isReachable = true
  if (day.isImpatient) await main.page.evaluate('posLan.flushHub()')
  await main.page.getByText('Internet server se bhi synced').waitFor({ timeout: patience })

  // A device that took no part in the day, so what it holds came from the internet server. Its
  // books are the measure for the three computers.
  const store = new ShopStore(nodeFiles(join(folder, 'elsewhere')), allData)
  const elsewhere = await openDevice(store, server.address)
  assert.equal(await login(elsewhere, ...account), undefined)
  await syncNow(elsewhere)
  assert.match(elsewhere.sync.text, /^All data synced with internet server/)
  writeFileSync(join(folder, 'elsewhere.sqlite'), store.exportFile())
  elsewhere.end()
  store.close()
  const books = readBooks(join(folder, 'elsewhere.sqlite'))
  // Ten bills leave a stock of 90 and a khata of 500 + 11,500 = 12,000. The payment of 200 and its
  // deletion cancel out; a deletion counted twice would give 12,200.
  assert.deepEqual([books.stock, books.khata, books.bills.length], [[100 - bills], [500 + 1150 * bills], bills])
  // Two empty lists would agree as well, so the comparison below needs at least one document.
  assert.ok(books.documents.length > 0)
  for (const computer of day.all) {
    const agrees = async () => isDeepStrictEqual(readBooks(await computer.copyDatabase()), books)
    // until() would merely say that it waited in vain. Comparing once more with an assertion shows
    // where the books differ.
    await until('the same books', agrees).catch(async () =>
      assert.deepEqual(readBooks(await computer.copyDatabase()), books),
    )
    assert.deepEqual(await computer.page.evaluate('watch.untrue'), [])
  }
  day.report?.(`All four places agree on ${bills} bills, stock, khata and ${books.documents.length} document(s)`)
}

/**
 * Reduces a database file to what must be equal everywhere. Bills and documents are sorted, so the
 * order in which they arrived does not matter.
 */
function readBooks(path: string) {
  using database = new DatabaseSync(path, { readOnly: true })
  const column = (sql: string) =>
    database
      .prepare(sql)
      .all()
      .map((row) => Object.values(row)[0])
  return {
    stock: column('SELECT stockQuantity FROM products'),
    khata: column('SELECT balanceToGet FROM customers'),
    bills: column("SELECT billNumber || ' ' || grandTotal FROM sales ORDER BY uid"),
    // Whether a live document says `deleted: false` or nothing depends on the way it came.
    documents: column('SELECT data FROM docs ORDER BY col, uid').map((data) => ({
      deleted: false,
      ...JSON.parse(String(data)),
    })),
  }
}

async function removeThird({ main, third, all }: Day): Promise<void> {
  // Read before the removal, after which the list no longer has the third's token.
  const tokens = await main.withShop(({ ports: { lan } }) => [
    lan.hubInfo!.localToken,
    ...lan.hubInfo!.devices.map(({ token }) => token),
  ])
  const code = await third.withShop((shop) => shop.prefs.text('bill_device_code'))
  // The elements around the row match too, since they contain the same text and button. last()
  // picks the innermost.
  const row = main.page.locator('div', { hasText: `PC ${code}`, has: main.page.getByRole('button', { name: 'Hatao' }) })
  await row.last().getByRole('button').click()
  await main.page.getByRole('dialog').getByRole('button', { name: 'Hatao' }).press('Enter')
  await third.page.getByText('Main device ne is device ko hata diya').first().waitFor()
  await main.page.getByText('Jure hue devices (1)').waitFor()
  // The logs are kept across restarts, so this covers the whole day.
  for (const { log, name } of all) assert.ok(!tokens.some((token) => log.includes(token)), `${name} logged a token`)
}
