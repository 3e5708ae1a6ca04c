import { confirm } from '#kit/overlays/confirm.tsx'
import { callNew, namesMeant } from '#kit/suggestions/ownWords.ts'

/** Asks before a khata is opened for a typed name with which those of known parties begin. */
export async function agreesToNewKhata(known: readonly { name: string }[], typed: string): Promise<boolean> {
  const meant = namesMeant(
    known.map(({ name }) => name),
    typed,
  )
  if (meant.length === 0) return true
  const name = typed.trim()
  const agrees = await confirm({
    title: `"${name}" naya hai?`,
    text: `List mein pehle se: ${meant.slice(0, 5).join(', ')}.\n\nKya "${name}" ka alag khata kholna hai?`,
    yes: 'Haan, naya khata',
    no: 'Wapas',
    danger: true,
  })
  if (agrees) callNew(name)
  return agrees
}
