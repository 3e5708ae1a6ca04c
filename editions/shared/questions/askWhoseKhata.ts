import { sameName } from '#core/formats/texts.ts'
import { chooseOption } from '#kit/overlays/chooseOption.tsx'
import { callNew, namesMeant } from '#kit/suggestions/ownWords.ts'
import { say } from '#kit/texts/say.ts'

interface Named {
  name: string
}

const mostShown = 6

/**
 * The name of the party that a typed name means. Where known ones begin like it, the user picks one of them or says that it is
 * somebody new; nothing when he goes back.
 */
export async function askWhoseKhata(parties: readonly Named[], typed: string): Promise<string | undefined> {
  const names = parties.map(({ name }) => name)
  const meant = namesMeant(names, typed)
  if (meant.length === 0) return typed
  // of two with one name nobody could say which
  const isOnly = (name: string) => meant.filter((other) => sameName(other, name)).length === 1
  const name = typed.trim()
  const chosen = await chooseOption({
    title: say(`Is "${name}" new?`, `"${name}" naya hai?`),
    // an Enter too many on the form must not write on another's account
    asksForChoice: true,
    options: [
      ...meant
        .filter(isOnly)
        .slice(0, mostShown)
        .map((known) => ({ key: `is ${known}`, label: known, icon: 'user' as const })),
      { key: 'new', label: say('Yes, new account', 'Haan, naya khata'), detail: name, icon: 'user_add' as const },
    ],
  })
  if (chosen === 'new') callNew(name)
  return chosen === 'new' ? typed : chosen?.slice('is '.length)
}
