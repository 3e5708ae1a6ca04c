import { ApiError } from '#core/sync/client/ApiError.ts'

/*
 * Bodies on their way in or out lie in memory for as long as the other side likes, so they are counted: one caller who
 * sends half a request, or reads slowly, a hundred times over must not end the server for all shops.
 */

const megabyte = 1024 * 1024
const mostInAll = 512 * megabyte
/** The part that one may take of what the others leave free. So many accounts of one stranger leave room, too. */
const share = 1 / 8

const held = new Map<string, number>()
let inAll = 0

/** Counts bytes for a caller, until the same are taken off with a minus. Refuses what is too much. */
export function countBytes(caller: string, bytes: number): void {
  const before = held.get(caller) ?? 0
  const own = before + bytes
  if (bytes > 0 && own > share * (mostInAll - inAll + before))
    throw new ApiError(503, 'busy', 'Server masroof hai. Thori dair baad try karein.')
  inAll += bytes
  if (own > 0) held.set(caller, own)
  else held.delete(caller)
}

interface Answer {
  size: number
  release(): void
  breakOff(): void
}

/** By caller, those that have not been read to their end. */
const unread = new Map<string, Set<Answer>>()

/**
 * Counts an answer until the function that this gives is called. Without room for it the caller's largest ones are broken
 * off: all guests of a restaurant's Wi-Fi are one caller, and one who reads nothing must not keep the others waiting.
 */
export function countAnswer(caller: string, size: number, breakOff: () => void): () => void {
  const others = unread.get(caller) ?? new Set()
  const answer = { size, release, breakOff }
  function release(): void {
    if (!others.delete(answer)) return
    countBytes(caller, -size)
    if (others.size === 0) unread.delete(caller)
  }
  while (true)
    try {
      countBytes(caller, size)
      unread.set(caller, others.add(answer))
      return release
    } catch (refusal) {
      const [largest] = [...others].sort((a, b) => b.size - a.size)
      if (!largest || largest.size <= size) throw refusal
      largest.release()
      largest.breakOff()
    }
}
