import { ApiError } from '../core/sync/client/ApiError.ts'
import { answerFromStore } from './answerFromStore.ts'
import type { HubStore } from './HubStore.ts'

/** For tests: `fetch` to a server that has this store, without network and logins. */
export function fetchFrom(store: HubStore): typeof fetch {
  return async (input, init) => {
    const query = new URL(String(input)).searchParams
    const body = init?.body ? JSON.parse(String(init.body)) : {}
    try {
      const request = { method: init?.method ?? 'GET', action: query.get('action') ?? '', query, token: '', body }
      const answer = answerFromStore(store, request)
      if (answer === undefined) throw new ApiError(404, 'unknown_action', 'Unknown action.')
      return new Response(typeof answer === 'string' ? answer : JSON.stringify(answer))
    } catch (error) {
      if (!(error instanceof ApiError)) throw error
      return Response.json({ ok: false, error: error.error, message: error.message }, { status: error.code })
    }
  }
}
