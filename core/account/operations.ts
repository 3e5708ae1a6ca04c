import { claimShop, countOnlyHere, emptyShop, resetCursors, resetTargets } from './ownership.ts'

export const accountOperations = {
  reads: { countOnlyHere },
  internal: { claimShop, emptyShop, resetCursors, resetTargets },
}
