import { Signal } from '../shop/Signal.ts'
import type { DatabaseLink } from './DatabaseLink.ts'
import type { DocPiece } from './documents/docPieces.ts'
import { Families } from './documents/Families.ts'
import { isDamage } from './files/storageProblem.ts'
import type { Data } from './operations.ts'
import type { ShopStore } from './ShopStore.ts'

type Call = Exclude<keyof DatabaseLink, 'families' | 'damaged'>

interface Request {
  id: number
  call: Call
  args: unknown[]
}

interface Answer {
  id: number
  result?: unknown
  error?: { message: string; name: string; stack?: string }
}

type Port = Pick<Worker, 'postMessage' | 'addEventListener'>

/** A link to the store that the worker at this port serves; `allData` is what that store was given. */
export function workerLink(worker: Port, allData: readonly Data[]): DatabaseLink {
  const waiting = new Map<number, { resolve(value: never): void; reject(error: Error): void }>()
  const damaged = new Signal()
  let last = 0
  worker.addEventListener('message', ({ data }: MessageEvent<Answer>) => {
    const call = waiting.get(data.id)
    waiting.delete(data.id)
    if (!data.error) return call?.resolve(data.result as never)
    // Logged here, with the worker's stack: a caller that catches the error shows only its message.
    const error = Object.assign(new Error(data.error.message), data.error)
    console.error('The database worker failed:', error.stack ?? error.message)
    call?.reject(error)
    if (isDamage(error)) damaged.emit()
  })
  worker.addEventListener('error', (event) => {
    for (const call of waiting.values()) call.reject(new Error(event.message || 'The database could not be started.'))
    waiting.clear()
  })
  const ask =
    (call: Call) =>
    (...args: unknown[]) =>
      new Promise<never>((resolve, reject) => {
        last += 1
        waiting.set(last, { resolve, reject })
        worker.postMessage({ id: last, call, args } satisfies Request)
      })
  return {
    families: new Families(allData),
    damaged,
    run: ask('run'),
    readPreferences: ask('readPreferences'),
    readTable: ask('readTable'),
    filledFamilies: ask('filledFamilies'),
    readDocRowIds: ask('readDocRowIds'),
    readDocs: ask('readDocs'),
    readTallies: ask('readTallies'),
    exportFile: ask('exportFile'),
    otherShopIn: ask('otherShopIn'),
    restoreFile: ask('restoreFile'),
    beginEmpty: ask('beginEmpty'),
    hasFiles: ask('hasFiles'),
    close: ask('close'),
  }
}

/** Opens the store and answers the page's calls, one after another. */
export function serveStore(port: Port, open: () => Promise<ShopStore>): void {
  let store: Promise<ShopStore> | undefined = open()
  // A failure is reported to the first call.
  store.catch(() => undefined)
  port.addEventListener('message', async ({ data }: MessageEvent<Request>) => {
    try {
      // A page that found the shop open in another window must not take it from the next one while it shows that.
      if (!store && data.call === 'hasFiles') return port.postMessage({ id: data.id, result: true } satisfies Answer)
      store ??= open()
      const opened = await store
      const result = (opened[data.call] as (...args: unknown[]) => unknown).apply(opened, data.args)
      const handedOver = data.call === 'readDocs' ? [(result as DocPiece).data.buffer] : []
      port.postMessage({ id: data.id, result } satisfies Answer, handedOver)
    } catch (error) {
      // A failed opening is tried again at the next call: the user may have closed the other window meanwhile.
      if (!(await store?.catch(() => undefined))) store = undefined
      const { message, name, stack } = error instanceof Error ? error : new Error(String(error))
      port.postMessage({ id: data.id, error: { message, name, stack } } satisfies Answer)
    }
  })
}
