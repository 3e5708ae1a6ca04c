import type { Fields } from '../../database/documents/collections.ts'
import { isMap } from '../../database/field.ts'
import { ApiError } from './ApiError.ts'

interface ApiRequest {
  token?: string
  /** Sent as JSON by POST; without a body the request is a GET. */
  body?: object
  /** milliseconds of silence; what is on its way may take as long as it needs */
  timeout: number
}

/** In bytes per millisecond: no line that is in use is slower. */
const slowestLine = 4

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
  const body = request.body && JSON.stringify(request.body)
  const silence = silenceLimit(request.timeout)
  let status: number
  let text: string
  try {
    // Nobody tells how much of a request has left.
    silence.restart((body?.length ?? 0) / slowestLine)
    const response = await send(url, { method: body ? 'POST' : 'GET', headers, body, signal: silence.signal })
    status = response.status
    text = await readText(response, silence.restart)
  } catch (error) {
    if ((error as Error)?.name === 'TimeoutError') throw new ApiError(0, 'timeout', texts.timeout)
    throw new ApiError(0, 'network', texts.network)
  } finally {
    silence.end()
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

function silenceLimit(milliseconds: number) {
  const controller = new AbortController()
  let timer: ReturnType<typeof setTimeout>
  const giveUp = () => controller.abort(new DOMException('Nothing came.', 'TimeoutError'))
  return {
    signal: controller.signal,
    restart: (extra = 0) => {
      clearTimeout(timer)
      timer = setTimeout(giveUp, milliseconds + extra)
    },
    end: () => clearTimeout(timer),
  }
}

async function readText({ body }: Response, heard: () => void): Promise<string> {
  const decoder = new TextDecoder()
  const reader = body?.getReader()
  let text = ''
  for (let part = await reader?.read(); part?.value; part = await reader?.read()) {
    heard()
    text += decoder.decode(part.value, { stream: true })
  }
  return text + decoder.decode()
}

function readObject(text: string): Fields | undefined {
  try {
    const value = JSON.parse(text)
    return isMap(value) ? value : undefined
  } catch {
    return undefined
  }
}
