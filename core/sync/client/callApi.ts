import { isMap } from '../../database/field.ts'
import type { Fields } from '../protocol.ts'
import { ApiError } from './ApiError.ts'

interface ApiRequest {
  token?: string
  /** Sent as JSON by POST; without a body the request is a GET. */
  body?: object
  timeout: number
}

/** What the user reads when the server itself gave no message. */
export interface ApiTexts {
  timeout: string
  network: string
  unreadable(status: number): string
  failed(status: number): string
}

/** One request to a server. Gives the answer only when the server says that it succeeded, else fails with `ApiError`. */
export async function callApi(url: URL, request: ApiRequest, texts: ApiTexts, send = fetch): Promise<Fields> {
  const headers: Record<string, string> = { Accept: 'application/json' }
  if (request.token) {
    headers.Authorization = `Bearer ${request.token}`
    headers['X-Pos-Token'] = request.token
  }
  if (request.body) headers['Content-Type'] = 'application/json'
  let status: number
  let text: string
  try {
    const response = await send(url, {
      method: request.body ? 'POST' : 'GET',
      headers,
      body: request.body && JSON.stringify(request.body),
      signal: AbortSignal.timeout(request.timeout),
    })
    status = response.status
    text = await response.text()
  } catch (error) {
    if ((error as Error)?.name === 'TimeoutError') throw new ApiError(0, 'timeout', texts.timeout)
    throw new ApiError(0, 'network', texts.network)
  }
  const answer = readObject(text)
  if (!answer) throw new ApiError(status === 200 ? 502 : status, 'bad_response', texts.unreadable(status))
  if (status === 200 && answer.ok === true) return answer
  throw new ApiError(
    status === 200 ? 500 : status,
    typeof answer.error === 'string' ? answer.error : 'error',
    typeof answer.message === 'string' ? answer.message : texts.failed(status),
  )
}

function readObject(text: string): Fields | undefined {
  try {
    const value = JSON.parse(text)
    return isMap(value) ? value : undefined
  } catch {
    return undefined
  }
}
