import type { Tx } from '#core/database/Tx.ts'
import { changeRecord } from '#editions/shopTemplate/records.ts'
import { autoParts } from '../kind.ts'

/** Notes the supplier's answer. Stock and khata stay as the claim left them. */
function setClaimStatus(tx: Tx, uid: string, status: number): void {
  changeRecord(tx, autoParts.families.returns, uid, { status }, 'Claim')
}

export const claimOperations = { writes: { setClaimStatus } }
