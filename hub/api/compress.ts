import type { IncomingMessage } from 'node:http'
import { promisify } from 'node:util'
import { gzip } from 'node:zlib'

const pack = promisify(gzip)

/** Makes an answer small for the way through the internet, when it is worth it and the caller can read it. */
export async function compress(request: IncomingMessage, body: string | Buffer) {
  const readable = /\bgzip\b/.test(String(request.headers['accept-encoding'] ?? ''))
  if (!readable || body.length < 2000) return { body, headers: {} }
  return { body: await pack(body), headers: { 'Content-Encoding': 'gzip', Vary: 'Accept-Encoding' } }
}
