import { sameName } from '#core/formats/texts.ts'
import { confirm } from '#kit/overlays/confirm.tsx'
import { say } from '#kit/texts/say.ts'

interface Named {
  uid: string
  name: string
}

/** Another record of this name. One that keeps its `own` has none. */
export const twinOf = <R extends Named>(records: readonly R[], typed: string, own?: Named): R | undefined =>
  own && sameName(own.name, typed)
    ? undefined
    : records.find(({ uid, name }) => uid !== own?.uid && sameName(name, typed))

/** Asks before a second record gets a name: entered twice, a debt is doubled and a stock is split. */
export async function agreesToTwin(records: readonly Named[], typed: string, own?: Named): Promise<boolean> {
  const twin = twinOf(records, typed, own)
  if (!twin) return true
  return confirm({
    title: say('This name already exists', nameIsTaken),
    text: say(
      `"${twin.name}" is already in the list. Add another one anyway?`,
      `"${twin.name}" pehle se list mein hai. Phir bhi naya banayein?`,
    ),
    yes: say('Yes, add', 'Haan, naya'),
    danger: true,
  })
}

/** What a form says when its user went back. */
export const nameIsTaken = 'Ye naam pehle se hai'
