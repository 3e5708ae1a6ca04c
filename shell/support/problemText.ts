import { ApiError } from '../../core/sync/client/ApiError.ts'

/** Why a call to the support team's server failed, for the user. */
export function problemText(error: unknown): string {
  if (!(error instanceof ApiError)) return 'Server se rabta nahi ho saka. Connection ya server address check karein.'
  return error.isUnknownAction ? 'Server update ho raha hai - abhi WhatsApp par rabta karein.' : error.message
}
