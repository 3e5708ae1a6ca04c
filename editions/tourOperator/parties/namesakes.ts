import { phoneKey } from '#core/formats/texts.ts'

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
  const [ownCity, ownPhone] = [plain(city), phoneKey(contact)]
  if (!ownCity && !ownPhone) return `"${name}" pehle se mojood hai — sheher ya phone likh kar alag pehchan dein.`
  const differs = (other: Named) =>
    (ownCity !== '' && ownCity !== plain(other.city)) || (ownPhone !== '' && ownPhone !== phoneKey(other.contact))
  return namesakes.every(differs) ? undefined : `"${name}" isi sheher / phone ke saath pehle se mojood hai.`
}
