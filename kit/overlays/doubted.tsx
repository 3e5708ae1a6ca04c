import { present } from '#core/formats/present.ts'
import { confirm } from './confirm.tsx'

/** A question before something is saved. What finds it is a pure function, and `doubted` asks. */
export interface Doubt {
  title: string
  text: string
  /** the button that goes on */
  yes: string
  /** Enter agrees */
  isUsual?: boolean
}

/** Asks one question after the other. Gives the title of the one at which the user went back, nothing when he agreed to all. */
export async function doubted(...doubts: (Doubt | false | undefined)[]): Promise<string | undefined> {
  for (const { isUsual, ...question } of present(...doubts))
    if (!(await confirm({ ...question, danger: !isUsual }))) return question.title
  return undefined
}
