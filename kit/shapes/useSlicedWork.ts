import { startTransition, useEffect, useMemo, useState } from 'react'

/** How long work may hold up the page at a time, in milliseconds. */
const SLICE = 4
/** The same within the render that shows a typed letter, when there is an earlier result to show meanwhile. */
const SHORT_SLICE = 1

/**
 * Runs long work in slices, so that typing never waits for it. `start` is a generator that yields wherever the work may
 * pause; a new `start` drops the old work. Work that fits one slice is answered in the same render. Otherwise `result`
 * stays the previous one until the new one is ready, and `finish` gives the new one at once.
 */
export function useSlicedWork<T>(start: () => Generator<void, T>): { result: T | undefined; finish: () => T } {
  const [previous, setPrevious] = useState<T>()
  // biome-ignore lint/correctness/useExhaustiveDependencies: a result that arrives must not start the work again
  const work = useMemo(() => begin(start(), previous === undefined ? SLICE : SHORT_SLICE), [start])
  useEffect(() => {
    // a message, unlike a timer, is not delayed, and lets key presses go first
    const { port1, port2 } = new MessageChannel()
    const next = () => {
      const result = work.result ?? work.run(SLICE)
      if (result === undefined) port2.postMessage(null)
      else startTransition(() => setPrevious(result))
    }
    port1.onmessage = next
    port2.postMessage(null)
    return () => port1.close()
  }, [work])
  return { result: work.result ?? previous, finish: () => work.run(Number.POSITIVE_INFINITY)! }
}

function begin<T>(steps: Generator<void, T>, firstSlice: number) {
  const work = {
    result: undefined as T | undefined,
    run(milliseconds: number): T | undefined {
      const deadline = performance.now() + milliseconds
      while (work.result === undefined) {
        const step = steps.next()
        if (step.done) work.result = step.value
        else if (performance.now() > deadline) break
      }
      return work.result
    },
  }
  work.run(firstSlice)
  return work
}
