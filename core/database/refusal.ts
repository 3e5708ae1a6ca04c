/** An answer in place of a result: why what the user asked for was not done. Nothing of it was stored. */
export interface Refused {
  refused: string
  /** what the form calls the value at fault, for a reason that does not say it */
  field?: string
}

export const isRefused = (answer: unknown): answer is Refused =>
  typeof answer === 'object' && answer !== null && typeof (answer as Refused).refused === 'string'

/** Ends an operation for a reason the user understands. The transaction is undone, the caller gets the answer. */
export class Refusal extends Error {
  override readonly name = 'Refusal'
  readonly answer: Refused

  constructor(answer: Refused) {
    super(answer.refused)
    this.answer = answer
    noteField(answer)
  }
}

/** `refuse('Ye pehle se kisi aur ka hai', 'ID code')` leads the form to its field "ID code". */
export function refuse(reason: string, field?: string): never {
  throw new Refusal(field === undefined ? { refused: reason } : { refused: reason, field })
}

/** The reason of a refusal, or nothing: what a form's `save` answers. `refusalOf(await shop.db.saveExpense(expense))` */
export const refusalOf = (answer: unknown): string | undefined => (isRefused(answer) ? answer.refused : undefined)

/**
 * The result of a write: `const sale = accepted(await shop.db.checkout(…))`. A refusal is thrown, so the lines that
 * follow do not run. On the page the user then sees its reason, in the open form or as a notice; inside an operation
 * it becomes that operation's refusal.
 */
export function accepted<T>(answer: T | Refused): T {
  if (isRefused(answer)) throw new Refusal(answer)
  return answer
}

/** By reason, since that is all that a form gets of a refusal. */
const fieldsAtFault = new Map<string, string>()

function noteField({ refused, field }: Refused): void {
  if (field !== undefined) fieldsAtFault.set(refused, field)
}

/** The field that an operation named when it refused for this reason. */
export const fieldAtFault = (reason: string): string | undefined => fieldsAtFault.get(reason)

/** Like an unhandled rejection: when the caller does not read the refusal at once, `report` gets its reason. */
export function reportIfIgnored(answer: Refused, report: (reason: string) => void): Refused {
  noteField(answer)
  let wasRead = false
  setTimeout(() => wasRead || report(answer.refused))
  return {
    ...answer,
    get refused() {
      wasRead = true
      return answer.refused
    },
  }
}
