import { decimal, integer, text } from '../../database/field.ts'
import { type RecordOf, recordTable } from '../../database/recordTable.ts'

export type StockMoveType = 'SALE' | 'PURCHASE' | 'ADJUSTMENT' | 'RETURN'

/** What happened to a product's stock on this device. Moves are not synced. */
export const stockMoves = recordTable(
  'stock_transactions',
  {
    productId: integer(),
    productName: text(),
    transactionType: text(),
    /** negative takes stock out */
    quantityChanged: decimal(),
    resultingStock: decimal(),
    unitPrice: decimal(),
    referenceId: text(),
    note: text(),
    timestamp: integer(),
  },
  { autoincrement: true },
)

export type StockMove = RecordOf<typeof stockMoves>
