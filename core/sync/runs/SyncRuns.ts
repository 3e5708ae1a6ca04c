export interface SyncOptions {
  /** milliseconds from now */
  delay?: number
  /** also fetch what other devices changed */
  pull?: boolean
}

/**
 * Runs one sync at a time, and none while a restore or a sign-out needs the shop's data for itself. `run` returns
 * whether it succeeded. Requests made before a run starts share it.
 */
export class SyncRuns {
  private readonly run: (pull: boolean) => Promise<boolean>
  private readonly alive: AbortSignal
  private last: Promise<unknown> = Promise.resolve()
  private due = Number.POSITIVE_INFINITY
  private timer?: ReturnType<typeof setTimeout>
  private pull = false
  private next = Promise.withResolvers<void>()

  constructor(run: (pull: boolean) => Promise<boolean>, alive: AbortSignal) {
    this.run = run
    this.alive = alive
    alive.addEventListener('abort', () => clearTimeout(this.timer))
  }

  /** Asks for a run; resolves when that run has ended. */
  request({ delay = 0, pull = false }: SyncOptions = {}): Promise<void> {
    this.pull ||= pull
    const { promise } = this.next
    const due = performance.now() + delay
    if (due < this.due && !this.alive.aborted) {
      this.due = due
      clearTimeout(this.timer)
      if (delay > 0) this.timer = setTimeout(() => this.begin(), delay)
      else this.begin()
    }
    return promise
  }

  /** Does some work between two runs. Runs asked for meanwhile come after it. */
  exclusive<T>(work: () => Promise<T>): Promise<T> {
    const turn = this.last.then(work)
    this.last = turn.catch(() => undefined)
    return turn
  }

  private begin(): void {
    void this.exclusive(async () => {
      if (this.alive.aborted) return
      const { pull, next } = this
      this.pull = false
      this.next = Promise.withResolvers()
      this.due = Number.POSITIVE_INFINITY
      try {
        // The next run repeats a pull that failed.
        if (!(await this.run(pull))) this.pull ||= pull
      } finally {
        next.resolve()
      }
    })
  }
}
