import { defineData } from '../../core/database/operations.ts'
import { booksOperations, tradeOperations } from '../books/operations.ts'
import { hardware } from './kind.ts'

/** What the database worker gets from the hardware store. */
export const hardwareData = defineData({
  name: 'hardware',
  operations: [booksOperations(hardware), tradeOperations(hardware)],
  families: Object.values(hardware.families),
})
