/*
 * Takes copies through a real HTTP server, the way the page does: `copyAddress` hands out an
 * address, a PUT there stores the copy and a GET fetches it. The place of the copies moves from
 * the usual folder to a stick that appears, is used and goes away again, so the steps build on
 * each other.
 */
import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { copyKeeper } from './copies.ts'

const name = 'quorvane_backup_20260214_174509.db'

test('copies go where the owner wants them, come back whole, and wait while his stick is away', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'tallivo-copies-'))
  const { operations, handle } = copyKeeper(folder, join(folder, 'Documents'))
  // `handle` answers false for an address that it does not expect, and this turns that into the
  // 404 checked below.
  const server = createServer(async (request, response) => {
    if (!(await handle(request, response))) response.writeHead(404).end()
  })
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  onTestFinished(() => {
    server.close()
    rmSync(folder, { recursive: true })
  })
  // Each call makes a new address that works for one request, so writing and reading need one
  // each.
  const addressOf = async (name: string) =>
    `http://127.0.0.1:${(server.address() as AddressInfo).port}${await operations.copyAddress('ali@shop.pk', name)}`
  const copies = async (shop = 'ali@shop.pk') => JSON.parse(await operations.copies(shop))
  const write = async (body: string) => fetch(await addressOf(name), { method: 'PUT', body })

  await write('5 bills')
  expect(await copies()).toMatchObject({ place: join(folder, 'Documents'), copies: [name] })

  const stick = join(folder, 'stick')
  // A refused place comes back as a text, not as an exception, and the earlier place stays in
  // force.
  expect(await operations.keepCopiesIn(stick)).toContain('yeh folder nahi mila')
  mkdirSync(stick)
  expect(await operations.keepCopiesIn(stick)).toBeNull()
  await write('6 bills')
  expect(readFileSync(join(stick, 'Tallivo/ali@shop.pk', name), 'utf8')).toBe('6 bills')
  const address = await addressOf(name)
  expect(await (await fetch(address)).text()).toBe('6 bills')
  // whoever has seen an address gets nothing by it
  expect((await fetch(address)).status).toBe(404)
  expect((await copies('other@shop.pk')).copies).toEqual([])
  // The name is checked before any address is given out, so a path that climbs out of the folder
  // fails here.
  await expect(addressOf('../../running.json')).rejects.toThrow()

  rmSync(stick, { recursive: true })
  // The noted place stays the stick even while it is missing; `copies` is then left out, which
  // differs from the empty list of a shop without copies.
  expect(await copies()).toMatchObject({ place: stick, others: expect.arrayContaining([join(folder, 'Documents')]) })
  expect((await copies()).copies).toBeUndefined()
  expect(existsSync(stick)).toBe(false)
})
