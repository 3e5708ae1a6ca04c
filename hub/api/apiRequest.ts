import type { IncomingMessage } from 'node:http'
import type { Fields } from '#core/database/documents/collections.ts'
import { asMap } from '#core/database/field.ts'
import { ApiError } from '#core/sync/client/ApiError.ts'
import { bodyLimits, checkJsonSize, readBody } from './requestLimits.ts'

export interface ApiRequest {
  method: string
  action: string
  query: URLSearchParams
  /** Empty when the caller has none. */
  token: string
  body: Fields
}

export const queryOf = (request: IncomingMessage) => new URLSearchParams(request.url?.replace(/^[^?]*/, ''))

/** A text field of a request body. Any other type counts as an empty text. */
export const textOf = (value: unknown) => (typeof value === 'string' ? value : '')

/** Comes from the headers, so it can be checked before the body is read. */
export function tokenOf({ headers }: IncomingMessage): string {
  const { authorization, 'x-pos-token': plain } = headers
  const token = authorization === undefined ? String(plain ?? '') : (/^Bearer (.*)$/i.exec(authorization)?.[1] ?? '')
  return token.trim()
}

/**
 * Reads the body. `caller` says whether the token was checked: anybody else may send only a few kilobytes. What has come
 * waits for `turn` before it is unpacked.
 */
export async function readApiRequest(
  request: IncomingMessage,
  caller: 'open' | 'signedIn',
  account = request.socket.remoteAddress ?? '',
  turn = async () => {},
): Promise<ApiRequest> {
  const query = queryOf(request)
  const action = query.get('action') ?? ''
  const limit = bodyLimits[caller === 'signedIn' && action === 'commit' ? 'commit' : caller]
  const text = request.method === 'POST' ? await readBody(request, limit, account, turn) : await turn()
  const body = text ? readFields(text) : {}
  return { method: request.method ?? 'GET', action, query, token: tokenOf(request), body }
}

export function needPost(request: ApiRequest): void {
  if (request.method !== 'POST') throw new ApiError(405, 'method', 'POST required.')
}

function readFields(text: string): Fields {
  checkJsonSize(text)
  try {
    return asMap(JSON.parse(text))
  } catch {
    throw new ApiError(400, 'bad_json', 'Invalid JSON.')
  }
}
