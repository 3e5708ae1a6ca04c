/*
 * Stands in for `fetch` by turning its arguments into an API request and handing that to a
 * function in the same process. What the function gives becomes a JSON response, and an `ApiError`
 * becomes an error response with its status.
 */
import { ApiError } from '#core/sync/client/ApiError.ts'
import type { HubStore } from '../store/HubStore.ts'
import { answerFromStore } from './answerFromStore.ts'
import type { ApiRequest } from './apiRequest.ts'

/** For tests: `fetch` to a server that has this store, without network and logins. */
export const fetchFrom = (store: HubStore): typeof fetch =>
  fetchAnswering((request) => {
    const answer = answerFromStore(store, request)
    if (answer === undefined) throw new ApiError(404, 'unknown_action', 'Unknown action.')
    return answer
  })

/** For tests: `fetch` to a function, without network. */
export function fetchAnswering(
  produce: (request: ApiRequest) => Promise<object | string> | object | string,
): typeof fetch {
  return async (input, init) => {
    const query = new URL(String(input)).searchParams
    // Parsed outside the `try`, so a body that is not JSON rejects the call instead of giving an
    // error response.
    const body = init?.body ? JSON.parse(String(init.body)) : {}
    const token = new Headers(init?.headers).get('X-Pos-Token') ?? ''
    try {
      const answer = await produce({
        method: init?.method ?? 'GET',
        action: query.get('action') ?? '',
        query,
        token,
        body,
      })
      return new Response(typeof answer === 'string' ? answer : JSON.stringify(answer))
    } catch (error) {
      // Only an `ApiError` counts as an answer of the server. Anything else rejects, so a mistake
      // in the code under test is not taken for a refusal.
      if (!(error instanceof ApiError)) throw error
      return Response.json({ ok: false, error: error.error, message: error.message }, { status: error.code })
    }
  }
}
