import { ApiError } from '#core/sync/client/ApiError.ts'
import { readPosition, rolledBack } from '#core/sync/position.ts'
import { otherStore } from '#core/sync/protocol.ts'
import { pullJson, syncJson } from '../store/changesJson.ts'
import { commit } from '../store/commit.ts'
import { noteDevicePosition } from '../store/devicePositions.ts'
import type { HubStore } from '../store/HubStore.ts'
import { positionOf, wasLost } from '../store/history.ts'
import { findMissing } from '../store/storedDocuments.ts'
import { type ApiRequest, needPost } from './apiRequest.ts'

/** The sync actions, the same at a Main device and at the internet server. Nothing for any other action. */
export function answerFromStore(store: HubStore, request: ApiRequest): object | string | undefined {
  const { action, query, body } = request
  if (action === 'pull') return pullJson(store, query.get('col'), query.get('since'), query.get('limit'))
  if (action !== 'commit' && action !== 'sync' && action !== 'missing') return undefined
  needPost(request)
  const position = readPosition(body.position)
  if (position && wasLost(store, position))
    throw new ApiError(409, rolledBack, 'Server ka data purana hai, dobara bheja jayega.')
  if (typeof body.store === 'string' && body.store !== store.name)
    throw new ApiError(409, otherStore, 'Server naya hai, data dobara bheja jayega.')
  if (store.forwards) noteDevicePosition(store, body.cloudPosition)
  if (action === 'missing') return findMissing(store, body.ids)
  if (action === 'sync') return syncJson(store, body.rev, body.cursors, body.limit, body.withoutPhotos === true)
  // To empty a large store takes long, and only a server that nobody else uses is asked for it.
  const isFresh = body.fresh === true && store.isOwn
  const answer = commit(store, body.writes, typeof body.opKey === 'string' ? body.opKey : '', isFresh)
  return { ...answer, store: store.name, position: positionOf(store) }
}
