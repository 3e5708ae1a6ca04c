/** An answer in place of a result: why what the user asked for was not done. Nothing of it was stored. */
export interface Refused {
  refused: string
}

export const isRefused = (answer: unknown): answer is Refused =>
  typeof answer === 'object' && answer !== null && typeof (answer as Refused).refused === 'string'

/** Ends an operation for a reason the user understands. The transaction is undone, the caller gets the answer. */
export class Refusal extends Error {
  readonly answer: Refused

  constructor(answer: Refused) {
    super(answer.refused)
    this.answer = answer
  }
}

export function refuse(reason: string): never {
  throw new Refusal({ refused: reason })
}
