import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { runServer } from './runServer.ts'
import { startServer } from './startServer.ts'

test('many sign-ups at once hold up nobody who opens the page', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'tallivo-rush-'))
  onTestFinished(() => rmSync(folder, { recursive: true, maxRetries: 5 }))
  const address = `http://127.0.0.1:${await startServer(folder)}/`
  let signedUp = 0
  const rush = Array.from({ length: 20 }, async (_, number) => {
    const body = JSON.stringify({ email: `${number}@shop.pk`, password: 'secret12' })
    expect((await fetch(`${address}api/?action=register`, { method: 'POST', body })).status).toBe(200)
    signedUp++
  })
  await (await fetch(address)).text()
  expect(signedUp).toBeLessThan(10)
  await Promise.all(rush)
})

test('hundreds of requests of one caller hold up nobody else', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'tallivo-rush-'))
  const { port, stop } = await runServer(folder, { TALLIVO_BEHIND_PROXY: '1' })
  onTestFinished(async () => {
    await stop()
    rmSync(folder, { recursive: true, maxRetries: 5 })
  })
  const ask = async (from: string, action: string, body: object, token = '') => {
    const headers = { 'X-Forwarded-For': from, 'X-Pos-Token': token }
    const init = { method: 'POST', body: JSON.stringify(body), headers }
    return (await fetch(`http://127.0.0.1:${port}/api/?action=${action}`, init)).json()
  }
  const { token } = await ask('203.0.113.9', 'register', { email: 'a@shop.pk', password: 'secret12' })
  const k = Array.from({ length: 200 }, (_, page) => `page.${page}`)
  let answered = 0
  const many = Array.from({ length: 150 }, async () => {
    expect(await ask('203.0.113.9', 'usage', { k }, token)).toEqual({ ok: true })
    answered++
  })
  expect((await ask('10.0.0.1', 'ping', {})).ok).toBe(true)
  expect(answered).toBeLessThan(75)
  await Promise.all(many)
})
