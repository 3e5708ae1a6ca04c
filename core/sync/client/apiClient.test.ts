/*
 * Checks how a typed address becomes the API's base, and how `apiClient` handles logins, refusals
 * and silence. Each test passes its own `send` in place of `fetch`, so requests never reach a
 * network.
 */
import { expect, test } from 'vitest'
import { apiBaseUrl } from './apiBaseUrl.ts'
import { apiClient } from './apiClient.ts'

test.each([
  ['', 'http://localhost:47213/', 'http://localhost:47213/api/'],
  ['  ', 'https://shop.example/pos/index.html?x=1', 'https://shop.example/pos/api/'],
  ['shop.example', '', 'https://shop.example/api/'],
  [' http://192.168.1.5:8080/ ', '', 'http://192.168.1.5:8080/api/'],
  ['https://shop.example/pos/api?x#y', '', 'https://shop.example/pos/api/'],
])('the address typed as "%s" on %s is %s', (typed, page, base) => {
  // Without a typed address, `api/` is resolved against the page, which drops its file name and
  // query. A typed one gets https unless it names a scheme, and an `api` at its end is not
  // doubled.
  expect(apiBaseUrl(typed, page)).toBe(base)
})

/** A server that takes only the second token, and what it was asked with. */
function pickyServer(status = 401) {
  const tokens: (string | null)[] = []
  const send: typeof fetch = async (_, init) => {
    tokens.push(new Headers(init?.headers).get('X-Pos-Token'))
    if (tokens.at(-1) === 'new') return Response.json({ ok: true })
    return Response.json({ ok: false, error: 'auth', message: 'm' }, { status })
  }
  const ask = apiClient(
    () => 'https://shop.example/api/',
    async (fresh) => (fresh ? 'new' : 'old'),
    send,
  )
  return { ask, tokens }
}

test('a refused login is renewed once, and never asked for where none is needed', async () => {
  const login = pickyServer()
  expect(await login.ask('features')).toEqual({ ok: true })
  expect(login.tokens).toEqual(['old', 'new'])
  const open = pickyServer()
  // The 401 is passed on after a single request, since the retry is only for actions that send a
  // login. The one recorded token is null because the header was never set.
  await expect(open.ask('ping', { login: false })).rejects.toMatchObject({ code: 401, message: 'm' })
  expect(open.tokens).toEqual([null])
})

test.each([
  ['nonsense', async () => 'x', { code: 0, error: 'bad_url' }],
  ['https://shop.example/', async () => undefined, { code: 401, error: 'auth' }],
])('nothing is sent to %s without an address and a login', async (address, token, error) => {
  // Had it been called, the client would report the code 'network', so the expected errors also
  // prove that nothing was sent.
  const send = () => Promise.reject(new Error('sent'))
  await expect(apiClient(() => address, token, send)('sync', { body: {} })).rejects.toMatchObject(error)
})

test.each([
  ['arrives slowly', 15, { ok: true, text: 'x'.repeat(15) }],
  ['falls silent', 3, { code: 0, error: 'timeout' }],
])('an answer that %s may take longer than the limit, but a silence may not', async (_, parts, outcome) => {
  const text = JSON.stringify({ ok: true, text: 'x'.repeat(15) })
  const send: typeof fetch = async (_, init) => {
    const { readable, writable } = new TransformStream<Uint8Array, Uint8Array>()
    const writer = writable.getWriter()
    // This response is not tied to the signal by itself. Passing the abort on makes the pending
    // read fail with the timeout's reason, otherwise the silent case would hang.
    init?.signal?.addEventListener('abort', () => void writer.abort(init.signal?.reason).catch(() => {}))
    const drip = async () => {
      // The text has 36 characters, so parts of 3 use it up after 12. The last three writes are
      // empty but still count as signs of life.
      const size = Math.ceil(text.length / 15)
      for (let part = 0; part < parts; part++) {
        await writer.write(new TextEncoder().encode(text.slice(part * size, (part + 1) * size)))
        await new Promise((resolve) => setTimeout(resolve, 50))
      }
      // After 3 parts the stream stays open on purpose: closing it would give an unreadable answer
      // instead of a timeout.
      if (parts === 15) await writer.close()
    }
    drip().catch(() => {})
    return new Response(readable)
  }
  const ask = apiClient(
    () => 'https://shop.example/api/',
    async () => 't',
    send,
  )
  // Fifteen parts at 50 ms take about 750 ms, well over the limit of 300, yet succeed because each
  // part restarts the timer.
  const answer = await ask('sync', { timeout: 300 }).catch((error) => error)
  expect(answer).toMatchObject(outcome)
})
