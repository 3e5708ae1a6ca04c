import { rolledBack } from '../position.ts'
import { otherStore } from '../protocol.ts'

/** A failed API call. A server throws it to refuse a request. */
export class ApiError extends Error {
  /** The HTTP status; 0 when no answer came. */
  readonly code: number
  /** The machine-readable error code, such as `unknown_action`. */
  readonly error: string

  constructor(code: number, error: string, message: string) {
    super(message)
    this.name = 'ApiError'
    this.code = code
    this.error = error
  }

  /** The failure is not caused by the data sent: keep it and try again later. */
  get isTemporary(): boolean {
    return this.code === 0 || this.code === 401 || this.code === 408 || this.code === 429 || this.code >= 500
  }

  /** The server is older than the action. */
  get isUnknownAction(): boolean {
    return this.error === 'unknown_action'
  }

  /** The pairing is gone or the target's store was replaced or put back: nothing more can be sent in this run. */
  get endsRun(): boolean {
    return this.error === 'not_paired' || this.error === otherStore || this.error === rolledBack
  }
}
