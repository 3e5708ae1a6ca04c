import { sumOf } from '#core/formats/sumOf.ts'

interface Turns {
  atATime: number
  /** how many may wait for one address, and for all; `refuse` throws when there are more */
  mostOfOne?: number
  mostInAll?: number
  refuse?: () => never
}

/** By account. */
type Neighbours = Map<string, (() => void)[]>

const lengthOf = (neighbours: Neighbours) => sumOf([...neighbours.values()], ({ length }) => length)

/**
 * Runs work in turn. Addresses take turns too, so who sends fifty at once holds up the others by one at a time. So do the
 * accounts behind one address, which may be that of a market or of a whole mobile network.
 */
export function turns({ atATime, mostOfOne = Infinity, mostInAll = Infinity, refuse }: Turns) {
  /** by address; who is served next stands first */
  const waiting = new Map<string, Neighbours>()
  let running = 0

  async function begin(address: string, account: string): Promise<void> {
    if (running < atATime) return void running++
    const neighbours: Neighbours = waiting.get(address) ?? new Map()
    const own = neighbours.get(account) ?? []
    const hasTooMany = own.length > 0 && lengthOf(neighbours) >= mostOfOne
    const isFull = neighbours.size > 0 && sumOf([...waiting.values()], lengthOf) >= mostInAll
    // an address with nobody in line always finds a place: otherwise one with many addresses would keep out all others
    if (hasTooMany || isFull) refuse?.()
    waiting.set(address, neighbours.set(account, own))
    await new Promise<void>((resolve) => own.push(resolve))
  }

  function end(): void {
    const [next] = waiting
    if (!next) return void running--
    const [address, neighbours] = next
    const [[account, own]] = neighbours
    waiting.delete(address)
    neighbours.delete(account)
    own.shift()!()
    if (own.length > 0) neighbours.set(account, own)
    if (neighbours.size > 0) waiting.set(address, neighbours)
  }

  return async <T>(address: string, work: () => Promise<T>, account = ''): Promise<T> => {
    await begin(address, account)
    try {
      return await work()
    } finally {
      end()
    }
  }
}
