import type { Doubt } from '#kit/overlays/doubted.tsx'
import { callNew, namesMeant } from '#kit/suggestions/ownWords.ts'
import { say } from '#kit/texts/say.ts'

/** A khata would be opened for a typed name with which those of known parties begin. */
export function newKhata(parties: readonly { name: string }[], typed: string, field?: string): Doubt | undefined {
  const meant = namesMeant(
    parties.map(({ name }) => name),
    typed,
  )
  if (meant.length === 0) return undefined
  const name = typed.trim()
  const known = meant.slice(0, 5).join(', ')
  return {
    title: say(`Is "${name}" new?`, `"${name}" naya hai?`),
    text: say(
      `Already in the list: ${known}.\n\nOpen a separate account for "${name}"?`,
      `List mein pehle se: ${known}.\n\nKya "${name}" ka alag khata kholna hai?`,
    ),
    yes: say('Yes, new account', 'Haan, naya khata'),
    field,
    agreed: () => callNew(name),
  }
}
