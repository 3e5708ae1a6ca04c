/*
 * Plays one sale story in two browser engines. A device of the owner registers the shop and stocks
 * one product through a local server; the browser then logs in there, sells, loses the server,
 * sells again from what it has kept, and gets the server back. Both tests run the same function
 * and differ in the opener they pass and in the script for the Safari case. The switch `isAway` on
 * the server decides which half of the story is running.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { register } from '#core/account/signIn.ts'
import { nodeFiles } from '#core/database/files/nodeFiles.ts'
import { ShopStore } from '#core/database/ShopStore.ts'
import { syncNow } from '#core/sync/runs/sync.ts'
import { allData } from '#web/data.ts'
import { closeDevices, openDevice } from '../openDevice.ts'
import { openFirefox } from './firefox.ts'
import { missingPackages } from './needed.ts'
import type { OtherBrowser } from './OtherBrowser.ts'
import { press, shows, typeInto } from './onPage.ts'
import { asSafariOf2023 } from './safariOf2023.ts'
import { openDisk, openShopServer } from './shopServer.ts'
import { openWebKit } from './webKit.ts'

const flour = '8960001000011'

/** The owner's computer, with something to sell. */
async function openOwner(folder: string, address: string) {
  const owner = await openDevice(new ShopStore(nodeFiles(folder), allData), address)
  const profile = { shopName: 'Bismillah', ownerName: 'Ali', mobile: '', city: '', email: 'ali@shop.pk', createdAt: 1 }
  await register(owner, 'ali@shop.pk', 'secret1', { ...profile, businessType: 'general' })
  const product = { name: 'Aata 10 kg', barcode: flour, costPrice: 1000, salePrice: 1150, stockQuantity: 20 }
  await owner.db.saveProductEntry({ product })
  // The product has to reach the server before the browser logs in, as the browser gets it from
  // there.
  await syncNow(owner)
  return owner
}

/** Sells a bag of flour and gives the number of the bill. */
async function sell(browser: OtherBrowser): Promise<string> {
  await press(browser, 'Counter')
  // on a new device it is still on its way
  await shows(browser, 'Aata 10 kg')
  await typeInto(browser, 'Item ya barcode', `${flour}\n`)
  await press(browser, 'CheckOut')
  await press(browser, 'Confirm Sale')
  await shows(browser, 'Bill ban gaya')
  // The script is the body of a function, so it needs its own `return`. It takes the first text
  // such as X1-00007: word characters, a hyphen and five digits. Without a match the `[0]` throws
  // and the test fails here.
  return String(await browser.run('return document.body.innerText.match(/\\w+-\\d{5}/)[0]'))
}

async function opensSellsAndSyncs(open: () => Promise<OtherBrowser>, isSafari = false): Promise<void> {
  const folder = mkdtempSync(join(tmpdir(), 'other-browser-'))
  const disk = await openDisk()
  // The disk is opened first because its address goes into the script. For Firefox the script is
  // empty, and the page is served as it was built.
  const server = await openShopServer(join(folder, 'server'), isSafari ? asSafariOf2023(disk.address) : '')
  // Registered before the owner and the browser are opened, so that a failure there still frees
  // the ports and the folder.
  onTestFinished(() => {
    closeDevices()
    server.close()
    disk.close()
    rmSync(folder, { recursive: true, force: true, maxRetries: 5 })
  })
  const owner = await openOwner(join(folder, 'owner'), server.address)
  const browser = await open()
  onTestFinished(() => browser.close())
  const page = new URL('/', server.address).href

  await browser.open(page)
  await typeInto(browser, 'Email address', 'ali@shop.pk\n')
  await typeInto(browser, 'Password', 'secret1\n')
  await shows(browser, 'Aaj ki Sale')
  const bill = await sell(browser)
  // Without a cached page the shop could not open once the server is away. A Response cannot be
  // handed out of the browser, hence the Boolean.
  await expect.poll(() => browser.run('return caches.match("index.html").then(Boolean)')).toBe(true)
  // The bill can be on the screen before it is on the disk, and the page may not be left until
  // then.
  if (isSafari) await expect.poll(() => disk.holds(bill)).toBe(true)

  server.isAway = true
  // the shop's page is left to sleep in the same tab, and has to let go of its files
  await browser.open('about:blank')
  await browser.open(page)
  const next = await sell(browser)
  // closes the bill, and does not leave the shop for the page before it
  await browser.goBack()
  await shows(browser, 'Cart khali hai')
  server.isAway = false
  // Each poll syncs the owner again, since the browser may send its second bill some time after
  // the server is back. One bag per bill leaves 20 - 1 - 1 = 18.
  const atOwner = async () => {
    await syncNow(owner)
    return [...owner.sales.rows.map(({ billNumber }) => billNumber).sort(), owner.products.rows[0].stockQuantity]
  }
  await expect.poll(atOwner).toEqual([bill, next, 18])
}

const name = 'the shop opens, sells, opens again without its server, sells on and catches up'

test.runIf(missingPackages('WebKit').length === 0)(`In Safari's engine, as old as many iPhones have it, ${name}`, () =>
  opensSellsAndSyncs(openWebKit, true),
)

test.runIf(missingPackages('Firefox').length === 0)(`In Firefox ${name}`, () => opensSellsAndSyncs(openFirefox))
