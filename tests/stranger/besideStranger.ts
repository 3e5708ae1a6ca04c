import { randomUUID } from 'node:crypto'
import { once } from 'node:events'
import { mkdtempSync, readdirSync, readFileSync, rmSync, statSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout } from 'node:timers/promises'
import { Worker } from 'node:worker_threads'
import { login, register } from '#core/account/signIn.ts'
import { nodeFiles } from '#core/database/files/nodeFiles.ts'
import { accepted } from '#core/database/refusal.ts'
import { ShopStore } from '#core/database/ShopStore.ts'
import { testBill } from '#core/sales/checkout/testBill.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { keepInSync } from '#core/sync/runs/keepInSync.ts'
import { syncNow } from '#core/sync/runs/sync.ts'
import { pageFolder } from '#server/pageServer.ts'
import { allData } from '#web/data.ts'
import { closeDevices, openDevice } from '../openDevice.ts'
import { runServer } from '../runServer.ts'
import type { Report, Target } from './stranger.ts'

const stockAtFirst = 1_000_000

interface Waits {
  /** milliseconds until each answer had come */
  answers: number[]
  /** why a request of a shop came to nothing */
  failed: string[]
}

interface HonestShop {
  email: string
  counters: ShopController[]
  sold: number
}

/** in milliseconds: the slowest answer, and the one that 99 of 100 were faster than */
interface Waited {
  slowest: number
  usual: number
  answers: number
}

interface StrangerResult {
  /** how long the shops waited for their answers before the stranger came, and beside him */
  alone: Waited
  beside: Waited
  failed: string[]
  bills: number
  lost: string[]
  serverMegabytes: number
  /** what the stranger did, with his answers by status */
  deeds: Report
}

/** Fetches from the shop's own address, and notes how long it waits. */
const fetchFrom =
  (address: string, waits: () => Waits): typeof fetch =>
  async (input, init) => {
    const start = performance.now()
    const action = new URL(String(input)).searchParams.get('action')
    const { answers, failed } = waits()
    try {
      const headers = { ...(init?.headers as Record<string, string>), 'X-Forwarded-For': address }
      const answer = await fetch(input, { ...init, headers })
      // a shop waits for news as long as there are none
      if (action !== 'wait') answers.push(performance.now() - start)
      if (!answer.ok) failed.push(`${action}: ${answer.status} ${(await answer.clone().text()).slice(0, 80)}`)
      return answer
    } catch (error) {
      if (!init?.signal?.aborted) failed.push(`${action}: ${error} ${(error as Error).cause}`)
      else if (action !== 'wait') failed.push(`${action}: given up`)
      throw error
    }
  }

async function openShop(number: number, server: string, waits: () => Waits): Promise<HonestShop> {
  const email = `shop${number}@shop.pk`
  const open = () => openDevice(new ShopStore(nodeFiles(), allData), server, fetchFrom(`10.0.0.${number}`, waits))
  const [first, second] = [await open(), await open()]
  const profile = { shopName: `Shop ${number}`, ownerName: 'Ali', mobile: '', city: '', email, createdAt: 1 }
  const refusals = [await register(first, email, 'secret12', { ...profile, businessType: 'general' })]
  accepted(await first.db.saveProductEntry({ product: { name: 'Chai', salePrice: 50, stockQuantity: stockAtFirst } }))
  await syncNow(first)
  refusals.push(await login(second, email, 'secret12'))
  await syncNow(second)
  if (refusals.some(Boolean) || second.products.rows.length === 0) throw new Error(`${email}: ${refusals}`)
  for (const counter of [first, second]) keepInSync(counter)
  return { email, counters: [first, second], sold: 0 }
}

/** Sells at both counters, a bill every few seconds, until the shop closes. */
async function sell(shop: HonestShop, isOpen: () => boolean): Promise<void> {
  while (isOpen()) {
    await setTimeout(1000 + Math.random() * 4000)
    const counter = shop.counters[shop.sold % 2]
    accepted(await counter.db.checkout(testBill(randomUUID(), [[counter.products.rows[0], 1]])))
    shop.sold++
  }
}

/** What the two counters of a shop do not know alike, once they have had the time to tell each other. */
async function findLost({ email, counters, sold }: HonestShop): Promise<string[]> {
  const state = () =>
    counters.map(({ sales, products }) => `${sales.rows.length} bills, ${products.rows[0].stockQuantity}`)
  const expected = `${sold} bills, ${stockAtFirst - sold}`
  for (let round = 0; round < 10 && state().some((each) => each !== expected); round++)
    for (const counter of counters) await syncNow(counter)
  return state().flatMap((found) => (found === expected ? [] : [`${email}: ${found} instead of ${expected}`]))
}

const figures = ({ answers }: Waits): Waited => {
  const sorted = answers.toSorted((a, b) => a - b)
  const at = (part: number) => Math.round(sorted[Math.floor((sorted.length - 1) * part)] ?? 0)
  return { slowest: at(1), usual: at(0.99), answers: sorted.length }
}

/** The path of the page's largest file. */
function largestFile(): string {
  const files = readdirSync(pageFolder, { recursive: true, encoding: 'utf8' })
  const sizes = files.map((file) => [statSync(join(pageFolder, file)).size, file] as const)
  return `/${sizes.sort(([a], [b]) => b - a)[0][1].replaceAll('\\', '/')}`
}

/** Shops that sell and sync at one server while a stranger with free accounts does what he can to take it from them. */
export async function workBesideStranger(shops: number, seconds: number): Promise<StrangerResult> {
  const folder = mkdtempSync(join(tmpdir(), 'tallivo-stranger-'))
  const { port, program, stop } = await runServer(folder, { TALLIVO_BEHIND_PROXY: '1' })
  let waits: Waits = { answers: [], failed: [] }
  let stranger: Worker | undefined
  try {
    const server = `http://127.0.0.1:${port}/api/`
    const honest: HonestShop[] = []
    for (let number = 1; number <= shops; number++) honest.push(await openShop(number, server, () => waits))
    let isOpen = true
    const selling = honest.map((shop) => sell(shop, () => isOpen))
    waits = { answers: [], failed: [] }
    await setTimeout(seconds * 100)
    const alone = waits
    waits = { answers: [], failed: [] }
    const workerData: Target = { port, emails: honest.map(({ email }) => email), file: largestFile() }
    stranger = new Worker(new URL('./stranger.ts', import.meta.url), { workerData })
    await once(stranger, 'message')
    await setTimeout(seconds * 1000)
    isOpen = false
    await Promise.all(selling)
    const beside = waits
    stranger.postMessage('')
    const [report] = (await once(stranger, 'message')) as [Report]
    await stranger.terminate()
    const lost = (await Promise.all(honest.map(findLost))).flat()
    if (program.exitCode !== null) lost.push('The server has ended.')
    const status = process.platform === 'linux' ? readFileSync(`/proc/${program.pid}/status`, 'utf8') : ''
    return {
      alone: figures(alone),
      beside: figures(beside),
      failed: [...beside.failed],
      bills: honest.reduce((sum, { sold }) => sum + sold, 0),
      lost,
      serverMegabytes: Math.round(Number(/VmHWM:\s+(\d+)/.exec(status)?.[1] ?? 0) / 1024),
      deeds: report,
    }
  } finally {
    await stranger?.terminate()
    closeDevices()
    await stop()
    rmSync(folder, { recursive: true, maxRetries: 5 })
  }
}
