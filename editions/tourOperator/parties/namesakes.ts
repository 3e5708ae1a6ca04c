import type { Doc, DocFamily } from '#core/database/documents/docFamily.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { digitsOf, samePhone } from '#core/formats/texts.ts'
import { listAgencyRecords } from '../access/record.ts'

interface Named {
  name: string
  city: string
  contact: string
}

const plain = (text: string) => text.toLowerCase().replace(/[^\p{L}\p{M}\p{N}]/gu, '')

/** Why a party or supplier cannot stand beside the others: it has the name of one, and neither city nor phone differs. */
export function namesakeRefusal(others: readonly Named[], { name, city, contact }: Named): string | undefined {
  const namesakes = others.filter((other) => plain(other.name) === plain(name))
  if (namesakes.length === 0) return undefined
  const [ownCity, ownPhone] = [plain(city), digitsOf(contact)]
  if (!ownCity && !ownPhone) return `"${name}" pehle se mojood hai — sheher ya phone likh kar alag pehchan dein.`
  const differs = (other: Named) =>
    (ownCity !== '' && ownCity !== plain(other.city)) || (ownPhone !== '' && !samePhone(contact, other.contact))
  return namesakes.every(differs) ? undefined : `"${name}" isi sheher / phone ke saath pehle se mojood hai.`
}

/** Refuses a new party or supplier, or one that is no longer as `stored`, beside a namesake. */
export function refuseNamesake<V extends Named>(
  tx: Tx,
  family: DocFamily<V>,
  record: Named & { uid?: string },
  stored?: Doc<V>,
): void {
  // Two that were entered on two devices at the same time must not block every later edit.
  if (stored && (['name', 'city', 'contact'] as const).every((key) => stored[key] === record[key])) return
  const others = listAgencyRecords(tx, family).filter(({ uid }) => uid !== record.uid)
  const clash = namesakeRefusal(others, record)
  if (clash) refuse(clash)
}
