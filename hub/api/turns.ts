import { sumOf } from '#core/formats/sumOf.ts'

interface Turns {
  atATime: number
  /** how many may wait for one caller, and for all; `refuse` throws when there are more */
  mostOfOne?: number
  mostInAll?: number
  refuse?: () => never
}

/** Runs work in turn. Callers take turns too, so who sends fifty at once holds up the others by one at a time. */
export function turns({ atATime, mostOfOne = Infinity, mostInAll = Infinity, refuse }: Turns) {
  /** the caller who is served next stands first */
  const waiting = new Map<string, (() => void)[]>()
  let running = 0

  async function begin(caller: string): Promise<void> {
    if (running < atATime) return void running++
    const own = waiting.get(caller) ?? []
    // who has nobody in line always finds a place: otherwise one with many addresses would keep out all others
    const isFull = own.length > 0 && sumOf([...waiting.values()], ({ length }) => length) >= mostInAll
    if (isFull || own.length >= mostOfOne) refuse?.()
    waiting.set(caller, own)
    await new Promise<void>((resolve) => own.push(resolve))
  }

  function end(): void {
    const [next] = waiting
    if (!next) return void running--
    const [caller, own] = next
    waiting.delete(caller)
    own.shift()!()
    if (own.length > 0) waiting.set(caller, own)
  }

  return async <T>(caller: string, work: () => Promise<T>): Promise<T> => {
    await begin(caller)
    try {
      return await work()
    } finally {
      end()
    }
  }
}
