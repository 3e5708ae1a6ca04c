import type { IncomingMessage, ServerResponse } from 'node:http'
import { ApiError } from '#core/sync/client/ApiError.ts'
import type { RefusedAnswer } from '#core/sync/protocol.ts'
import { countAnswer } from './bytesUnderWay.ts'
import { compress, pack, packOnce } from './compress.ts'
import { turns } from './turns.ts'

/** Lets the page call from another address. Logins travel in headers that only our page can know, never in cookies. */
export const anyOrigin = {
  'Access-Control-Allow-Origin': '*',
  'Access-Control-Allow-Headers': 'Authorization, Content-Type, X-Pos-Token',
  'Access-Control-Allow-Methods': 'GET, POST, OPTIONS',
  'Access-Control-Max-Age': '86400',
  'Access-Control-Allow-Private-Network': 'true',
}

const json = { 'Content-Type': 'application/json; charset=utf-8', 'Cache-Control': 'no-store' }

interface AnswerOptions {
  headers: Record<string, string>
  compressed: boolean
  /** whose bytes are counted; behind a web server that one's callers have to be told apart */
  caller?: string
  /** tells apart those who share a caller's address */
  account?: () => string
}

/** Packing goes to the few threads that also check passwords and read files. */
const inTurn = turns({ atATime: 1 })

/**
 * Sends what `produce` gives, or the refusal that it throws: an object, JSON text, or a buffer with JSON that is kept for
 * others and so packed once.
 */
export async function answerApi(
  request: IncomingMessage,
  response: ServerResponse,
  { headers, compressed, caller = request.socket.remoteAddress ?? '', account }: AnswerOptions,
  produce: () => Promise<object | string> | object | string,
): Promise<void> {
  try {
    const answer = await produce()
    const isKept = Buffer.isBuffer(answer)
    const body = isKept || typeof answer === 'string' ? answer : JSON.stringify(answer)
    const packNow = async () => (response.destroyed ? Buffer.of() : isKept ? packOnce(answer) : pack(body))
    const packed = () => inTurn(caller, packNow, account?.())
    const sent = compressed ? await compress<string | Buffer>(request, body, packed) : { body, headers: {} }
    // Who has gone meanwhile has closed already, so nothing would take his bytes off again.
    if (response.destroyed) return
    const release = countAnswer(caller, Buffer.byteLength(sent.body), () => response.destroy())
    response.once('close', release)
    response.writeHead(200, { ...headers, ...json, ...sent.headers }).end(sent.body)
  } catch (error) {
    if (response.destroyed) return
    const refusal = error instanceof ApiError ? error : unexpected(error)
    const answer: RefusedAnswer = { ok: false, error: refusal.error, message: refusal.message }
    response.writeHead(refusal.code || 500, { ...headers, ...json }).end(JSON.stringify(answer))
  }
}

/** What went wrong is for the log; it may name files of this machine. */
function unexpected(error: unknown): ApiError {
  console.error('API error', error)
  return new ApiError(500, 'server', 'Server mein masla hai. Thori dair baad try karein.')
}
