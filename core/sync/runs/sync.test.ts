import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { login } from '../../account/signIn.ts'
import { tills } from '../../database/documents/numberMark.ts'
import { localLink } from '../../database/localLink.ts'
import { accepted } from '../../database/refusal.ts'
import { testShop } from '../../database/testShop.ts'
import type { Ports } from '../../shop/ports.ts'
import { ShopController } from '../../shop/ShopController.ts'
import { ApiError } from '../client/ApiError.ts'
import type { LanClient } from '../lanClient.ts'
import type { SyncWrite } from '../protocol.ts'
import { lanOff } from '../testLan.ts'
import { keepInSync } from './keepInSync.ts'
import { syncNow, uploadAllData } from './sync.ts'
import { missesOthers, refreshSyncCounters } from './syncStatus.ts'

const address = 'https://shop.example/api/'

/** Answers in place of the server; an error refuses. */
let answer: (action: string, writes: SyncWrite[]) => object
let sent: string[]
let left: boolean

async function openShop(lan: Partial<LanClient> = {}): Promise<ShopController> {
  const fetch: typeof globalThis.fetch = async (url, init) => {
    const action = new URL(String(url)).searchParams.get('action')!
    const { writes = [] } = JSON.parse(String(init?.body ?? '{}')) as { writes?: SyncWrite[] }
    try {
      const result = answer(action, writes)
      sent.push(...writes.map(({ col, id }) => `${col}/${id}`))
      return Response.json({ ok: true, rev: 1, changed: false, ...result })
    } catch (error) {
      const { code, message, error: word } = error as ApiError
      if (code === 0) throw new TypeError('fetch failed')
      return Response.json({ ok: false, error: word, message }, { status: code })
    }
  }
  const shop = new ShopController(localLink(testShop().store), {
    lan: { ...lanOff, ...lan },
    fetch,
    warn: () => {},
  } as Partial<Ports> as Ports)
  const session = { uid: 'a', email: 'a@b.pk', verified: true, token: 't', refreshToken: 'r', renewAt: 8e15 }
  await shop.prefs.set({
    server_url: address,
    data_owner: 'a',
    [`auth_session_${address}`]: JSON.stringify(session),
    srv_boot_a: true,
    'srv_boot_a@lan_h': lan.resolveEndpoint && true,
  })
  return shop
}

beforeEach(() => {
  answer = () => ({})
  sent = []
  left = false
  vi.spyOn(console, 'warn').mockImplementation(() => {})
})

test('the status says that all is synced only while it is so', async () => {
  const shop = await openShop()
  await syncNow(shop)
  expect(shop.sync).toMatchObject({ isSynced: true, text: expect.stringMatching(/^All data synced/) })
  await shop.db.saveProductEntry({ product: { uid: 'p', name: 'Chai' } })
  await refreshSyncCounters(shop)
  expect(shop.sync).toMatchObject({ isSynced: false, pending: 1, text: '1 change(s) uploading...' })
  answer = (action) => {
    if (action === 'sync') throw new ApiError(0, '', '')
    return {}
  }
  await syncNow(shop)
  expect(shop.sync).toMatchObject({ isSynced: false, pending: 0, text: expect.stringMatching(/^Offline: server se/) })
})

test('a device that hears nothing from the others knows it after a while; one that works alone misses nobody', async () => {
  const shop = await openShop()
  await shop.readLists().all
  vi.useFakeTimers()
  onTestFinished(() => {
    shop.end()
    vi.useRealTimers()
  })
  let isReached = true
  answer = () => {
    if (isReached) return {}
    throw new ApiError(0, '', '')
  }
  const missesAfter = async (seconds: number) => {
    await vi.advanceTimersByTimeAsync(seconds * 1000)
    return missesOthers(shop, 20_000)
  }
  keepInSync(shop)
  expect(await missesAfter(60)).toBe(false)
  isReached = false
  expect(await missesAfter(60)).toBe(false)
  await shop.db.upsertDoc(tills.write({ since: 1, used: 0, mark: 0 }, tills.keyOf('other')))
  expect(await missesAfter(60)).toBe(true)
  // It was shut for the night, and its first try finds the Wi-Fi not yet there.
  isReached = true
  expect(await missesAfter(20)).toBe(false)
  isReached = false
  vi.setSystemTime(Date.now() + 8 * 3_600_000)
  expect(await missesAfter(12)).toBe(false)
  expect(await missesAfter(30)).toBe(true)
})

test.each([true, false])('a sync that the user asks for shows until it ends, signed in: %s', async (isSignedIn) => {
  const shop = await openShop()
  if (!isSignedIn) await shop.account.signOut()
  const run = syncNow(shop)
  expect(shop.sync.busy).toBe(true)
  await run
  expect(shop.sync.busy).toBe(false)
})

test('an upload of everything that finds no connection is shown as queued until it has gone', async () => {
  const shop = await openShop()
  await shop.db.saveProductEntry({ product: { uid: 'p', name: 'Chai' } })
  await syncNow(shop)
  answer = () => {
    throw new ApiError(0, '', '')
  }
  expect(await uploadAllData(shop)).toBe(false)
  await syncNow(shop)
  expect(shop.sync.text).toBe('Upload queued - will finish when online')
  answer = (action) => (action === 'missing' ? { missing: [0] } : {})
  await syncNow(shop)
  expect([sent, shop.sync.isSynced]).toEqual([['products/p', 'products/p'], true])
})

test('whatever says ok to everything at a mistyped address takes over no shop', async () => {
  const shop = await openShop()
  await shop.db.saveProductEntry({ product: { uid: 'p', name: 'Chai' } })
  await syncNow(shop)
  expect(await login(shop, 'a@b.pk', 'secret12')).toMatch(/^Server ka jawab sahi nahi/)
  expect(await shop.db.countData()).toBe(1)
})

test('documents that an old server does not take are held; everything else goes on', async () => {
  const shop = await openShop()
  for (const uid of ['1', '2']) await shop.db.upsertDoc({ collection: 'offers', uid, data: {} })
  await shop.db.saveProductEntry({ product: { uid: 'p', name: 'Chai' } })
  let tries = 0
  answer = (action, [write]) => {
    if (write?.col === 'offers') tries++
    else if (action !== 'pull') return {}
    throw new ApiError(400, 'bad_request', 'Unknown collection.')
  }
  await syncNow(shop)
  expect([sent, tries]).toEqual([['products/p'], 1])
  expect(shop.sync.text).toMatch(/^2 change\(s\): Server update/)
  answer = () => ({})
  await syncNow(shop)
  expect(sent).toEqual(['products/p', 'offers/1', 'offers/2'])
})

test('a refused change holds back only what follows it on the same record, and is told', async () => {
  const shop = await openShop()
  const { id } = accepted(await shop.db.saveProductEntry({ product: { uid: 'p', name: 'Chai' } }))
  await shop.db.updateProduct(id, { name: 'Chai patti' }, 3)
  await shop.db.saveProductEntry({ product: { uid: 'q', name: 'Cheeni' } })
  answer = (_, [write]) => {
    if (write?.id === 'p') throw new ApiError(409, 'refused', 'Nahi')
    return {}
  }
  await syncNow(shop)
  expect([sent, shop.sync.text]).toEqual([['products/q'], 'Sync error: 1 change(s) rejected - Nahi'])
  answer = () => ({})
  await syncNow(shop)
  expect(sent).toEqual(['products/q', 'products/p', 'products/p', 'products/p'])
})

test('a device that the Main device removed forgets it, and turns to the internet server', async () => {
  const endpoint = { baseUrl: 'http://hub/api/', token: 't', hubId: 'h', isThisDevice: false }
  const shop = await openShop({
    resolveEndpoint: async () => (left ? undefined : endpoint),
    leaveMainDevice: async () => {
      left = true
      return true
    },
  })
  answer = () => {
    if (!left) throw new ApiError(401, 'not_paired', 'Pair again')
    return {}
  }
  await syncNow(shop)
  expect(shop.sync.text).toMatch(/^Main device ne is device ko hata diya/)
  await syncNow(shop)
  expect(shop.sync.text).toMatch(/^All data synced with internet server/)
})

test('a restored backup goes to one target: what was begun at another one is not sent there later', async () => {
  const endpoint = { baseUrl: 'http://hub/api/', token: 't', hubId: 'h', isThisDevice: false }
  const shop = await openShop({ role: 'client', resolveEndpoint: async () => (left ? undefined : endpoint) })
  await shop.db.saveProductEntry({ product: { uid: 'p', name: 'Chai' } })
  await syncNow(shop)
  await shop.prefs.set({ needs_restore_reconcile: true })
  answer = (action) => {
    if (action === 'commit') throw new ApiError(0, '', '')
    return {}
  }
  await syncNow(shop)
  answer = () => ({})
  for (const isAway of [true, false]) {
    left = isAway
    sent = []
    await syncNow(shop)
    expect(sent.includes('products/p')).toBe(isAway)
  }
})

test('lines that reach the server before their bill join it when it comes, unless they were removed since', async () => {
  const shop = await openShop()
  const line = (productName: string) => ({ saleUid: 'bill', productName, quantity: 2, salePrice: 10 })
  const changes: [col: string, id: string, data: object][] = [
    ['sale_items', 'rice', line('Chawal')],
    ['sale_items', 'sugar', line('Cheeni')],
    ['sale_items', 'sugar', { deleted: true }],
    ['sales', 'bill', { billNumber: 'B-1', grandTotal: 20 }],
  ]
  for (const [place, [col, id, data]] of changes.entries()) {
    expect(shop.saleItems.rows).toEqual([])
    const rev = place + 1
    answer = () => ({ rev, changed: true, cols: { [col]: { last: rev, docs: [{ id, rev, data }] } } })
    await syncNow(shop)
  }
  expect(shop.saleItems.rows).toMatchObject([{ saleId: shop.sales.rows[0].id, productName: 'Chawal', totalPrice: 20 }])
})
