import { randomInt } from 'node:crypto'
import { makeDigest } from '#core/account/digest.ts'
import type { Collection } from '#core/database/documents/collections.ts'
import { kinds, readBusinessType } from '#core/kinds.ts'
import { ApiError } from '#core/sync/client/ApiError.ts'
import { commit } from '#hub/store/commit.ts'
import type { HubStore } from '#hub/store/HubStore.ts'
import { readDocument } from '#hub/store/storedDocuments.ts'

/**
 * Gives the owner of a shop a new password for its staff login, or a new PIN, and answers it. The devices get it with
 * their next sync, like a change that was made on another device.
 */
export async function resetOwner(store: HubStore): Promise<string> {
  const type = readBusinessType(readDocument(store, 'profile', 'main').data?.businessType)
  if (!type) throw new ApiError(404, 'no-shop', 'Nothing of this shop has reached this server yet.')
  const { longName, ownerLogin, collections = [] } = kinds[type]
  if (!ownerLogin) throw new ApiError(404, 'no-owner-login', `${longName} asks for no password of its owner.`)
  // Digits alone, because some kinds ask for a PIN.
  const word = String(randomInt(100_000, 1_000_000))
  const set = { ...ownerLogin(await makeDigest(word)), updatedAt: store.now() }
  commit(store, [{ col: collections[0] as Collection, id: 'set_main', set }])
  return word
}
