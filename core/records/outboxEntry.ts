import { integer, text } from './field.ts'
import { type RecordOf, recordTable } from './recordTable.ts'

export type OutboxOperation =
  'UPSERT' | 'DELETE' | 'SALE' | 'RETURN' | 'STOCK_DELTA' | 'CUSTOMER_DELTA' | 'SUPPLIER_DELTA' | 'DOC' | 'DOC_DELETE'

export type OutboxStatus = 'NEW' | 'IN_FLIGHT' | 'FAILED' | 'HOLD'

/** One change waiting to be sent. */
export const outbox = recordTable(
  'pending_sync',
  {
    opType: text(),
    /** the kind of record, or the collection of a document */
    entityType: text(),
    refUid: text(),
    /** a JSON object, or empty */
    payload: text(),
    status: text('NEW'),
    /** how often the row has been sent */
    attempts: integer(),
    lastError: text(),
    createdAt: integer(),
  },
  { autoincrement: true },
)

export type OutboxEntry = RecordOf<typeof outbox>
