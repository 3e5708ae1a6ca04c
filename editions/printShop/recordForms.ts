import { changedValues, type Doc, type DocFamily } from '#core/database/documents/docFamily.ts'
import { accepted, refusalOf } from '#core/database/refusal.ts'
import type { Choice } from '#kit/buttons/Chips.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import type { PrintKhata } from './khata/PrintKhata.ts'

/** What a form's `save` does: adds the record, or stores what differs from `before`. Answers the refusal, if any. */
export async function saveRecord<V extends object>(
  { db }: PrintKhata,
  family: DocFamily<V>,
  before: Doc<NoInfer<V>> | undefined,
  values: Partial<NoInfer<V>>,
  newId = family.newId(),
): Promise<string | undefined> {
  if (!before) return refusalOf(await db.addRecord(family.name, newId, values))
  return refusalOf(await db.changeRecord(family.name, before.uid, changedValues<Partial<V>>(before, values)))
}

/** Asks and deletes. True when the record is gone. */
export async function deleteRecord(
  { db }: PrintKhata,
  family: Pick<DocFamily, 'name'>,
  uid: string,
  question: { title: string; text: string },
): Promise<boolean> {
  if (!(await confirmDelete(question))) return false
  accepted(await db.deleteRecord(family.name, uid))
  return true
}

export const choicesOf = <Key extends string>(labels: Record<Key, string>): Choice<Key>[] =>
  Object.entries<string>(labels).map(([value, label]) => ({ value: value as Key, label }))
