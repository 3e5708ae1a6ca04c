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
