import { ApiError } from '#core/sync/client/ApiError.ts'
import type { Random } from './random.ts'
import type { Turns } from './Turns.ts'

/** What can go wrong on the way, each with its probability. */
export interface Troubles {
  lostBefore: number
  lostAfter: number
  refused: number
  /** a request that its sender gave up arrives all the same, later */
  late: number
}

export const noTroubles: Troubles = { lostBefore: 0, lostAfter: 0, refused: 0, late: 0 }

/** Servers by their host names, and the ways to them. */
export class Network {
  troubles = noTroubles
  readonly down = new Set<string>()
  readonly servers = new Map<string, typeof fetch>()
  private readonly turns: Turns
  private readonly random: Random
  private readonly clock: { time: number }

  constructor(turns: Turns, random: Random, clock: { time: number }) {
    this.turns = turns
    this.random = random
    this.clock = clock
  }

  /** `fetch` for somebody who reaches the servers as long as `isOnline` says so, and those of his own computer. */
  from(isOnline: (host: string) => boolean, own?: ReadonlyMap<string, typeof fetch>): typeof fetch {
    return async (input, init) => {
      const { hostname: host } = new URL(String(input))
      const checkWay = (loss: number) => {
        if (!isOnline(host) || this.down.has(host) || this.random.chance(loss)) throw new TypeError('fetch failed')
      }
      await this.turns.wait()
      // What comes one after another has not happened in the same moment.
      this.clock.time += 1
      checkWay(this.troubles.lostBefore)
      const ask = async () => {
        const server = own?.get(host) ?? this.servers.get(host)
        if (!server) throw new TypeError('fetch failed')
        return this.isRefused(init) ? refusal() : server(input, init)
      }
      if (this.random.chance(this.troubles.late)) {
        for (let turn = this.random.below(8); turn > 0; turn--) void this.turns.wait()
        this.turns
          .wait()
          .then(ask)
          .catch(() => {})
        throw new TypeError('fetch failed')
      }
      const answer = await ask()
      await this.turns.wait()
      checkWay(this.troubles.lostAfter)
      return answer
    }
  }

  /** A server refuses some changes for a while and takes them later. */
  private isRefused(init?: RequestInit): boolean {
    return String(init?.body ?? '').startsWith('{"opKey"') && this.random.chance(this.troubles.refused)
  }
}

function refusal(): Response {
  const { error, message, code } = new ApiError(409, 'refused', 'Abhi nahi')
  return Response.json({ ok: false, error, message }, { status: code })
}
