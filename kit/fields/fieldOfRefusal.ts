import { fieldAtFault } from '#core/database/refusal.ts'

/** Words that labels and refusals use for the same thing. */
const sameWords = [
  'naam name',
  'raqam amount',
  'rate price qeemat',
  'miqdar tadaad quantity qty pieces',
  'khareed purchase buy cost',
  'sale selling sell',
  'tareekh date din',
  'phone mobile',
  'wajah reason',
].map((words) => words.split(' '))

const fillers = new Set(
  'aik aur bhi ek hai hain ho ka ke ki ko kis kisi liye ne no nahi par pehle se ya yeh ye the a an of or and is for to in this enter select required likhein chunein zaroori sahi'.split(
    ' ',
  ),
)

/** Whether a refusal asks for something that is missing. */
const asksFor = (reason: string) => /likhein|chunein|zaroori|enter|select|choose|required/i.test(reason)

/** Whether a refusal is surely about a field, also outside a form: it asks for one, or its operation named it. */
export const isAboutField = (reason: string): boolean =>
  asksFor(reason) || reason.endsWith('theek karein') || fieldAtFault(reason) !== undefined

function wordsOf(text: string): Set<string> {
  const words =
    text
      .toLowerCase()
      .replace(/\([^)]*\)/g, '')
      .match(/[\p{L}\d]+/gu) ?? []
  const alike = words.map((word) => sameWords.find((same) => same.includes(word))?.[0] ?? word)
  return new Set(alike.filter((word) => !fillers.has(word)))
}

export interface LabelledField {
  label: string
  isEmpty: boolean
}

/**
 * The field that a refusal is about: the one whose label it names best. Where it asks for something missing, such as
 * "Naam aur phone zaroori hain", that is one that is still empty.
 */
export function fieldOfRefusal<Field extends LabelledField>(
  fields: readonly Field[],
  reason: string,
): Field | undefined {
  const named = wordsOf(fieldAtFault(reason) ?? reason)
  const likeness = ({ label }: Field) => {
    const words = wordsOf(label)
    const shared = [...words].filter((word) => named.has(word)).length
    return shared === 0 ? 0 : (shared * shared) / words.size
  }
  const meant = fields.filter((field) => likeness(field) > 0).toSorted((a, b) => likeness(b) - likeness(a))
  return (asksFor(reason) ? meant.find(({ isEmpty }) => isEmpty) : undefined) ?? meant[0]
}
