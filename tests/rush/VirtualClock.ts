import { setImmediate } from 'node:timers/promises'

interface Timer {
  at: number
  /** of those due at one moment, the one that was set first runs first */
  place: number
  run(): void
  every?: number
  isOver?: boolean
}

const isBefore = (a: Timer, b: Timer) => a.at < b.at || (a.at === b.at && a.place < b.place)

/** A clock for the whole process, under which hours pass in seconds: each timer runs as soon as its turn comes. */
export class VirtualClock {
  now: number
  private places = 0
  /** sorted by their time */
  private readonly timers: Timer[] = []

  constructor(start: number) {
    this.now = start
  }

  /** Takes the place of the real time, for good. */
  install(): void {
    const now = () => this.now
    const start = this.now
    const set =
      (repeats: boolean) =>
      (run: (...args: unknown[]) => void, delay = 0, ...args: unknown[]) => {
        const wait = Math.max(Math.round(Number(delay)) || 0, repeats ? 1 : 0)
        const timer = this.add(this.now + wait, () => run(...args), repeats ? wait : undefined)
        return Object.assign(timer, { unref: () => timer })
      }
    const clear = (timer?: Timer) => {
      if (timer) timer.isOver = true
    }
    const RealDate = Date
    class VirtualDate extends RealDate {
      static override now = now
      constructor(...values: [number]) {
        super(...(values.length > 0 ? values : ([now()] as [number])))
      }
    }
    const timers = { setTimeout: set(false), setInterval: set(true), clearTimeout: clear, clearInterval: clear }
    Object.assign(globalThis, { Date: VirtualDate, ...timers })
    performance.now = () => this.now - start
    // What takes too long here does so in virtual time, where nothing hangs.
    AbortSignal.timeout = () => new AbortController().signal
  }

  sleep = (milliseconds: number): Promise<void> =>
    new Promise((resolve) => this.add(this.now + Math.round(milliseconds), resolve))

  /** Lets time pass up to this moment. */
  async until(time: number): Promise<void> {
    await settle()
    while (this.timers.length > 0 && this.timers[0].at <= time) {
      const timer = this.timers.shift()!
      if (timer.isOver) continue
      this.now = Math.max(this.now, timer.at)
      timer.run()
      if (timer.every !== undefined && !timer.isOver) this.insert(Object.assign(timer, { at: timer.at + timer.every }))
      await settle()
    }
    this.now = Math.max(this.now, Math.round(time))
  }

  pass = (milliseconds: number): Promise<void> => this.until(this.now + milliseconds)

  /** Lets time pass until the work is done. */
  async finish<T>(work: Promise<T>): Promise<T> {
    let isDone = false
    const end = () => {
      isDone = true
    }
    work.then(end, end)
    await settle()
    while (!isDone) await this.until(this.timers[0]?.at ?? this.now)
    return work
  }

  private add(at: number, run: () => void, every?: number): Timer {
    const timer: Timer = { at, place: 0, run, every }
    this.insert(timer)
    return timer
  }

  private insert(timer: Timer): void {
    timer.place = ++this.places
    let [low, high] = [0, this.timers.length]
    while (low < high) {
      const middle = (low + high) >> 1
      if (isBefore(this.timers[middle], timer)) low = middle + 1
      else high = middle
    }
    this.timers.splice(low, 0, timer)
  }
}

/** Everything that waits for no timer has run: a `Response` reads its text in several turns of the event loop. */
async function settle(): Promise<void> {
  for (let turn = 0; turn < 2; turn++) await setImmediate()
}
