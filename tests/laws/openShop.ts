import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { onTestFinished, vi } from 'vitest'
import { nodeFiles } from '#core/database/files/nodeFiles.ts'
import { accepted, Refusal } from '#core/database/refusal.ts'
import { ShopStore } from '#core/database/ShopStore.ts'
import { systemSource } from '#core/database/source.ts'
import type { DateRange } from '#core/formats/dates.ts'
import { amountText } from '#core/formats/numberText.ts'
import { showsAsZero } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { syncNow } from '#core/sync/runs/sync.ts'
import { fetchFrom } from '#hub/api/testServer.ts'
import { HubStore } from '#hub/store/HubStore.ts'
import { periodRange } from '#kit/formats/periodRange.ts'
import { allData } from '#web/data.ts'
import { closeDevices, openDevice } from '../openDevice.ts'
import { type Counter, type Figure, type Figures, NotForThisKind } from './Counter.ts'
import type { Kind } from './kinds.ts'

/** A counter as the laws use it: whatever they ask for is there, or the law is not for this kind. */
export interface Shop extends Omit<Required<Counter>, 'open' | 'figures' | 'asks'> {
  figures(day?: DateRange): Figures
  /** Fails unless every place that shows one of these figures shows this number. */
  says(expected: Figures, day?: DateRange): void
  /** Fails unless the bill asks Ali for this amount, wherever it says so. */
  asks(bill: string, amount: number): void
  /** The same kind of shop on a new computer, with nothing in it. */
  anew(): Promise<Shop>
  /** The drawer is counted and right, where the kind counts it, and the next morning comes. Gives the day that has ended. */
  endDay(): Promise<DateRange>
}

const address = 'https://shop.test/api/'
const session = { uid: 'shop', email: 'a@shop.pk', verified: true, token: 't', refreshToken: 'r', renewAt: 8e15 }
const login = { server_url: address, [`auth_session_${address}`]: JSON.stringify(session) }
const minute = 60_000

const today = (): DateRange => periodRange('today')

/** An hour passes. */
export const wait = (): unknown => vi.setSystemTime(Date.now() + 60 * minute)

/** The next morning at 10. Returns the day that has ended. */
export function sleep(): DateRange {
  const day = today()
  vi.setSystemTime(day.end + 1 + 600 * minute)
  return day
}

/**
 * A new shop of this kind, entered unless it `isEmpty`. `another` opens one more counter of it, `meet` lets them hear of each other. Databases live in
 * memory; that of a shop which `backsUp` is a file, since a daily copy is one of it.
 */
export async function openShop(kind: Kind, { backsUp = false, isEmpty = false } = {}) {
  const { businessType, counterOf } = kind
  if (!isEmpty) vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 0, 14, 10) })
  const server = new HubStore(':memory:', { forwards: false })
  const devices: ShopController[] = []
  const ask = fetchFrom(server)
  let isHearing = false
  const folder = backsUp && mkdtempSync(join(tmpdir(), 'laws-'))
  onTestFinished(() => {
    closeDevices()
    server.close()
    if (folder) rmSync(folder, { recursive: true })
    vi.useRealTimers()
  })

  /** Others are told at once of each change, and so of the half of a deed. */
  async function hear(from: ShopController): Promise<void> {
    if (isHearing) return
    isHearing = true
    for (const shop of devices) if (shop !== from) await syncNow(shop)
    isHearing = false
  }

  async function openCounter(behind = 0): Promise<Counter> {
    const clock = { ...systemSource, now: () => Date.now() - behind }
    const store = new ShopStore(nodeFiles(devices.length === 0 && folder ? folder : undefined), allData, clock)
    store.run('setPreferences', [login])
    const shop = await openDevice(store, address, async (input, init) => {
      const answer = await ask(input, init)
      if (String(input).includes('commit')) await hear(shop)
      return answer
    })
    devices.push(shop)
    return counterOf(shop)
  }

  async function meet(): Promise<void> {
    // what one mends after hearing of another has to reach that one again
    for (const shop of [...devices, ...devices, ...devices]) {
      vi.setSystemTime(Date.now() + minute)
      await syncNow(shop)
    }
  }

  const first = await openCounter()
  const profile = { shopName: 'Bismillah', ownerName: 'Ali', mobile: '', city: '', email: session.email, createdAt: 1 }
  accepted(await devices[0].db.saveProfile({ ...profile, businessType }))
  if (!isEmpty) await first.open()
  const anew = async () => (await openShop(kind, { backsUp, isEmpty: true })).shop
  /** Its clock can be behind, in minutes. */
  const another = async (behind = 0) => {
    const counter = await openCounter(behind * minute)
    await meet()
    return shopAt(counter, anew)
  }
  return { shop: shopAt(first, anew), device: devices[0], another, meet }
}

/** Each deed takes a minute. */
function shopAt(counter: Counter, anew: () => Promise<Shop>): Shop {
  const figures = (day = today()) => counter.figures(day)
  const own = {
    figures,
    anew,
    says(expected: Figures, day = today()) {
      const said = figures(day)
      const asked = (Object.keys(expected) as (keyof Figures)[]).filter((name) => said[name] !== undefined)
      if (asked.length === 0) throw new NotForThisKind(`no ${Object.keys(expected)}`)
      compare(Object.fromEntries(asked.map((name) => [name, [said[name]!, expected[name]!]])))
    },
    asks(bill: string, amount: number) {
      if (!counter.asks) throw new NotForThisKind('no asks')
      compare({ 'the bill asks': [counter.asks(bill), amount] })
    },
    async endDay() {
      await counter.closeDay?.(lowest(figures().drawer))
      return sleep()
    },
  }
  return new Proxy(own as Shop, {
    get(_, name: keyof Shop) {
      // a promise asks whether this is another one
      if (name in own || (name as string) === 'then') return own[name as keyof typeof own]
      if (!(name in counter)) throw new NotForThisKind(`no ${name}`)
      vi.setSystemTime(Date.now() + minute)
      return counter[name as keyof Counter]
    },
  })
}

export const lowest = (figure: Figure = 0): number => Math.min(...Object.values(placesOf(figure)))

/** Whether the program lets somebody do this. It may refuse; it may not do it wrongly. */
export const allows = (deed: Promise<unknown>): Promise<boolean> =>
  deed.then(
    () => true,
    (error) => {
      if (error instanceof Refusal) return false
      throw error
    },
  )

const placesOf = (figure: Figure) => (typeof figure === 'number' ? { '': figure } : figure)

/** Fails with all that differs: "drawer: 5,000 for 0, sale (home): 0 for 5,000". */
function compare(figures: Record<string, [said: Figure, expected: Figure]>): void {
  const wrong = Object.entries(figures).flatMap(([name, [said, expected]]) =>
    Object.entries(placesOf(said)).flatMap(([place, is]) => {
      const wanted = typeof expected === 'number' ? expected : expected[place]
      const where = place && ` (${place})`
      return showsAsZero(is - wanted) ? [] : [`${name}${where}: ${amountText(is)} for ${amountText(wanted)}`]
    }),
  )
  if (wrong.length > 0) throw new Error(wrong.join(', '))
}
