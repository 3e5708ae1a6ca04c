import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import type { Sqlite } from '#core/database/files/sqlite.ts'
import { commit } from './commit.ts'
import { HubStore } from './HubStore.ts'
import { noteDamage, openOrBeginAnew } from './openOrBeginAnew.ts'
import { readDocument, recordCount } from './storedDocuments.ts'

function newStore() {
  const folder = mkdtempSync(join(tmpdir(), 'store-'))
  const said = vi.spyOn(console, 'error').mockReturnValue()
  onTestFinished(() => {
    said.mockRestore()
    rmSync(folder, { recursive: true })
  })
  const path = join(folder, 'documents.sqlite')
  return { path, open: () => new HubStore(path, { forwards: false }) }
}

const nameOf = (number: number) => `Aata ${number} ${'x'.repeat(300)}`
const products = Array.from({ length: 60 }, (_, number) => ({
  col: 'products',
  id: `p${number}`,
  set: { name: nameOf(number), stockQuantity: 10 },
  inc: {},
}))

test('whichever page of a store is damaged, what stands on the others is kept, and the devices are asked again', () => {
  const { path, open } = newStore()
  const store = open()
  for (const [number, write] of products.entries()) commit(store, [write], `op:device:${number + 1}:0`)
  const { name, rev } = store
  store.close()
  const sound = readFileSync(path)
  const lost: number[] = []
  for (let page = 4096; page < sound.length; page += 4096) {
    writeFileSync(path, Buffer.from(sound).fill('x', page, page + 4096))
    noteDamage(path)
    const again = open()
    const docs = again.database.all<{ id: string; name: string }>("SELECT id, data ->> 'name' AS name FROM docs")
    for (const { id, name } of docs) expect(name).toBe(nameOf(Number(id.slice(1))))
    if (docs.length > 0) expect([again.rev, again.name]).toEqual([rev, expect.not.stringContaining(name)])
    lost.push(products.length - docs.length)
    again.close()
  }
  // Only the page that says where all the others are costs more than what stands on it.
  const most = lost.sort((a, b) => b - a)
  expect([most[0], most[1] < 20, most.at(-1)]).toEqual([60, true, 0])
})

test('a record whose text is damaged is not taken for an empty one', () => {
  const { path, open } = newStore()
  const store = open()
  commit(store, products, 'k')
  store.database.exec("UPDATE docs SET data = substr(data, 1, 20) WHERE id = 'p7'")
  const sell = [{ col: 'products', id: 'p7', inc: { stockQuantity: -1 } }]
  expect(() => commit(store, sell, 'k2')).toThrow('damaged')
  noteDamage(path)
  store.close()
  const again = open()
  expect([recordCount(again), readDocument(again, 'products', 'p7').data]).toEqual([59, undefined])
  again.close()
})

test('a disk too full for the new file gets its room back, and the damaged file stays for the next try', () => {
  const { path, open } = newStore()
  open().close()
  noteDamage(path)
  const salvage = (database: Sqlite) => {
    database.exec('CREATE TABLE large AS SELECT zeroblob(1000000)')
    throw Object.assign(new Error('database or disk is full'), { errcode: 13 })
  }
  expect(() => openOrBeginAnew(path, () => {}, salvage)).toThrow('full')
  expect([existsSync(path), existsSync(`${path}.new`)]).toEqual([true, false])
})
