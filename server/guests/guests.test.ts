import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test, vi } from 'vitest'
import { noteDamage } from '#hub/store/openOrBeginAnew.ts'
import { listen } from '#tests/openDevice.ts'
import { openServer } from '../api.ts'

const folder = mkdtempSync(join(tmpdir(), 'guests-'))
const open = () => openServer({ folder, now: () => 1_000_000_000_000 })
let server = open()
const http = await listen((request, response) => server.handle(request, response))

afterAll(() => {
  http.close()
  server.close()
  rmSync(folder, { recursive: true })
})

async function ask(query: string, body?: object, token = '') {
  const sent = body && { method: 'POST', body: JSON.stringify(body) }
  return (await fetch(`${http.address}?action=${query}`, { ...sent, headers: { 'X-Pos-Token': token } })).json()
}

let count = 0
const isSettings = ({ id }: { id: string }) => id === 'set_main'

async function restaurant(qrKey = String(++count).padStart(20, 'K')) {
  const { token } = await ask('register', { email: `${++count}@example.com`, password: 'secret12' })
  const write = async (id: string, set: object, col = 'qd_cfg') =>
    expect(await ask('commit', { opKey: `op${++count}`, writes: [{ col, id, set }] }, token)).toMatchObject({
      ok: true,
    })
  await write('set_main', { qrKey, shop: `Shop ${count}`, adminPin: 'private', wifiPass: 'private' })
  await write('table_1', { name: 'T-1' })
  await write('menu_1', { name: 'Naan', price: 120, cost: 4321 })
  await write('menu_2', { name: 'Karahi', type: 'sizes', sizes: [{ n: 'Half', p: 1400, c: 4321 }] })
  await write('menu_3', { name: 'private', price: 5, active: false })
  const card = `&s=${qrKey}&t=table_1`
  const order = (lines: object[] = [{ m: 'menu_1', q: 1 }], key = String(++count).padStart(32, '0'), link = card) =>
    ask(`guest_order${link}`, { key, lines })
  const settings = async () => (await ask('pull&col=qd_cfg', undefined, token)).docs.find(isSettings).data
  return { qrKey, card, write, order, settings }
}

test('a guest sees the menu only, pays its prices, and orders once by one key', async () => {
  const { card, order, write, qrKey } = await restaurant()
  const menu = await ask(`guest_menu${card}`)
  expect(menu.dishes.map(({ name }: { name: string }) => name)).toEqual(['Karahi', 'Naan'])
  expect(JSON.stringify(menu)).not.toMatch(/private|4321/)
  expect((await ask('changes', undefined, qrKey)).ok).toBe(false)
  const key = 'a'.repeat(32)
  await order([{ m: 'menu_2', s: 'Half', q: 2, p: 1, n: 'Free', note: 'kam\n\u202emirch \ud83d' }], key)
  expect((await order([{ m: 'menu_1', q: 9 }], key)).lines).toMatchObject([
    { n: 'Karahi', p: 1400, q: 2, note: 'kam mirch \ufffd' },
  ])
  await write(`qr_${key}`, { status: 'rejected', reason: 'Khatam' }, 'qd_ord')
  for (const target of ['all', 'table_2'])
    await write(`note_${target}`, { target, text: target, createdAt: 1_000_000_000_000 }, 'qd_ord')
  expect(await ask(`guest_status${card}&orders=${key}`)).toMatchObject({
    orders: [{ state: 'rejected', reason: 'Khatam' }],
    messages: [{ text: 'all' }],
  })
})

test('the cards on the tables outlive damage to the accounts', async () => {
  const { card } = await restaurant()
  server.close()
  noteDamage(join(folder, 'server.sqlite'))
  const said = vi.spyOn(console, 'error').mockReturnValue()
  server = open()
  expect(said).toHaveBeenCalledWith(expect.stringContaining('set aside'))
  said.mockRestore()
  expect((await ask(`guest_menu${card}`)).dishes).toHaveLength(2)
})

test('what cannot be ordered gets its own refusal', async () => {
  const { order, write, qrKey } = await restaurant()
  const errorOf = async (...sent: Parameters<typeof order>) => (await order(...sent)).error
  for (const q of [0, -1, 1.5, '2', null, 51]) expect(await errorOf([{ m: 'menu_1', q }])).toBe('bad_quantity')
  for (const m of ['menu_2', 'menu_3', 'set_main']) expect(await errorOf([{ m, q: 1 }])).toBe('unknown_dish')
  expect(await errorOf([])).toBe('bad_lines')
  expect(await errorOf([{ note: 'x'.repeat(9_000) }])).toBe('too_large')
  expect(await errorOf(undefined, '../x')).toBe('bad_key')
  for (const table of ['', 'table_9'])
    expect(await errorOf(undefined, undefined, `&s=${qrKey}&t=${table}`)).toBe('unknown_table')
  for (let sent = 0; sent < 20; sent++) expect(await errorOf()).toBeUndefined()
  expect(await errorOf()).toBe('too-many-requests')
  await write('set_main', { qrOrders: false })
  expect(await errorOf()).toBe('ordering_off')
  await write('set_main', { qrKey: 'N'.repeat(20) })
  expect(await errorOf()).toBe('unknown_key')
})

test('in a full hall everybody can order twice within ten minutes', async () => {
  const { order, write, qrKey } = await restaurant()
  for (let table = 1; table <= 21; table++) {
    await write(`table_${table}`, { name: `T-${table}` })
    for (let sent = 0; sent < 10; sent++)
      expect((await order(undefined, undefined, `&s=${qrKey}&t=table_${table}`)).ok).toBe(true)
  }
})

test('guests see the photo that a dish has now', async () => {
  const { card, write } = await restaurant()
  for (const letter of ['A', 'A', 'B']) {
    const photo = `data:image/jpeg;base64,${letter.repeat(5000)}`
    await write('menu_1', { name: 'Naan', price: 120, photo })
    for (const _phone of [1, 2]) expect(await ask(`guest_photo${card}&dish=menu_1`)).toEqual({ ok: true, photo })
  }
})

test("an account that copies another restaurant's key does not get its guests, but a key of its own", async () => {
  const { qrKey, card, write } = await restaurant()
  const { shop } = await ask(`guest_menu${card}`)
  const moved = await restaurant(qrKey)
  expect(await ask(`guest_menu${card}`)).toMatchObject({ ok: true, shop })
  const { qrKey: ownKey, shop: ownName } = await moved.settings()
  expect(await ask(`guest_menu&s=${ownKey}&t=table_1`)).toMatchObject({ shop: ownName, tableName: 'T-1' })
  await write('set_main', { qrKey: 'R'.repeat(20) })
  await restaurant(qrKey)
  expect((await ask(`guest_menu${card}`)).error).toBe('unknown_key')
})

test('huge documents of one restaurant do not let its guests hold up the server', async () => {
  const { card, order, write } = await restaurant()
  const huge = 'x'.repeat(7_500_000)
  await write('menu_1', { name: huge })
  expect((await order()).lines[0].n).toHaveLength(200)
  for (const id of [4, 5]) await write(`menu_${id}`, { desc: huge, sizes: Array(900).fill({ n: 'Half', p: 1 }) })
  expect(JSON.stringify(await ask(`guest_menu${card}`)).length).toBeLessThan(20_000)
  for (const id of [4, 5, 6, 7, 8]) await write(`menu_${id}`, { desc: huge })
  expect((await ask(`guest_menu${card}`)).error).toBe('too_large')

  const long = await restaurant()
  const sizes = Array(200).fill({ n: 'x'.repeat(200), p: 1 })
  for (let id = 10; id < 40; id++) await long.write(`menu_${id}`, { type: 'sizes', sizes })
  expect((await ask(`guest_menu${long.card}`)).error).toBe('too_large')

  const other = await restaurant()
  const key = 'b'.repeat(32)
  await other.write(`qr_${key}`, { table: 'table_1', note: huge }, 'qd_ord')
  expect((await ask(`guest_status${other.card}&orders=${Array(10).fill(key)}`)).error).toBe('too_large')
})
