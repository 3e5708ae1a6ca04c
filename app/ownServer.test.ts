import { mkdtempSync, rmSync } from 'node:fs'
import { createServer, request } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { ownServer } from './ownServer.ts'

const folder = mkdtempSync(join(tmpdir(), 'tallivo-server-'))
const own = ownServer(folder)
const http = createServer(own.handle)
await new Promise<void>((resolve) => http.listen(0, '127.0.0.1', resolve))
const { port } = http.address() as AddressInfo
const us = `localhost:${port}`

afterAll(() => {
  http.close()
  own.close()
  rmSync(folder, { recursive: true })
})

/** Not `fetch`: it would not send another host's name. */
const ping = (headers: Record<string, string>) =>
  new Promise((resolve, reject) => {
    const sent = request({ host: '127.0.0.1', port, path: '/api/?action=ping', headers }, (response) => {
      // The body must be read away, or the response would never end and would hold on to its
      // connection.
      response.resume()
      resolve(response.statusCode)
    })
    sent.on('error', reject).end()
  })

// The last case sends no Origin, so only the comparison of Host can turn it down.
test.each([
  ['our own page', { Host: us, Origin: `http://${us}` }, 200],
  ['a program of this computer', { Host: us }, 200],
  ['another web site', { Host: us, Origin: 'https://example.com' }, 403],
  ['a web site whose name was turned to this computer', { Host: `example.com:${port}` }, 403],
])('%s', async (_, headers, status) => {
  expect(await ping(headers)).toBe(status)
})
