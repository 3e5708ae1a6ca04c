import { amountText } from '../formats/numberText.ts'
import { currencyIn } from './currencyIn.ts'
import { joinItems } from './documents/listItems.ts'
import { type DataMap, integer, parseMap, text } from './field.ts'
import { type RecordOf, recordTable } from './recordTable.ts'
import type { Tx } from './Tx.ts'

type OutboxOperation =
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
    /** how often the row has been sent; a backup counts, as it may be sent from there */
    attempts: integer(),
    lastError: text(),
    createdAt: integer(),
    /** the key of a press that counts once, on each of its rows: see `onlyOnce` */
    once: text(),
    /** what that press did, for people */
    deed: text(),
    /** the series of a change in figures, set when it is first sent or comes into a backup: see `Totals` */
    series: integer(),
  },
  { autoincrement: true },
)

export type OutboxEntry = RecordOf<typeof outbox>

/**
 * The key of what can be done once to a record, whoever does it. A receiver applies each key once: so the first press
 * counts, and the others are left out whole.
 */
const onceKey = (deed: string) => `once:${deed.replaceAll(':', ';').slice(0, 150)}`

/**
 * What this transaction does can be done once, at whichever counter: a bill comes back, a payment is deleted. Of two
 * devices that have not heard of each other the one that is heard of first has done it, and all that the other one's press
 * has written is left out. `ended` is the record that it ends or goes on from, as it is now; `part` tells apart what can be
 * done to it side by side. People are told what was left out: the deed, with its bill, and the sum. Call it before the
 * transaction writes.
 */
export function onlyOnce(
  tx: Tx,
  { uid, updatedAt = 0 }: { uid: string; updatedAt?: number },
  deed: string,
  sum = 0,
  part = '',
): void {
  if (uid)
    tx.once ??= {
      key: onceKey(`${uid}@${updatedAt}${part}`),
      deed: sum ? `${deed}, ${currencyIn(tx)} ${amountText(sum)}` : deed,
    }
}

/** Queues a change to be sent, in the transaction that makes it. */
export function enqueue(tx: Tx, opType: OutboxOperation, entityType: string, refUid: string, payload?: DataMap): void {
  tx.noteQueued()
  // Goods, people and settings stay in any case: what follows may refer to them.
  const once = opType === 'UPSERT' || entityType === 'profile' ? undefined : tx.once
  if ((opType === 'UPSERT' || opType === 'DOC') && !once && joinNewest(tx, opType, entityType, refUid, payload)) return
  tx.insert(
    outbox,
    outbox.make({
      opType,
      entityType,
      refUid,
      payload: payload ? JSON.stringify(payload) : '',
      createdAt: tx.now,
      once: once?.key ?? '',
      deed: once?.deed ?? '',
    }),
  )
}

/**
 * A plain change or an edit of some keys needs no row of its own while the newest row of its record is of the same kind
 * and was never sent: that row sends the record as it is by then. A row that was sent once may already have been applied
 * under its key, and one with a condition or of a press that counts once may be ignored, so none of them can stand for
 * a later change.
 */
function joinNewest(tx: Tx, opType: OutboxOperation, entityType: string, refUid: string, payload?: DataMap): boolean {
  if (payload && (!Array.isArray(payload.keys) || payload.onlyFrom)) return false
  const sql = 'SELECT * FROM pending_sync WHERE refUid = ? AND entityType = ? ORDER BY id DESC LIMIT 1'
  const [newest] = tx.query<OutboxEntry>(sql, refUid, entityType)
  if (newest?.opType !== opType || newest.status !== 'NEW' || newest.attempts > 0 || newest.once) return false
  const waiting = parseMap(newest.payload || '{}')
  const { keys, onlyIfMissing, onlyFrom } = waiting
  // Of a record every change is compared by its time with those of others, and a row has only one.
  const edited = payload?.keys as unknown[] | undefined
  const isSame = Array.isArray(keys) && keys.every((key) => edited?.includes(key))
  if (opType === 'UPSERT' && edited && !isSame) return false
  if (!Array.isArray(keys)) return !onlyIfMissing
  if (!payload || onlyFrom) return false
  const joined = {
    ...waiting,
    keys: [...new Set(keys.concat(payload.keys))],
    items: joinItems(waiting, payload),
    at: tx.now,
  }
  tx.update(outbox, newest.id, { payload: JSON.stringify(joined) })
  return true
}
