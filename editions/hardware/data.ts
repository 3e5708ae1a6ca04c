import { defineData } from '#core/database/operations.ts'
import { booksOperations, tradeOperations } from '#editions/shopTemplate/operations.ts'
import { bringBackParties } from '#editions/shopTemplate/parties/bringBackParty.ts'
import { closeDay } from './closing/closingBreakdown.ts'
import { loadHardwareDemo } from './demo.ts'
import { addExpense, changeExpense, deleteExpense } from './expenses/expense.ts'
import { hardware } from './kind.ts'
import { applyRateChange, undoRateChange } from './rates/rateWrites.ts'
import { deleteShade, saveShade } from './shades/shade.ts'

const writes = {
  addExpense,
  changeExpense,
  deleteExpense,
  closeDay,
  applyRateChange,
  undoRateChange,
  saveShade,
  deleteShade,
  loadHardwareDemo,
}

/** What the database worker gets from the hardware store. */
export const hardwareData = defineData({
  name: 'hardware',
  operations: [booksOperations(hardware), tradeOperations(hardware), { writes }],
  families: Object.values(hardware.families),
  afterPull: [bringBackParties(hardware)],
})
