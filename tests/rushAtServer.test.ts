import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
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
