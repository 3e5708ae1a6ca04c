/*
 * Runs a real hub on the loopback address, with its data in a temporary folder, and drives it
 * mostly over HTTP and UDP as devices would. `beforeEach` starts a fresh hub for every test, and
 * `ask` and `pair` send it requests. Small extra servers and sockets play false devices, other
 * programs and a slow internet server. Time limits such as PIN locks are tested by moving `now`,
 * not by waiting.
 */
import { createSocket } from 'node:dgram'
import { once } from 'node:events'
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { createServer, request } from 'node:http'
import { type AddressInfo, connect } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { discover, probe, searchTargets } from './discovery.ts'
import { createHub } from './hubServer.ts'
import type { LanHub } from './LanHub.ts'
import { localIps, type WifiSettings, wifiSettings } from './wifiSettings.ts'

const host = '127.0.0.1'
const config = { uid: 'u1', email: 'rehmat@shop.pk', name: 'Counter', pin: '123456' }

let folder: string
/**
 * The hub reads this variable through a closure, so assigning to it moves the hub's clock. Timers
 * and network timeouts still run in real time.
 */
let now: number
let settings: WifiSettings
let hub: LanHub

/** Another server of this computer. Returns its port. */
async function serve(answer: Parameters<typeof createServer>[1], address = host): Promise<number> {
  const server = createServer(answer).listen(0, address)
  await once(server, 'listening')
  // Some of these servers leave an answer unfinished, so closing alone would wait for those
  // connections; they are cut as well.
  onTestFinished(() => server.close().closeAllConnections())
  return (server.address() as AddressInfo).port
}

beforeEach(async () => {
  folder = mkdtempSync(join(tmpdir(), 'hub-'))
  now = Date.UTC(2026, 0, 1)
  // Binding to port 0 finds a free UDP port, which is then released for the hub. The HTTP port can
  // stay 0 because `hub.info()` reports the real one, but a search has to know its port
  // beforehand.
  const free = createSocket('udp4')
  await once(free.bind(0, host), 'listening')
  settings = { port: 0, searchPort: free.address().port, listenAddress: host, searchAddresses: [host] }
  free.close()
  hub = createHub(folder, settings, () => now)
  await hub.start(config)
})
afterEach(async () => {
  // Stopping comes first, so that the hub is done with its database file before the folder goes.
  await hub.stop()
  rmSync(folder, { recursive: true })
})

/**
 * The port is read anew for each request, because a restart with port 0 may end up on another one.
 * The action stands last, so a test can append further parameters, as in 'pull&col=products'.
 */
const urlOf = (action: string) => `http://${host}:${hub.info()!.port}/api/?action=${action}`

/**
 * Any body makes this a POST. A string goes out unchanged, which lets tests send broken JSON. The
 * result holds the HTTP status beside the fields of the answer.
 */
async function ask(action: string, body?: object | string, token = '') {
  const response = await fetch(urlOf(action), {
    method: body === undefined ? 'GET' : 'POST',
    body: typeof body === 'object' ? JSON.stringify(body) : body,
    headers: { Authorization: `bearer ${token}` },
  })
  return { status: response.status, ...(await response.json()) }
}
const pair = (fields = {}) => ask('pair', { pin: '123456', name: 'PC K7M', installId: 'i1', ...fields })
/**
 * The `opKey` identifies a commit: sending the same key twice is how a test makes a duplicate.
 */
const batch = (opKey: string) => ({ opKey, writes: [{ col: 'products', id: 'p', inc: { stockQuantity: 1 } }] })

test('a stranger learns neither account nor e-mail, and can read and write nothing', async () => {
  const ping = await ask('ping')
  expect(ping).toMatchObject({ app: 'POS LAN Hub', name: 'Counter', email: 'reh***@shop.pk' })
  expect(JSON.stringify(ping)).not.toMatch(new RegExp(`u1|123456|${hub.info()!.localToken}`))
  for (const action of ['status', 'pull&col=products', 'sync', 'commit', 'missing', 'wait', 'print'])
    for (const token of ['', 'guessed'])
      expect(await ask(action, batch('k'), token)).toMatchObject({ status: 401, error: 'not_paired' })
  // The loop above sent commits with and without a guessed token; a count of 0 shows that none was
  // stored.
  expect(hub.info()!.records).toBe(0)
})

test('five wrong PINs lock for five minutes, also when sent at once and across a restart', async () => {
  // All seven PINs are wrong, the empty one, null and the array included. Five are counted and
  // answered 403, and the other two already meet the lock. Sorting is needed because the order of
  // arrival is not fixed.
  const guesses = await Promise.all(['', '1', 2, null, ['123456'], '4', '5'].map((pin) => pair({ pin })))
  expect(guesses.map(({ status }) => status).sort()).toEqual([403, 403, 403, 403, 403, 429, 429])
  await hub.start(config)
  // One of the five minutes has passed, so the message must name 4. The right PIN is refused as
  // well while the lock lasts.
  now += 60_000
  expect(await pair()).toMatchObject({ status: 429, message: 'Bohat ghalat PIN - 4 minute baad try karein.' })
  now += 4 * 60_000
  // The right PIN with another account gives 409, and does not stand in the way of the correct
  // pairing that follows.
  expect(await pair({ uid: 'u2' })).toMatchObject({ status: 409, error: 'other_account' })
  expect(await pair()).toMatchObject({ status: 200, uid: 'u1', email: 'rehmat@shop.pk' })
})

test('a PIN that was guessed at from many addresses is used up, and the next one follows in ten minutes', () => {
  const { pin } = config
  for (let guess = 0; guess < 50; guess++)
    expect(() => hub.pins.check(`${guess}`, pin, `10.0.0.${guess}`)).toThrow('PIN ghalat hai')
  expect(() => hub.pins.check(pin, pin, '10.0.1.1')).toThrow('naya PIN')
  expect(hub.info()!.needsNewPin).toBe(false)
  now += 10 * 60_000
  expect(hub.info()!.needsNewPin).toBe(true)
  hub.update({ pin: '654321' })
  expect(hub.info()!.needsNewPin).toBe(false)
  // There is no `expect` here: the test passes because this call does not throw, which means the
  // new PIN is accepted.
  hub.pins.check('654321', '654321', '10.0.1.1')
})

test('a foreign web page guesses no PIN, and the clock cannot lock for years', async () => {
  const fromPage = await fetch(urlOf('pair'), {
    method: 'POST',
    body: '{}',
    headers: { Origin: 'https://example.com' },
  })
  expect(fromPage.status).toBe(403)
  for (const pin of ['1', '2', '3', '4', '5']) await pair({ pin })
  // The lock was set by a clock that is now a year ahead. Comparing with its end time alone would
  // keep the device out for a year and five minutes.
  now -= 365 * 24 * 60 * 60_000
  expect((await pair()).status).toBe(200)
})

test('only a hub that knows the token proves it, and a removed device still hears that it was removed', async () => {
  const { token } = await pair()
  const { port } = hub.info()!
  expect((await probe(host, port, 2500, token))?.proof).toBe('right')
  expect((await probe(host, port, 2500, 'another'))?.proof).toBe('wrong')
  expect((await probe(host, port))?.proof).toBeUndefined()
  hub.removeDevice(token)
  // The proof outlives the removal, so a removed device can tell that the `not_paired` answer
  // comes from the hub it had joined.
  expect((await probe(host, port, 2500, token))?.proof).toBe('right')
  expect((await ask('status', undefined, token)).error).toBe('not_paired')
})

test.each([
  ['as it came', (path: string) => path],
  ['without the address in it', (path: string) => path.replace(/@.*/, '')],
])('a false device has no proof when it passes the question on to the hub %s', async (_, change) => {
  const { token } = await pair()
  const { port } = hub.info()!
  const passOn = async ({ url = '' }) => (await fetch(`http://${host}:${port}${change(url)}`)).text()
  const falsePort = await serve(async (asked, response) => response.end(await passOn(asked)), '127.0.0.2')
  const found = await probe('127.0.0.2', falsePort, 2500, token)
  // The right hub id shows that the ping did get through, so a missing proof is not just a failed
  // connection.
  expect(found?.hubId).toBe(hub.info()!.hubId)
  expect(found?.proof).not.toBe('right')
})

test('a paired device outlasts a new PIN, hears of a change at once, and is out when removed', async () => {
  const { token } = await pair()
  hub.update({ pin: '654321' })
  expect((await pair({ installId: 'i2' })).error).toBe('bad_pin')
  // Without `seen` the wait returns at once and tells the current counter.
  const { counter } = await ask('wait', {}, token)
  // Deliberately not awaited: the request stays open until the commit below raises the counter by
  // one.
  const waiting = ask('wait', { seen: counter }, token)
  await ask('commit', batch('k'), token)
  expect((await waiting).counter).toBe(counter + 1)
  expect((await ask('commit', batch('k'), token)).duplicate).toBe(true)
  // The duplicate was answered but left the counter alone, so it would wake no waiting device.
  expect(hub.changeCounter).toBe(counter + 1)
  hub.removeDevice(token)
  expect((await ask('status', undefined, token)).error).toBe('not_paired')
})

test('who asks on and on without waiting for an answer is cut off', async () => {
  const impatient = connect(hub.info()!.port, host)
  let heard = ''
  impatient.on('data', (part) => (heard += part)).on('error', () => {})
  impatient.write('GET /api/?action=ping HTTP/1.1\r\nHost: shop\r\n\r\n'.repeat(1000))
  await once(impatient, 'close')
  // Splitting gives one piece more than there are answers, so fewer than 10 pieces means at most 8
  // answers to 1000 requests.
  expect(heard.split('HTTP/1.1').length).toBeLessThan(10)
})

// The limits differ by kind of request: 10,000 characters are too many for the open `pair`, though
// a signed-in commit may be larger. The million brackets are refused at about 1 MB, far below the
// 12 MB of the row before.
test.each([
  ['no JSON', 'commit', '{"opKey":', 400],
  ['too large a commit', 'commit', JSON.stringify({ writes: 'x'.repeat(12 * 1024 * 1024) }), 413],
  ['nothing but brackets', 'commit', '['.repeat(1_000_000), 413],
  ['a large body without a token', 'pair', { pin: '123456', name: 'x'.repeat(10_000) }, 413],
  ['pairing by GET', 'pair', undefined, 405],
  ['an unknown action', 'print', {}, 400],
])('%s is refused', async (_, action, body, status) => {
  const { token } = await pair()
  expect(await ask(action, body, token)).toMatchObject({ status, ok: false })
  expect((await ask('status', undefined, token)).records).toBe(0)
})

test("a stranger's commit is refused before its body has arrived", async () => {
  // A million bytes are announced, three are sent and the request is never ended. A 401 can arrive
  // only if the token is checked before the body is read.
  const sent = request(urlOf('commit'), { method: 'POST', headers: { 'Content-Length': 1_000_000 } })
  sent.on('error', () => {}).write('[[[')
  expect((await once(sent, 'response'))[0].statusCode).toBe(401)
})

test('starts that overlap leave one working hub, and a taken port leaves none', async () => {
  const slowServer = await serve((_, response) => setTimeout(() => response.destroy(), 100))
  const online = { ...config, hasCloudLogin: true, cloudToken: 't', cloudUrl: `http://${host}:${slowServer}/api/` }
  // With the port fixed to the one in use, the running hub and both new starts compete for the
  // same port. The slow server holds a call to the cloud address open for 100 ms, which gives the
  // starts time to overlap.
  settings.port = hub.info()!.port
  await Promise.all([hub.start(online), hub.start(online)])
  expect((await pair()).status).toBe(200)
  // This port belongs to the slow server, so listening must fail, and the failed start must not
  // leave the earlier hub running.
  settings.port = slowServer
  await expect(hub.start(config)).rejects.toThrow(`Port ${slowServer} istemal mein hai.`)
  expect(hub.info()).toBeUndefined()
})

test('what waits for the internet server is counted, also while the hub is stopped', async () => {
  await ask('commit', batch('k'), hub.info()!.localToken)
  expect(await hub.flush()).toBe(1)
  await hub.stop()
  expect(await hub.flush()).toBe(1)
})

test('the login token stays through updates, but never goes to another server', () => {
  // The updates build on each other: each call starts from the configuration the one before it
  // left behind.
  const tokenAfter = (fields: Record<string, unknown>) => {
    hub.update(fields)
    return hub.config.cloudToken
  }
  expect(tokenAfter({ hasCloudLogin: true, cloudToken: 't' })).toBe('t')
  expect(tokenAfter({ cloudToken: null })).toBe('t')
  // A new server address clears the stored token, while the null above left it as it was.
  expect(tokenAfter({ cloudUrl: 'elsewhere' })).toBe('')
  expect(tokenAfter({ hasCloudLogin: false, cloudToken: 't' })).toBe('')
})

test('a search finds the hub by datagram after junk, and by HTTP when datagrams get lost', async () => {
  const stranger = createSocket('udp4')
  await once(stranger.bind(0, host), 'listening')
  // None of these begins with the question prefix, so the hub has to ignore them and still answer
  // the search below.
  for (const junk of ['', 'POSLAN', 'POSLAN!{', '\u00ff'.repeat(4000)])
    await new Promise((sent) => stranger.send(junk, settings.searchPort, host, sent))
  const { hubId, port } = hub.info()!
  const found = [expect.objectContaining({ hubId, host, port, name: 'Counter' })]
  // The hub is asked twice in each burst, but answers are kept by hub id, so it appears once.
  expect(await discover({ ...settings, searchAddresses: [host, host] })).toEqual(found)
  stranger.on('message', (_, from) => {
    for (const junk of ['POSLAN![', 'POSLAN!{"app":"Other","hubId":"x"}']) stranger.send(junk, from.port, host)
  })
  // The stranger's datagrams yield no record, so the search goes on to HTTP, where `port` leads to
  // the real hub.
  expect(await discover({ ...settings, port, searchPort: stranger.address().port })).toEqual(found)
  stranger.close()
})

test('a stranger cannot flood a search with made-up Main devices', async () => {
  const stranger = createSocket('udp4').on('message', (_, from) => {
    for (let id = 0; id < 100; id++) {
      // The ids differ, so these answers do not merge into one. The first is longer than the 2048
      // bytes allowed and is dropped; of the other 99, the first 20 fill the list.
      const ping = { app: 'POS LAN Hub', hubId: `h${id}`, name: id === 0 ? 'x'.repeat(9000) : 'Fake' }
      stranger.send(`POSLAN!${JSON.stringify(ping)}`, from.port, host)
    }
  })
  await once(stranger.bind(0, host), 'listening')
  onTestFinished(() => void stranger.close())
  const found = await discover({ ...settings, searchPort: stranger.address().port })
  expect(found.map(({ name }) => name)).toEqual(Array(20).fill('Fake'))
})

test.each([
  ['a web page', '<html>'],
  ['another program', '{"app":"Other","hubId":"x"}'],
  ['an endless answer', JSON.stringify({ app: 'POS LAN Hub', hubId: 'x', more: 'x'.repeat(70_000) })],
  ['silence', undefined],
])('%s is no Main device', async (_, body) => {
  // Silence is one space and no end, so `probe` gives up after its 300 ms. The endless answer
  // fails earlier, when its 70,000 characters pass the limit of 65,536.
  const port = await serve((_, response) => (body ? response.end(body) : response.write(' ')))
  expect(await probe(host, port, 300)).toBeUndefined()
})

test('whom a search asks', () => {
  const card = (address: string, netmask = '255.255.255.0') => ({ address, netmask, family: 'IPv4', internal: false })
  // The 169.254 address must drop out, and the 192.168 network is expected ahead of the 10.1 one.
  const own = localIps({ cards: [card('10.1.2.3', '255.255.0.0'), card('169.254.1.1'), card('192.168.1.7')] } as never)
  const { byDatagram, byProbe } = searchTargets(wifiSettings({}), own)
  expect(byDatagram).toEqual(['255.255.255.255', '192.168.1.255', '10.1.255.255'])
  // Each /24 has 254 host addresses, less the computer's own: 253 for each of two networks.
  expect([byProbe.length, byProbe[0], byProbe.includes('192.168.1.7')]).toEqual([2 * 253, '192.168.1.1', false])
  expect(searchTargets(wifiSettings({ TALLIVO_WIFI_LISTEN: host }), own)).toEqual({
    byDatagram: [host],
    byProbe: [host],
  })
})

test('a Main device whose file is damaged begins anew, and keeps its paired devices', async () => {
  const said = vi.spyOn(console, 'error').mockReturnValue()
  onTestFinished(() => said.mockRestore())
  const file = join(folder, 'lan_hub.sqlite')
  // Overwrites chosen 4096-byte pages of the database while the hub is stopped, then starts it on
  // the damaged file.
  const breakPages = async (isBroken: (page: Buffer) => boolean) => {
    await hub.stop()
    const bytes = readFileSync(file)
    for (let at = 0; at < bytes.length; at += 4096) {
      const page = bytes.subarray(at, at + 4096)
      if (isBroken(page)) page.fill('x')
    }
    writeFileSync(file, bytes)
    await hub.start(config)
  }
  const { token } = await pair()
  const { hubId } = hub.info()!
  await ask('commit', { opKey: 'k', writes: [{ col: 'products', id: 'p', set: { name: 'z'.repeat(50_000) } }] }, token)
  // The 50,000 letters spread over several pages, so this damages the stored product and leaves
  // the other pages intact.
  await breakPages((page) => page.includes('zzzz'))
  expect(hub.info()!.hubId).toBe(hubId)
  expect(await ask('status', undefined, token)).toMatchObject({ status: 200, records: 0 })

  const removed = (await pair({ installId: 'i2' })).token
  hub.removeDevice(removed)
  // Now nothing of the file is left, so the hub id and the paired devices have to come from
  // somewhere else. The removed device must not return with them.
  await breakPages(() => true)
  expect(hub.info()!.hubId).toBe(hubId)
  expect((await ask('status', undefined, token)).status).toBe(200)
  expect((await ask('status', undefined, removed)).error).toBe('not_paired')
})
