import { dotted } from '#core/formats/texts.ts'
import type { Choice } from '../buttons/Chips.tsx'

/** Names as choices. `own` is a record's own one, which may have left the list since. */
export const namedChoices = (usual: readonly string[], own = ''): Choice<string>[] =>
  [...new Set([...usual, own])].filter(Boolean).map((value) => ({ value, label: value }))

interface NamedRecord {
  uid: string
  name: string
  phone?: string
  contact?: string
  city?: string
}

/**
 * Records as choices by their names; of two with one name each also shows its phone and city. With `none`, an entry of that
 * label comes first and stands for no record.
 */
export function recordChoices(records: readonly NamedRecord[], none?: string): Choice<string>[] {
  const counts = new Map<string, number>()
  for (const { name } of records) counts.set(name, (counts.get(name) ?? 0) + 1)
  const choices = records.map(({ uid, name, phone, contact, city }) => {
    return { value: uid, label: counts.get(name) === 1 ? name : dotted(name, phone || contact, city) }
  })
  return none === undefined ? choices : [{ value: '', label: none }, ...choices]
}
