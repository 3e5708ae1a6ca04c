import type { DatabaseLink } from '#core/database/DatabaseLink.ts'
import { workerLink } from '#core/database/workerLink.ts'
import { readBusinessType } from '#core/kinds.ts'
import { allData } from '#web/data.ts'
import { sampleShops, shopBehind } from '../everyKind/sampleShops.ts'

/** Each kind has a host name, and so a storage, of its own. */
const kind = readBusinessType(location.hostname.split('.')[0]) ?? 'general'
const sample = sampleShops[kind]
let link: DatabaseLink

async function putShop(): Promise<void> {
  const worker = new Worker(new URL('./putFile.worker.ts', import.meta.url), { type: 'module' })
  worker.postMessage(`/files/${kind}.db`)
  await new Promise((resolve) => worker.addEventListener('message', resolve, { once: true }))
  worker.terminate()
}

/** Gives the shop's file as it is then, or nothing when the worker stands still after so many writes. */
async function openShop(writes: number): Promise<number[] | undefined> {
  const name = String(writes)
  const worker = new Worker(new URL('./stoppingDatabase.worker.ts', import.meta.url), { type: 'module', name })
  const stopped = new Promise<undefined>((resolve) =>
    worker.addEventListener('message', ({ data }) => data === 'stopped' && resolve(undefined)),
  )
  link = workerLink(worker, allData)
  return Promise.race([stopped, link.exportFile().then((bytes) => [...bytes])])
}

/** One more sale. Gives how many the shop has then. */
async function sell(): Promise<number> {
  const shop = await shopBehind(link)
  await sample.sell(shop, 'after')
  return sample.sales(shop).length
}

Object.assign(window, { putShop, openShop, sell })
