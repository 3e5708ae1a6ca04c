/*
 * Turns an incoming HTTP request into the method, action, token and body fields that the API works
 * with. The body is read for a POST only, and `needPost` lets an action insist on that method.
 */
import type { IncomingMessage } from 'node:http'
import { asMap } from '../core/database/field.ts'
import { ApiError } from '../core/sync/client/ApiError.ts'
import type { Fields } from '../core/sync/protocol.ts'
import { readBody } from './readBody.ts'

export interface ApiRequest {
  method: string
  action: string
  query: URLSearchParams
  /** Empty when the caller has none. */
  token: string
  body: Fields
}

export const queryOf = (request: IncomingMessage) => new URLSearchParams(request.url?.replace(/^[^?]*/, ''))

export async function readApiRequest(request: IncomingMessage): Promise<ApiRequest> {
  const query = queryOf(request)
  const { authorization, 'x-pos-token': plain } = request.headers
  // An `Authorization` header wins even if it is not a Bearer one: the token is then empty, and
  // `x-pos-token` is not looked at.
  const token = authorization === undefined ? String(plain ?? '') : (/^Bearer (.*)$/i.exec(authorization)?.[1] ?? '')
  return {
    method: request.method ?? 'GET',
    action: query.get('action') ?? '',
    query,
    token: token.trim(),
    body: request.method === 'POST' ? readFields(await readBody(request)) : {},
  }
}

export function needPost(request: ApiRequest): void {
  if (request.method !== 'POST') throw new ApiError(405, 'method', 'POST required.')
}

function readFields(text: string): Fields {
  // `JSON.parse` throws on an empty text, so without this a POST with no body would be answered
  // with 400.
  if (!text) return {}
  try {
    return asMap(JSON.parse(text))
  } catch {
    throw new ApiError(400, 'bad_json', 'Invalid JSON.')
  }
}
