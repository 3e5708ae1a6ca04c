import type { IncomingMessage } from 'node:http'
import { promisify } from 'node:util'
import { gzip } from 'node:zlib'
import { memoize } from '#core/database/memoize.ts'

export const pack: (body: string | Buffer) => Promise<Buffer> = promisify(gzip)
/** For what is kept and sent to many. */
export const packOnce = memoize((content: Buffer) => pack(content))

/**
 * Makes an answer small for the way through the internet, when it is worth it and the caller can read it. What is sent to
 * many can be given a `packed` that keeps it.
 */
export async function compress<Body extends string | Buffer>(
  request: IncomingMessage,
  body: Body,
  packed: (body: Body) => Promise<Buffer> = pack,
) {
  const readable = /\bgzip\b/.test(String(request.headers['accept-encoding'] ?? ''))
  if (!readable || body.length < 2000) return { body, headers: {} }
  return { body: await packed(body), headers: { 'Content-Encoding': 'gzip', Vary: 'Accept-Encoding' } }
}
