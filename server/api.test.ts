import { randomBytes } from 'node:crypto'
import { once } from 'node:events'
import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises'
import { createServer, request, type Server } from 'node:http'
import { type AddressInfo, createServer as createMailServer, type Socket } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { SessionAnswer } from '#core/account/accountApi.ts'
import { matchesDigest } from '#core/account/digest.ts'
import { maxBatchWrites, type SyncWrite } from '#core/sync/protocol.ts'
import { batchWrites } from '#core/sync/push/batchWrites.ts'
import { Accounts } from './Accounts.ts'
import { maxWaiting } from './accountChanges.ts'
import { openServer, type ServerOptions } from './api.ts'
import { smtpMail } from './MailedLinks.ts'
import { openServerDatabase } from './openServerDatabase.ts'
import { operate } from './operatorCommands.ts'
import { hashPassword } from './secrets.ts'

let folder: string
let now: number
let http: Server | undefined
let api: ReturnType<typeof openServer>
let address: string

async function start(options: Partial<ServerOptions> = {}) {
  await stop()
  api = openServer({ folder, now: () => now, ...options })
  http = createServer((request, response) => api.handle(request, response))
  await new Promise<void>((done) => http!.listen(0, '127.0.0.1', done))
  address = `http://127.0.0.1:${(http.address() as AddressInfo).port}/api/`
}
async function stop() {
  if (!http) return
  http.closeAllConnections()
  http.close()
  http = undefined
  api.close()
}

// biome-ignore lint/suspicious/noExplicitAny: each action has its own
type Answer = { status: number } & Record<string, any>

async function ask(action: string, body?: object | string, token = '', from = ''): Promise<Answer> {
  const response = await fetch(`${address}?action=${action}`, {
    method: body === undefined ? 'GET' : 'POST',
    body: typeof body === 'object' ? JSON.stringify(body) : body,
    headers: { ...(token && { 'X-Pos-Token': token }), ...(from && { 'X-Forwarded-For': `made up, ${from}` }) },
  })
  return { status: response.status, ...(await response.json()) }
}
const signUp = (email: string, password = 'secret1') =>
  ask('register', { email, password }) as unknown as Promise<SessionAnswer>
const product = (id: string, set: object) => ({ opKey: `k-${id}`, writes: [{ col: 'products', id, set }] })

beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'server-'))
  now = Date.UTC(2026, 0, 1)
  await start()
})
afterEach(async () => {
  await stop()
  await rm(folder, { recursive: true })
})

test('an account is the same on every server and finds its data after a restart', async () => {
  const { uid, token, verified } = await signUp(' Ali@Shop.PK ')
  expect(verified).toBe(true)
  expect(uid).toBe('574892e4cf9cb514fc8c79793fbb9e9ae002a722fbf7c1b7669492dde6414ccf')
  await ask('commit', product('p1', { name: 'Chai' }), token)
  await start()
  const again = await ask('sign_in', { email: 'ali@shop.pk', password: 'secret1' })
  expect(again.uid).toBe(uid)
  expect((await ask('pull&col=products&since=0', undefined, again.token)).docs).toEqual([
    { id: 'p1', rev: 1, data: { name: 'Chai' } },
  ])
})

test('nobody reads or changes what belongs to another account', async () => {
  const [a, b] = [await signUp('a@shop.pk'), await signUp('b@shop.pk')]
  await ask('commit', product('p1', { name: 'Chai' }), a.token)
  const made = await ask('support_send', { subject: 'Printer', cat: 'print', body: 'Band hai', app: 'x' }, a.token)
  expect((await ask('sync', { rev: 0, cursors: { products: 0 } }, b.token)).cols).toEqual({})
  expect((await ask('support', undefined, b.token)).tickets).toEqual([])
  expect((await ask('support_send', { id: made.tickets[0].id, body: 'hi' }, b.token)).status).toBe(404)
  const [session, expires] = b.token.split('.')
  const [, , signature] = a.token.split('.')
  for (const forged of [`${session}.${expires}.${signature}`, `1.${now * 2}.`, 'x', ''])
    expect(await ask('sync', { rev: 0, cursors: {} }, forged)).toMatchObject({ status: 401, error: 'auth' })
})

test.each([
  { onThisComputer: true, left: ['p2'] },
  { onThisComputer: false, left: ['p1', 'p2'] },
])(
  'one request empties a shop only where nobody else uses the server: $onThisComputer',
  async ({ left, ...options }) => {
    await start(options)
    const { token } = await signUp('a@shop.pk')
    await ask('commit', product('p1', { name: 'Chai' }), token)
    await ask('commit', { ...product('p2', { name: 'Cheeni' }), fresh: true }, token)
    const { docs } = await ask('pull&col=products&since=0', undefined, token)
    expect(docs.map(({ id }: { id: string }) => id)).toEqual(left)
  },
)

test('a token ends, is renewed, and stops with its session', async () => {
  const { token, refreshToken } = await signUp('a@shop.pk')
  now += 61 * 60_000
  expect((await ask('account', undefined, token)).status).toBe(401)
  const next = await ask('refresh', { refreshToken })
  expect((await ask('account', undefined, next.token)).email).toBe('a@shop.pk')
  await ask('sign_out', { refreshToken })
  expect((await ask('account', undefined, next.token)).status).toBe(401)
  expect(await ask('refresh', { refreshToken })).toMatchObject({ status: 403, error: 'session-ended' })
})

test('while the disk is full, a device whose token has ended gets one with which it can read', async () => {
  const { refreshToken } = await signUp('a@shop.pk')
  const database = openServerDatabase(folder)
  const all: typeof database.all = (sql, ...params) => {
    if (/^(INSERT|UPDATE)/.test(sql)) throw Object.assign(new Error('database or disk is full'), { errcode: 13 })
    return database.all(sql, ...params)
  }
  const accounts = new Accounts({ ...database, all }, { now: () => now, onThisComputer: false })
  expect(accounts.accountOf(accounts.refresh(refreshToken).token).email).toBe('a@shop.pk')
  database.close()
})

test('a clock that was wrong for a day signs nobody out on the own computer', async () => {
  await start({ onThisComputer: true })
  const right = now
  now = Date.UTC(2014, 0, 1)
  const { refreshToken } = await signUp('a@shop.pk')
  now = right
  await signUp('b@shop.pk')
  expect((await ask('refresh', { refreshToken })).email).toBe('a@shop.pk')
})

test.each([
  ['register', { email: 'shop', password: 'secret1' }, 'invalid-email'],
  ['register', { email: 'all:a@shop.pk', password: 'secret1' }, 'invalid-email'],
  ['register', { email: 'a\u001b@shop.pk', password: 'secret1' }, 'invalid-email'],
  ['register', { email: 'b@shop.pk', password: '12345' }, 'weak-password'],
  ['register', { email: 'A@shop.pk', password: 'secret2' }, 'email-already-in-use'],
  ['sign_in', { email: 'a@shop.pk', password: 'secret2' }, 'invalid-credential'],
  ['sign_in', { email: 'b@shop.pk', password: 'secret1' }, 'invalid-credential'],
  ['sign_in', { email: ['a@shop.pk'] }, 'invalid-credential'],
  ['reset_password', { email: 'a@shop.pk' }, 'no-mail'],
  ['reset_password', { email: 'stranger@shop.pk' }, 'no-mail'],
  ['choose_password', { email: 'a@shop.pk', password: 'mine-now' }, 'forbidden'],
])('%s %o is refused: %s', async (action, body, error) => {
  await signUp('a@shop.pk')
  expect(await ask(action, body)).toMatchObject({ ok: false, error })
})

test('guessing a password ends soon, even with many guesses at once', async () => {
  await signUp('a@shop.pk')
  const guesses = await Promise.all(
    Array.from({ length: 12 }, (_, i) => ask('sign_in', { email: 'a@shop.pk', password: `guess-${i}` })),
  )
  expect(guesses.filter(({ error }) => error === 'too-many-requests')).toHaveLength(2)
  const right = { email: 'a@shop.pk', password: 'secret1' }
  expect((await ask('sign_in', right)).status).toBe(429)
  now += 30_000
  expect((await ask('sign_in', right)).status).toBe(200)
})

/** The status of a sign-in of a@shop.pk, behind a proxy. */
const signInFrom = async (from: string, password = 'secret1') =>
  (await ask('sign_in', { email: 'a@shop.pk', password }, '', from)).status

test('the guesses of a stranger keep the owner out at no other address, nor after a new password', async () => {
  await start({ behindProxy: true })
  await signUp('a@shop.pk')
  for (let guess = 0; guess < 10; guess++) await signInFrom('10.0.0.9', `guess${guess}`)
  expect([await signInFrom('10.0.0.9'), await signInFrom('10.0.0.7')]).toEqual([429, 200])
  expect(await operate(folder, 'reset-password', ['a@shop.pk', 'secret2'])).toBe(0)
  expect(await signInFrom('10.0.0.9', 'secret2')).toBe(200)
})

test('a device that goes on with an old password keeps nobody out', async () => {
  await start({ behindProxy: true })
  await signUp('a@shop.pk')
  for (let times = 0; times < 12; times++) expect(await signInFrom('10.0.0.7', 'old-one')).toBe(403)
  expect(await signInFrom('10.0.0.7')).toBe(200)
})

test('all addresses of one line guess as one, and so many lines together keep the owner out nowhere', async () => {
  await start({ behindProxy: true })
  const { refreshToken } = await signUp('a@shop.pk')
  await ask('refresh', { refreshToken }, '', '10.0.0.7')
  const guesses = Array.from({ length: 12 }, (_, i) => signInFrom(`2001:db8:0:1::${i}`, `guess-${i}`))
  expect((await Promise.all(guesses)).filter((status) => status === 429)).toHaveLength(2)
  expect(await signInFrom('2001:db8:0:1:2:3:4:5%a:b:c', 'guess-13')).toBe(429)
  await start({ behindProxy: true })
  for (let line = 0; line < 7; line++)
    await Promise.all(Array.from({ length: 10 }, (_, i) => signInFrom(`10.1.0.${line}`, `guess-${line}-${i}`)))
  expect([await signInFrom('10.1.1.1', 'one-more'), await signInFrom('10.1.1.1', 'two-more')]).toEqual([403, 429])
  // where one of his devices works, he may mistype it
  expect([await signInFrom('10.0.0.7', 'mistyped'), await signInFrom('10.0.0.7', 'again')]).toEqual([403, 403])
  expect(await signInFrom('10.0.0.8')).toBe(200)
})

test('who signs in fifty times at once holds up no other shop, nor one behind the same address', async () => {
  await start({ behindProxy: true })
  for (const email of ['a@shop.pk', 'b@shop.pk']) await signUp(email)
  const many = Array.from({ length: 50 }, () => signInFrom('10.0.0.9'))
  const neighbour = ask('sign_in', { email: 'b@shop.pk', password: 'secret1' }, '', '10.0.0.9')
  const shop = Array.from({ length: 20 }, () => signInFrom('10.0.0.7'))
  expect(new Set(await Promise.all(shop))).toEqual(new Set([200]))
  expect((await neighbour).status).toBe(200)
  expect(new Set(await Promise.all(many))).toEqual(new Set([200, 429]))
})

test('hundreds of requests of one caller hold up nobody else, nor another account behind his address', async () => {
  await start({ behindProxy: true })
  const [{ token }, neighbour] = [await signUp('a@shop.pk'), await signUp('b@shop.pk')]
  // All of them are there before the first is answered, however slowly they were sent.
  const come: Parameters<typeof api.handle>[] = []
  http!.removeAllListeners('request').on('request', (...one) => {
    if (come.push(one) === 152) for (const each of come) void api.handle(...each)
  })
  let answered = 0
  const many = Array.from({ length: 150 }, async () => {
    expect(await ask('usage', { k: ['page'] }, token, '203.0.113.9')).toMatchObject({ ok: true })
    answered++
  })
  const others = [ask('ping', {}, '', '10.0.0.1'), ask('usage', { k: ['page'] }, neighbour.token, '203.0.113.9')]
  expect(await Promise.all(others)).toMatchObject([{ ok: true }, { ok: true }])
  expect(answered).toBeLessThan(20)
  await Promise.all(many)
})

test('who reads a large shop many times at once does not hold up the next account behind his address', async () => {
  await start({ behindProxy: true })
  const [{ token }, neighbour] = [await signUp('a@shop.pk'), await signUp('b@shop.pk')]
  const letters = (count: number) => randomBytes(count).toString('hex')
  await ask('commit', product('p1', { name: letters(1_000_000) }), token)
  await ask('commit', product('p1', { name: letters(3_000) }), neighbour.token)
  const read = (of: string) => ask('pull&col=products&since=0', undefined, of, '203.0.113.9')
  let answered = 0
  const many = Array.from({ length: 16 }, () => read(token).then(() => ++answered))
  await Promise.race(many)
  expect((await read(neighbour.token)).docs).toHaveLength(1)
  expect(answered).toBeLessThan(10)
  await Promise.all(many)
})

test('where nobody may sign up, the operator makes the accounts', async () => {
  await start({ closed: true })
  expect(await ask('register', { email: 'a@shop.pk', password: 'secret1' })).toMatchObject({ error: 'sign-up-closed' })
  vi.spyOn(console, 'log').mockReturnValue()
  expect(await operate(folder, 'add', ['a@shop.pk', 'secret1'])).toBe(0)
  expect((await ask('sign_in', { email: 'a@shop.pk', password: 'secret1' })).status).toBe(200)
})

test('an address that was mistyped at the sign-up is found again when another one is to get a new password', async () => {
  await signUp('rehmt@shop.pk')
  const said = vi.spyOn(console, 'error').mockReturnValue()
  for (const words of [['rehmat@shop.pk', 'secret2'], []]) {
    expect(await operate(folder, 'reset-password', words)).toBe(1)
    expect(said).toHaveBeenLastCalledWith(expect.stringContaining('It has these:\nrehmt@shop.pk'))
  }
})

test('one account cannot fill the list of pages that are used', async () => {
  const { token } = await signUp('a@shop.pk')
  for (let part = 0; part < 4; part++)
    await ask('usage', { k: Array.from({ length: 200 }, (_, page) => `page.${part}.${page}`) }, token)
  const database = openServerDatabase(folder)
  expect(database.all('SELECT count(*) AS pages FROM page_use')).toEqual([{ pages: 500 }])
  database.close()
})

test('a token from before a server was put back does not open what another shop has there now', async () => {
  const path = join(folder, 'server.sqlite')
  await stop()
  const copy = await readFile(path)
  await start()
  const before = await signUp('a@shop.pk')
  await stop()
  await writeFile(path, copy)
  await start()
  const other = await signUp('b@shop.pk')
  expect(other.token.split('.')[0]).toBe(before.token.split('.')[0])
  expect((await ask('account', undefined, before.token)).status).toBe(401)
  expect((await ask('account', undefined, other.token)).email).toBe('b@shop.pk')
})

test('with mail an account syncs once its address is proven, and a forgotten password ends all sessions', async () => {
  const mails: { to: string; text: string }[] = []
  await start({ mail: { address: 'https://shop.example', send: async (mail) => void mails.push(mail) } })
  const { token, verified } = await signUp('a@shop.pk')
  expect(verified).toBe(false)
  expect(await ask('commit', product('p1', {}), token)).toMatchObject({ status: 401, error: 'not_verified' })
  const open = (init?: RequestInit) =>
    fetch(
      mails
        .at(-1)!
        .text.match(/https:\S+/)![0]
        .replace('https://shop.example/api/', address),
      init,
    )
  expect((await open()).status).toBe(200)
  expect((await ask('account', undefined, token)).verified).toBe(true)
  expect((await ask('commit', product('p1', {}), token)).status).toBe(200)

  expect((await ask('reset_password', { email: 'stranger@shop.pk' })).by).toBe('mail')
  expect(mails).toHaveLength(1)
  expect((await ask('reset_password', { email: 'A@shop.pk' })).by).toBe('mail')
  expect((await open({ method: 'POST', body: new URLSearchParams({ password: '123' }) })).status).toBe(400)
  expect((await open({ method: 'POST', body: new URLSearchParams({ password: 'new-secret' }) })).status).toBe(200)
  expect((await open()).status).toBe(410)
  expect((await ask('account', undefined, token)).status).toBe(401)
  expect((await ask('sign_in', { email: 'a@shop.pk', password: 'new-secret' })).status).toBe(200)
})

/** Speaks no more of SMTP than a login needs, and repeats what it is told when it refuses it. */
const refuseLogin = (socket: Socket) => {
  socket.write('220 mail\r\n')
  socket.on('data', (line) => {
    socket.write(/^EHLO/.test(`${line}`) ? '250-mail\r\n250 AUTH PLAIN\r\n' : `535 not valid: ${line}`)
  })
}

test.each([
  ['does not answer', () => {}],
  ['refuses the login', refuseLogin],
])('a sign-up says when the mail server %s, and no password reaches the log', async (_, answer) => {
  const mailServer = createMailServer(answer)
  await once(mailServer.listen(0, '127.0.0.1'), 'listening')
  const { port } = mailServer.address() as AddressInfo
  const server = `smtp://ali:secret@127.0.0.1:${port}/?greetingTimeout=50&ignoreTLS=true`
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  await start({ mail: smtpMail(server, 'shop@shop.example', 'https://shop.example') })
  expect(await signUp('a@shop.pk')).toMatchObject({ ok: true, verified: false, lacksMail: true })
  expect(String(log.mock.calls)).toContain('Mail not sent')
  expect(String(log.mock.calls)).not.toMatch(/secret|AUTH PLAIN/)
  log.mockRestore()
  mailServer.close()
})

test('in the desktop window a new password is chosen at once', async () => {
  await start({ onThisComputer: true, isFromOwnWindow: () => true })
  await signUp('a@shop.pk')
  expect((await ask('reset_password', { email: 'a@shop.pk' })).by).toBe('here')
  expect((await ask('choose_password', { email: 'a@shop.pk', password: 'new-secret' })).uid).toBeTruthy()
  expect((await ask('sign_in', { email: 'a@shop.pk', password: 'secret1' })).status).toBe(403)
})

test.each([
  ['no JSON', 'commit', '{"opKey":', 400],
  ['too large a body', 'commit', JSON.stringify({ writes: 'x'.repeat(12 * 1024 * 1024) }), 413],
  ['too many writes', 'commit', { writes: Array(1001).fill({ col: 'products', id: 'p', set: {} }) }, 400],
  [
    'an unknown collection',
    'commit',
    {
      writes: [
        { col: 'products', id: 'p' },
        { col: 'accounts', id: 'p' },
      ],
    },
    400,
  ],
  ['a write without an id', 'commit', { writes: [{ col: 'products', set: {} }] }, 400],
  ['a number that is none', 'commit', { writes: [{ col: 'products', id: 'p', inc: { stockQuantity: '5' } }] }, 400],
  ['a GET', 'commit', undefined, 405],
  ['an action nobody knows', 'toString', {}, 404],
])('%s is refused and changes nothing', async (_, action, body, status) => {
  const { token } = await signUp('a@shop.pk')
  expect(await ask(action, body, token)).toMatchObject({ status, ok: false, message: expect.any(String) })
  expect((await ask('sync', { rev: 0, cursors: { products: 0 } }, token)).rev).toBe(0)
})

test('a sign-in that is still checking the old password does not outlive a reset', async () => {
  await signUp('a@shop.pk')
  const database = openServerDatabase(folder)
  const accounts = new Accounts(database, { now: () => now, onThisComputer: false })
  const newHash = await hashPassword('new-secret')
  const signingIn = accounts.signIn('a@shop.pk', 'secret1')
  database.all('UPDATE accounts SET password = ?', newHash)
  await expect(signingIn).rejects.toMatchObject({ error: 'invalid-credential' })
  database.close()
})

test("a stranger's commit is refused before its body has arrived", async () => {
  const sent = request(`${address}?action=commit`, { method: 'POST', headers: { 'Content-Length': 1_000_000 } })
  sent.on('error', () => {}).write('[[[')
  const [response] = await once(sent, 'response')
  expect(response.statusCode).toBe(401)
})

const addTo = (id: string) => ({ col: 'products', id, inc: { stockQuantity: -1 } })

test.each([
  ['a large body without a login', 'sign_in', { email: 'a@shop.pk', password: 'secret1', more: 'x'.repeat(10_000) }],
  ['deep nesting', 'commit', `{"writes":[],"more":${'['.repeat(100)}${']'.repeat(100)}}`],
  ['countless values', 'commit', { writes: [], quote: '"\\', more: Array(500_000).fill(0) }],
  ['a commit that names a large document often', 'commit', { writes: Array(50).fill(addTo('large')) }],
  ['the same under a used key', 'commit', { opKey: 'k-large', writes: Array(50).fill(addTo('large')) }],
  ['a commit that names a document of many values often', 'commit', { writes: Array(50).fill(addTo('dense')) }],
  [
    'a document that grows beyond any record',
    'commit',
    { writes: product('large', { more: 'x'.repeat(7_500_000) }).writes },
  ],
  ['asking for a large document often', 'missing', { ids: Array(50).fill(['products', 'large']) }],
])('%s is too much work for one request', async (_, action, body) => {
  const { token } = await signUp('a@shop.pk')
  await ask('commit', product('large', { name: 'x'.repeat(1_000_000) }), token)
  await ask('commit', product('dense', { name: Array(20_000).fill(0) }), token)
  expect(await ask(action, body, token)).toMatchObject({ status: 413, error: 'too_large' })
  expect((await ask('sync', { rev: 0, cursors: {} }, token)).rev).toBe(2)
})

test('the largest requests of real devices stay within the limits', async () => {
  const { token } = await signUp('a@shop.pk')
  const ids = Array.from({ length: maxBatchWrites }, (_, number) => `p${number}`)
  const uploads: SyncWrite[] = [
    ...ids.map((id) => ({ col: 'products' as const, id, set: { name: id, imageUrl: 'A'.repeat(100_000) } })),
    { col: 'repairs', id: 'photo', set: { photo: '[{,'.repeat(2_000_000) } },
  ]
  for (const { writes } of batchWrites(uploads)) expect((await ask('commit', { writes }, token)).status).toBe(200)
  expect((await ask('commit', { writes: ids.map(addTo) }, token)).status).toBe(200)
  expect((await ask('missing', { ids: ids.map((id) => ['products', id]) }, token)).missing).toEqual([])
})

test.each([
  ['airvane', 'adminPass', 'zv_cfg'],
  ['autoparts', 'pin', 'ap_cfg'],
])(
  'an owner of %s who has forgotten his own word gets a new one, while the program runs',
  async (businessType, key, col) => {
    const { token } = await signUp('a@shop.pk')
    const said = vi.spyOn(console, 'log').mockReturnValue()
    vi.spyOn(console, 'error').mockReturnValue()
    expect(await operate(folder, 'reset-owner', ['a@shop.pk'])).toBe(1)
    const settings = { [key]: 'forgotten', shop: 'Al-Noor' }
    const writes = [
      { col: 'profile', id: 'main', set: { businessType } },
      { col, id: 'set_main', set: settings },
    ]
    const { rev } = await ask('commit', { opKey: 'op:dev:1:1', writes }, token)
    expect(await operate(folder, 'reset-owner', ['A@shop.pk'])).toBe(0)
    const [word] = /\d{6}/.exec(String(said.mock.lastCall))!
    const { cols } = await ask('sync', { rev, cursors: { [col]: rev } }, token)
    const { data } = cols[col].docs[0]
    expect(data.shop).toBe('Al-Noor')
    expect(await matchesDigest(word, data[key])).toBe(true)
  },
)

test('waiting devices hear at once of a change in their own shop, and no shop can hold any number of requests', async () => {
  const [{ token }, other] = [await signUp('ali@shop.pk'), await signUp('sana@shop.pk')]
  const { counter } = await ask('wait', {}, token)
  const answered: number[] = []
  const waiting = Array.from({ length: maxWaiting + 1 }, async () => {
    answered.push((await ask('wait', { seen: counter }, token)).status)
  })
  await expect.poll(() => answered).toEqual([429])
  await ask('commit', product('p', { name: 'Chai' }), other.token)
  expect(answered).toEqual([429])
  await ask('commit', product('p', { name: 'Chai' }), token)
  await Promise.all(waiting)
  expect(answered).toEqual([429, ...Array(maxWaiting).fill(200)])
})
