import type { Signal } from '#core/shop/Signal.ts'

/** What rises with every change that devices have to hear of. */
export interface Changes {
  changeCounter: number
  readonly changes: Signal
}

/** Long polling: answers as soon as the change counter is no longer the one that the device has seen, or the time is up. */
export async function waitForChange(of: Changes, seen: unknown, milliseconds: number): Promise<object> {
  if (seen === of.changeCounter) {
    const { promise, resolve } = Promise.withResolvers<void>()
    const timer = setTimeout(resolve, milliseconds).unref()
    const stopListening = of.changes.listen(resolve)
    await promise
    clearTimeout(timer)
    stopListening()
  }
  return { ok: true, counter: of.changeCounter }
}
