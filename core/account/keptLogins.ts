import type { StoredDoc } from '../database/documents/docFamily.ts'
import { removedKeys } from '../database/documents/documents.ts'
import type { Tx } from '../database/Tx.ts'
import { kinds, ownerLoginKeys } from '../kinds.ts'

/** The collections with an owner's password or PIN in their settings, and with his staff. */
const withLogins = Object.values(kinds).flatMap(({ ownerLogin, collections = [] }) =>
  ownerLogin ? collections.slice(0, 1) : [],
)

/** Of master records only staff logins stay as they are when a backup is restored. */
const staffOf = (tx: Tx, collection: string): StoredDoc[] =>
  tx.families.all
    .filter((family) => family.collection === collection && family.onRestore === 'keep')
    .flatMap(({ prefix }) => tx.listDocs(collection, prefix))

/**
 * Who gets into this shop, for the backup that takes its place: that may hold a password that has become known since, and people
 * who were dismissed. The owner's login is one thing, with all its keys: where nobody has chosen any here yet, as on a new computer,
 * it is as in the backup. Gives what writes it there.
 */
export function keptLogins(shop: Tx): (restored: Tx) => void {
  const kept = withLogins.map((collection) => {
    const settings = shop.getDoc(collection, 'set_main')
    const owner = Object.entries(settings?.data ?? {}).filter(([key]) => ownerLoginKeys(collection).includes(key))
    return { collection, settings, owner, staff: staffOf(shop, collection), gone: removedKeys(shop, collection) }
  })
  return (restored) => {
    for (const { collection, settings, owner, staff, gone } of kept) {
      const replaced = owner.length > 0 ? ownerLoginKeys(collection) : []
      const doc = restored.getDoc(collection, 'set_main') ?? settings
      const others = Object.entries(doc?.data ?? {}).filter(([key]) => !replaced.includes(key))
      if (doc) restored.putDoc({ ...doc, data: Object.fromEntries([...others, ...owner]) })
      for (const { uid } of staffOf(restored, collection)) if (gone.includes(uid)) restored.removeDoc(collection, uid)
      for (const user of staff) restored.putDoc(user)
    }
  }
}
