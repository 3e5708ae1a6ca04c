import type { IncomingMessage } from 'node:http'
import { ApiError } from '#core/sync/client/ApiError.ts'
import { countBytes } from './bytesUnderWay.ts'

/*
 * One thread answers all callers, so the work of one request is limited. The cost of JSON depends on its bytes and, far
 * more, on its number of values: both are counted before it is parsed.
 */

const kilobyte = 1024
const megabyte = 1024 * kilobyte

/** The largest body in bytes. Only a caller whose token was checked may send more than `open`. */
export const bodyLimits = { open: 8 * kilobyte, signedIn: 256 * kilobyte, commit: 12 * megabyte }

/** A batch of 300 bills has about 12,000 values; a sale of 300 products with photos reads up to 30 MB. */
const maxValues = 400_000
/** A document's own fields are copied several times when a write is merged. */
const fieldWeight = 4
const maxDepth = 64
const maxStoredBytes = 40 * megabyte
/** The largest photo of a phone, which the page makes smaller first, has a fifth of it. */
const maxDocumentBytes = 8 * megabyte

const tooLarge = (message = 'Request too large.') => new ApiError(413, 'too_large', message)

const tooMuchStored = () => tooLarge('Request touches too much stored data.')

export async function readBody(
  request: IncomingMessage,
  limit: number,
  caller: string,
  turn = async () => {},
): Promise<string> {
  const parts: Buffer[] = []
  let size = 0
  let counted = 0
  try {
    for await (const part of request) {
      size += part.length
      if (size <= limit) {
        countBytes(caller, part.length)
        counted += part.length
        parts.push(part)
      }
      // A caller that is still sending would miss the refusal, so the excess is read and dropped, up to a point.
      else if (size > 4 * bodyLimits.commit) break
    }
    if (size > limit) throw tooLarge()
    await turn()
    return Buffer.concat(parts).toString('utf8')
  } finally {
    countBytes(caller, -counted)
  }
}

/** Refuses a JSON text that would take long to parse. */
export function checkJsonSize(text: string): void {
  if (countValues(text) > maxValues) throw tooLarge()
}

/** Is called with each stored document before it is parsed, and refuses the request once it has read too much. */
export type ReadBudget = (json: string) => void

export function readBudget(): ReadBudget {
  let bytes = 0
  let values = 0
  return (json) => {
    bytes += Buffer.byteLength(json)
    values += countValues(json)
    if (bytes > maxStoredBytes || values > maxValues) throw tooMuchStored()
  }
}

/** Refuses a request of which it is known beforehand that it would read this many stored bytes. */
export function checkStoredBytes(bytes: number): void {
  if (bytes > maxStoredBytes) throw tooMuchStored()
}

/** Refuses a document that has grown, edit by edit, beyond what any record of a shop needs. */
export function checkDocument(json: string): void {
  if (Buffer.byteLength(json) > maxDocumentBytes) throw tooLarge()
}

/** Counts commas and opening brackets outside strings. Nesting that is too deep counts as infinitely many. */
function countValues(json: string): number {
  let values = 0
  let depth = 0
  for (let at = 0; at < json.length && values <= maxValues; at++) {
    const character = json[at]
    if (character === '"') at = endOfString(json, at)
    else if (character === ',') values += depth === 1 ? fieldWeight : 1
    else if (character === ']' || character === '}') depth--
    else if (character === '[' || character === '{') {
      values++
      if (++depth > maxDepth) return Number.POSITIVE_INFINITY
    }
  }
  return values
}

function endOfString(json: string, start: number): number {
  const quote = json.indexOf('"', start + 1)
  if (quote < 0) return json.length
  if (json[quote - 1] !== '\\') return quote
  let at = start + 1
  while (at < json.length && json[at] !== '"') at += json[at] === '\\' ? 2 : 1
  return at
}
