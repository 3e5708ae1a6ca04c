import { confirm } from '#kit/overlays/confirm.tsx'
import { callNew, namesMeant } from '#kit/suggestions/ownWords.ts'
import { say } from '#kit/texts/say.ts'

/** Asks before a khata is opened for a typed name with which those of known parties begin. */
export async function agreesToNewKhata(parties: readonly { name: string }[], typed: string): Promise<boolean> {
  const meant = namesMeant(
    parties.map(({ name }) => name),
    typed,
  )
  if (meant.length === 0) return true
  const name = typed.trim()
  const known = meant.slice(0, 5).join(', ')
  const agrees = await confirm({
    title: say(`Is "${name}" new?`, `"${name}" naya hai?`),
    text: say(
      `Already in the list: ${known}.\n\nOpen a separate account for "${name}"?`,
      `List mein pehle se: ${known}.\n\nKya "${name}" ka alag khata kholna hai?`,
    ),
    yes: say('Yes, new account', 'Haan, naya khata'),
    no: say('Back', 'Wapas'),
    danger: true,
  })
  if (agrees) callNew(name)
  return agrees
}
