import { randomBytes } from 'node:crypto'
import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises'
import { createServer, request } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { pageServer } from './pageServer.ts'

let home: string
let port: number
const server = createServer((incoming, response) => pageServer(join(home, 'web'))(incoming, response))

beforeAll(async () => {
  home = await mkdtemp(join(tmpdir(), 'page-server-'))
  await mkdir(join(home, 'web/sounds'), { recursive: true })
  await mkdir(join(home, 'web-private'))
  await writeFile(join(home, 'web/index.html'), 'start page')
  await writeFile(join(home, 'web/sounds/BEEP.MP3'), 'beep')
  await writeFile(join(home, 'web/photo.webp'), 'photo')
  await mkdir(join(home, 'web/assets/icons'), { recursive: true })
  for (const name of ['main-D3_HAi-Z.js', 'icons/shop-keepers1.js'])
    await writeFile(join(home, 'web/assets', name), 'code')
  await writeFile(join(home, 'secret.txt'), 'secret')
  await writeFile(join(home, 'web-private/secret.txt'), 'secret')
  await new Promise<void>((done) => server.listen(0, '127.0.0.1', done))
  port = (server.address() as AddressInfo).port
})
afterAll(async () => {
  server.close()
  await rm(home, { recursive: true })
})

/** Not `fetch`: it would tidy the path before sending it. */
const get = (path: string) =>
  new Promise<{ status?: number; type?: string; cache?: string; body: string }>((done, fail) => {
    const sent = request({ port, path, host: '127.0.0.1' }, async (response) => {
      let body = ''
      for await (const part of response) body += part
      const { 'content-type': type, 'cache-control': cache } = response.headers
      done({ status: response.statusCode, type, cache, body })
    })
    sent.on('error', fail).end()
  })

const script = 'text/javascript; charset=utf-8'
const startPage = { status: 200, type: 'text/html; charset=utf-8', cache: 'no-cache', body: 'start page' }

test.each([
  ['/', startPage],
  ['/?from=scanner', startPage],
  ['/reports/today', startPage],
  ['/sounds', startPage],
  ['/sounds/BEEP.MP3', { status: 200, type: 'audio/mpeg', cache: 'no-cache', body: 'beep' }],
  ['/photo.webp', { status: 200, type: 'application/octet-stream', cache: 'no-cache', body: 'photo' }],
  ['/assets/main-D3_HAi-Z.js', { status: 200, type: script, cache: 'max-age=31536000, immutable', body: 'code' }],
  ['/assets/icons/shop-keepers1.js', { status: 200, type: script, cache: 'no-cache', body: 'code' }],
  ['/assets/of-an-older-version.js', { status: 404, body: 'Not found' }],
  ['/../secret.txt', { status: 403, body: '' }],
  ['/%2e%2e/secret.txt', { status: 403, body: '' }],
  ['/sounds/..%2f..%2fsecret.txt', { status: 403, body: '' }],
  ['/../web-private/secret.txt', { status: 403, body: '' }],
])('%s', async (path, expected) => {
  expect(await get(path)).toEqual({ type: undefined, cache: undefined, ...expected })
})

test('a path that cannot be read is an error, not a crash', async () => {
  expect((await get('/%E0%A4%A')).status).toBe(500)
})

test('however many far readers ask for one file, it lies in memory once', async () => {
  await writeFile(join(home, 'web/large.js'), randomBytes(4_000_000))
  const serve = pageServer(join(home, 'web'), { remote: true })
  let sending = 0
  const far = createServer((incoming, response) => serve(incoming, response).then(() => sending++))
  await new Promise<void>((done) => far.listen(0, '127.0.0.1', done))
  const { port } = far.address() as AddressInfo
  const before = process.memoryUsage().arrayBuffers
  const headers = { 'Accept-Encoding': 'gzip' }
  // they never read the answer
  const slow = Array.from({ length: 50 }, () =>
    request({ port, path: '/large.js', headers })
      .on('error', () => {})
      .end(),
  )
  await expect.poll(() => sending).toBe(50)
  expect(process.memoryUsage().arrayBuffers - before).toBeLessThan(100_000_000)
  for (const one of slow) one.destroy()
  far.close()
})

test('a far reader gets a file again only when it has changed', async () => {
  const far = createServer((incoming, response) => pageServer(join(home, 'web'), { remote: true })(incoming, response))
  await new Promise<void>((done) => far.listen(0, '127.0.0.1', done))
  const read = async (etag = '') => {
    const { port } = far.address() as AddressInfo
    const response = await fetch(`http://127.0.0.1:${port}/app.js`, { headers: { 'If-None-Match': etag } })
    return { status: response.status, etag: response.headers.get('etag')!, text: await response.text() }
  }
  await writeFile(join(home, 'web/app.js'), 'a'.repeat(5000))
  const first = await read()
  expect(first.text).toBe('a'.repeat(5000))
  expect(await read(first.etag)).toMatchObject({ status: 304, text: '' })
  await writeFile(join(home, 'web/app.js'), 'b'.repeat(5000))
  expect(await read(first.etag)).toMatchObject({ status: 200, text: 'b'.repeat(5000) })
  far.closeAllConnections()
  far.close()
})
