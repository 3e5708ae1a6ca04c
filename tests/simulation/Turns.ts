import type { Random } from './random.ts'

/** Lets everything go on that waits for no turn. */
const settle = () => new Promise((resolve) => setImmediate(resolve))

/**
 * What goes on at the same time, one step after another. Whoever reaches the network or a database waits for a turn, and
 * the seed decides whose comes next: so every order of events can happen, and each happens again with its seed.
 */
export class Turns {
  private readonly random: Random
  private readonly waiting: (() => void)[] = []

  constructor(random: Random) {
    this.random = random
  }

  wait(): Promise<void> {
    return new Promise((resolve) => this.waiting.push(resolve))
  }

  async give(count = 1): Promise<void> {
    for (let given = 0; given < count; given++) {
      await settle()
      if (this.waiting.length === 0) return
      this.waiting.splice(this.random.below(this.waiting.length), 1)[0]()
    }
    await settle()
  }

  /** Gives turns until the work is done. */
  async until(work: Promise<unknown>): Promise<void> {
    let isDone = false
    const end = () => {
      isDone = true
    }
    work.then(end, end)
    for (let given = 0; !isDone; given++) {
      if (given > 100_000) throw new Error('It goes on for ever.')
      await this.give()
    }
  }
}
