import type { Fields } from '../../database/documents/collections.ts'
import { ApiError } from './ApiError.ts'
import { type ApiTexts, callApi } from './callApi.ts'

interface ApiOptions {
  query?: Record<string, string>
  /** sent by POST; without one the request is a GET */
  body?: object
  /** false for actions that need no login */
  login?: boolean
  /** milliseconds of silence, in place of the action's usual limit */
  timeout?: number
}

/** Asks a server for an action. Gives its answer, or fails with an `ApiError` whose message the user may read. */
export type ApiClient = (action: string, options?: ApiOptions) => Promise<Fields>

/** A login token; `fresh` when the server refused the last one. None: nobody is signed in. */
type TokenSource = (fresh: boolean) => Promise<string | undefined>

const texts: ApiTexts = {
  timeout: 'Server ne waqt par jawab nahi diya.',
  network: 'Server se rabta nahi ho saka. Connection ya server address check karein.',
  unreadable: (status) =>
    status === 413
      ? 'Server ke aage wala web server itna bara record nahi leta (HTTP 413). Uski had barhwayein.'
      : `Server ka jawab sahi nahi (HTTP ${status}). Server address check karein.`,
  failed: (status) => `Server error (HTTP ${status})`,
}

/** The server may have much to do before it answers these. */
const longActions = new Set(['commit', 'pull', 'sync'])

/** The address and the login are asked for at every request, so that a changed setting takes effect at once. */
export function apiClient(baseUrl: () => string, tokenOf: TokenSource, send?: typeof fetch): ApiClient {
  async function ask(action: string, options: ApiOptions, fresh: boolean): Promise<Fields> {
    const { query, body, login = true } = options
    const url = URL.parse(baseUrl())
    if (!url) throw new ApiError(0, 'bad_url', `Server address ghalat hai: ${baseUrl()}`)
    url.search = String(new URLSearchParams({ action, ...query }))
    const token = login ? await tokenOf(fresh) : undefined
    if (login && !token) throw new ApiError(401, 'auth', 'Login zaroori hai.')
    const timeout = options.timeout ?? (longActions.has(action) ? 60_000 : 20_000)
    try {
      return await callApi(url, { token, body, timeout }, texts, send)
    } catch (error) {
      const mayHaveExpired = error instanceof ApiError && error.code === 401 && login && !fresh
      if (!mayHaveExpired) throw error
      return ask(action, options, true)
    }
  }
  return (action, options = {}) => ask(action, options, false)
}
