/*
 * Puts a forwarding server with a request size limit between the devices and the shop server, then
 * moves a shop with fifty photos through it both ways. One device registers, saves the products
 * and uploads them; a second logs in at the same address and fetches them. The forwarder remembers
 * the largest answer it passed on, and the test reads that at the end.
 */
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { request as send } from 'node:http'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, onTestFinished, test } from 'vitest'
import { login, register } from '#core/account/signIn.ts'
import { nodeFiles } from '#core/database/files/nodeFiles.ts'
import { ShopStore } from '#core/database/ShopStore.ts'
import { syncNow, uploadAllData } from '#core/sync/runs/sync.ts'
import { allData } from '#web/data.ts'
import { closeDevices, listen, openDevice } from './openDevice.ts'
import { startServer } from './startServer.ts'

let folder: string
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'web-server-'))
})
// The devices go first, because their stores keep files inside the folder that is removed next.
afterEach(() => {
  closeDevices()
  rmSync(folder, { recursive: true })
})

/** A web server in front of ours that was only told where to pass requests on. It refuses what is larger than a megabyte. */
async function webServerBefore(port: number, limit: number) {
  const largest = { sent: 0, answered: 0 }
  const { address, close } = await listen(async (incoming, response) => {
    // A request without a content-length header counts as size 0, so it is passed on whatever its
    // body holds.
    const size = Number(incoming.headers['content-length'] ?? 0)
    largest.sent = Math.max(largest.sent, size)
    if (size > limit) return void response.writeHead(413, { 'Content-Type': 'text/html' }).end('<h1>Too Large</h1>')
    const { method, url, headers } = incoming
    // The empty accept-encoding asks for an answer without compression, so that the bytes counted
    // below are those of the plain content.
    const passed = send({ port, host: '127.0.0.1', method, path: url, headers: { ...headers, 'accept-encoding': '' } })
    incoming.pipe(passed)
    const [answer] = await once(passed, 'response')
    response.writeHead(answer.statusCode, answer.headers)
    let answered = 0
    for await (const part of answer) {
      answered += part.length
      response.write(part)
    }
    response.end()
    largest.answered = Math.max(largest.answered, answered)
  })
  onTestFinished(close)
  return { address, largest }
}

const open = (address: string, name: string) =>
  openDevice(new ShopStore(nodeFiles(join(folder, name)), allData), address)

const count = 50
/**
 * A prefix of 23 characters and 40,000 of data make 40,023, so fifty products carry about
 * 2,000,000 characters of photos, more than either limit in the table below.
 */
const photo = `data:image/jpeg;base64,${'Az09'.repeat(10_000)}`

test.each([
  ['a web server as it comes', 1_048_576],
  ['one that lets less through', 100_000],
])('a shop with photos goes up through %s, and comes down in pieces for a slow line', async (_, limit) => {
  const { address, largest } = await webServerBefore(await startServer(join(folder, 'server')), limit)
  const owner = await open(address, 'owner')
  const profile = { shopName: 'Bismillah', ownerName: 'Ali', mobile: '', city: '', email: 'ali@shop.pk', createdAt: 1 }
  await register(owner, 'ali@shop.pk', 'secret1', { ...profile, businessType: 'general' })
  await syncNow(owner)
  for (let number = 0; number < count; number++)
    await owner.db.saveProductEntry({
      product: { name: `Article ${number}`, salePrice: 10, stockQuantity: 5, imageUrl: photo },
    })
  expect(await uploadAllData(owner)).toBe(true)
  expect(owner.sync.text).toMatch(/^All data/)

  const phone = await open(address, 'phone')
  let couldSellEarly = false
  // Listening starts before the login, since the state looked for is a passing one: all fifty
  // products are listed, but the last still lacks its photo. The ||= keeps that moment after the
  // photos have arrived.
  phone.changes.listen(() => {
    const { rows } = phone.products
    const knowsShop = phone.businessKind !== undefined && phone.prefs.businessName === 'Bismillah'
    couldSellEarly ||= knowsShop && rows.length === count && rows.at(-1)?.imageUrl !== photo
  })
  await login(phone, 'ali@shop.pk', 'secret1')
  await syncNow(phone)
  expect(phone.sync.text).toMatch(/^All data synced/)
  expect(phone.products.rows.filter(({ imageUrl }) => imageUrl === photo)).toHaveLength(count)
  expect(couldSellEarly).toBe(true)
  // About 2,000,000 characters of photos cannot fit into one plain answer of this size, so they
  // must have come in several.
  expect(largest.answered).toBeLessThan(600_000)
})
