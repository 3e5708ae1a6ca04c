import { sameName } from '#core/formats/texts.ts'
import type { Doubt } from '#kit/overlays/doubted.tsx'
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

/** A second record would get a name: entered twice, a debt is doubled and a stock is split. */
export function nameTaken(records: readonly Named[], typed: string, own?: Named): Doubt | undefined {
  const twin = twinOf(records, typed, own)
  return (
    twin && {
      title: say('This name already exists', 'Ye naam pehle se hai'),
      text: say(
        `"${twin.name}" is already in the list. Add another one anyway?`,
        `"${twin.name}" pehle se list mein hai. Phir bhi naya banayein?`,
      ),
      yes: say('Yes, add', 'Haan, naya'),
    }
  )
}
