import { Fragment } from 'react'
import { present } from '#core/formats/present.ts'
import { say } from '../texts/say.ts'
import { confirm } from './confirm.tsx'

/** Something looks mistyped. What finds it is a pure function, and `doubted` asks. */
export interface Doubt {
  /** what is unusual */
  title: string
  /** with both figures: what was typed, and what it does not fit */
  text: string
  /** the button of who means it */
  yes: string
  /** the field to go back to, as a refusal names it: "Khareed rate likhein". The title without it */
  field?: string
  /** he mostly means it: Enter agrees */
  isUsual?: boolean
  /** called when he means it */
  agreed?: () => void
}

/**
 * Asks once about all that looks mistyped. Gives the field to go back to, and nothing where the user means all of it. Enter
 * agrees only to what is usual.
 */
export async function doubted(...doubts: (Doubt | false | undefined)[]): Promise<string | undefined> {
  const standing = present(...doubts)
  const [first, ...others] = standing
  if (!first) return undefined
  const { title, text, yes } = others.length === 0 ? first : together(standing)
  if (!(await confirm({ title, text, yes, danger: !standing.every(({ isUsual }) => isUsual) })))
    return first.field ?? first.title
  for (const { agreed } of standing) agreed?.()
  return undefined
}

const together = (doubts: readonly Doubt[]) => ({
  title: say('Please look at this', 'Ye dekh lein'),
  text: doubts.map(({ title, text }, place) => (
    <Fragment key={text}>
      {place > 0 && '\n\n'}
      <strong>{title}</strong>
      {`\n${text}`}
    </Fragment>
  )),
  yes: say('Save anyway', 'Phir bhi save karein'),
})
