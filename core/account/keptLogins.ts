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
 * who were dismissed. What nobody has chosen here yet, as on a new computer, is as in the backup. Gives what writes it there.
 */
export function keptLogins(shop: Tx): (restored: Tx) => void {
  const kept = withLogins.map((collection) => {
    const settings = shop.getDoc(collection, 'set_main')
    const chosen = ownerLoginKeys(collection).filter((key) => settings && key in settings.data)
    const owner = Object.fromEntries(chosen.map((key) => [key, settings!.data[key]]))
    return { collection, settings, owner, staff: staffOf(shop, collection), gone: removedKeys(shop, collection) }
  })
  return (restored) => {
    for (const { collection, settings, owner, staff, gone } of kept) {
      const doc = restored.getDoc(collection, 'set_main') ?? settings
      if (doc) restored.putDoc({ ...doc, data: { ...doc.data, ...owner } })
      for (const { uid } of staffOf(restored, collection)) if (gone.includes(uid)) restored.removeDoc(collection, uid)
      for (const user of staff) restored.putDoc(user)
    }
  }
}
