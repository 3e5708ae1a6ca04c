import { claimShop, countOnlyHere, emptyShop, resetCursors, resetTargets, settleOn } from './ownership.ts'

export const accountOperations = {
  reads: { countOnlyHere },
  internal: { claimShop, emptyShop, resetCursors, resetTargets, settleOn },
}
