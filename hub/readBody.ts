import type { IncomingMessage } from 'node:http'
import { ApiError } from '../core/sync/client/ApiError.ts'

const maxBody = 12 * 1024 * 1024

export async function readBody(request: IncomingMessage): Promise<string> {
  const parts: Buffer[] = []
  let size = 0
  for await (const part of request) {
    size += part.length
    if (size <= maxBody) parts.push(part)
    // A caller still sending would not read the answer, so a little too much is heard to its end.
    else if (size > 4 * maxBody) break
  }
  if (size > maxBody) throw new ApiError(413, 'too_large', 'Request too large.')
  return Buffer.concat(parts).toString('utf8')
}
