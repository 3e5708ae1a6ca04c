import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { startServer } from './startServer.ts'

/** With little memory, so that the test need not fill a large one. */
async function smallServer() {
  const folder = mkdtempSync(join(tmpdir(), 'tallivo-rush-'))
  onTestFinished(() => rmSync(folder, { recursive: true, maxRetries: 5 }))
  const address = `http://127.0.0.1:${await startServer(folder, '--max-old-space-size=400')}/`
  const ask = async (action: string, body?: object, token = '') => {
    const sent = body && { method: 'POST', body: JSON.stringify(body) }
    return (await fetch(`${address}api/?action=${action}`, { ...sent, headers: { 'X-Pos-Token': token } })).json()
  }
  const signUp = (email: string) => ask('register', { email, password: 'secret12' })
  return { address, ask, signUp }
}

test('many sign-ups at once hold up nobody who opens the page', async () => {
  const { address, signUp } = await smallServer()
  let signedUp = 0
  const rush = Array.from({ length: 20 }, async (_, number) => {
    expect((await signUp(`${number}@shop.pk`)).ok).toBe(true)
    signedUp++
  })
  await (await fetch(address)).text()
  expect(signedUp).toBeLessThan(10)
  await Promise.all(rush)
})

test('guests who ask for a menu of long texts do not end the server', async () => {
  const { ask, signUp } = await smallServer()
  const { token } = await signUp('ali@shop.pk')
  const qrKey = 'K'.repeat(20)
  const write = (id: string, set: object) => ask('commit', { opKey: id, writes: [{ col: 'qd_cfg', id, set }] }, token)
  await write('set_main', { qrKey, shop: 'Karahi Point' })
  await write('table_1', { name: 'T-1' })
  for (const dish of ['menu_1', 'menu_2', 'menu_3'])
    expect((await write(dish, { name: 'Karahi', price: 1, desc: 'x'.repeat(11_000_000) })).ok).toBe(true)
  await Promise.all(Array.from({ length: 60 }, () => ask(`guest_menu&s=${qrKey}&t=table_1`)))
  expect((await ask('ping')).ok).toBe(true)
})
