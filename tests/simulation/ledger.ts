import { installId } from '#core/database/installId.ts'
import { outboxKey } from '#core/sync/protocol.ts'
import type { Device } from './Device.ts'

const sums = {
  products: ['stockQuantity'],
  customers: ['balanceToGet', 'totalPurchases'],
  suppliers: ['balanceToGive', 'totalOrders'],
}

/** Stock and balances of a device, by `table/uid/column`. */
export function figuresOf(device: Pick<Device, 'tx'>): Map<string, number> {
  return device.tx((tx) => {
    const figures = new Map<string, number>()
    for (const [table, columns] of Object.entries(sums)) {
      for (const row of tx.query(`SELECT * FROM ${table}`)) {
        for (const column of columns) figures.set(`${table}/${row.uid}/${column}`, Number(row[column]))
      }
    }
    return figures
  })
}

/** Bills that came back while their lines were still on the way here: the stock follows with the lines. */
const emptyReturns = ({ tx }: Pick<Device, 'tx'>) =>
  tx((tx) => tx.query('SELECT 1 FROM sales WHERE isReturned AND id NOT IN (SELECT saleId FROM sale_items)').length)

/** Figures of goods and people on bills that have not come here yet, or were deleted: they change elsewhere only. */
const unseenFigures = ({ tx }: Pick<Device, 'tx'>): string[] =>
  tx((tx) => {
    const goods = 'SELECT DISTINCT productUid AS uid FROM sale_items WHERE productUid NOT IN (SELECT uid FROM products)'
    const people = 'SELECT DISTINCT customerUid AS uid FROM sales WHERE customerUid NOT IN (SELECT uid FROM customers)'
    return [
      ...tx.query(goods).map(({ uid }) => `products/${uid}/stockQuantity`),
      ...tx.query(people).flatMap(({ uid }) => sums.customers.map((sum) => `customers/${uid}/${sum}`)),
    ]
  })

const countedProducts = ({ tx }: Pick<Device, 'tx'>) =>
  tx((tx) => tx.query('SELECT uid FROM products WHERE corrected <> 0'))

const waitingOnce = ({ tx }: Pick<Device, 'tx'>) =>
  tx((tx) =>
    tx
      .query(
        `SELECT min(id) AS id, createdAt, once, group_concat(refUid) FILTER (WHERE opType = 'RETURN') AS bills
          FROM pending_sync WHERE once <> '' GROUP BY once`,
      )
      .map(({ id, createdAt, once, bills }) => ({
        by: outboxKey(installId(tx), Number(id), Number(createdAt)),
        key: String(once),
        ended: [
          String(once).slice('once:'.length, String(once).lastIndexOf('@')),
          ...(bills ? String(bills).split(',') : []),
        ],
      })),
  )

export interface OncePress {
  /** the device's own key */
  by: string
  /** that of all who do the same */
  key: string
  /** the record that it ended, and the bills that it took back */
  ended: string[]
  changes: Map<string, number>
}

/** Adds up what the users of all devices did, by looking at each device before and after a press. */
export class Ledger {
  readonly expected = new Map<string, number>()
  /** figures that no longer are a sum: of a record that somebody deleted */
  readonly open = new Set<string>()
  /** what presses that count once have changed, by the device's own key for each */
  readonly once = new Map<string, OncePress>()
  /** a press had an effect that could not be seen at once */
  isVague = false
  /** A store has lost something, which may be done again. It counts once, and nobody can say which of the two it is. */
  mayRepeat = false

  note<T>(device: Device, press: () => T): T {
    const before = figuresOf(device)
    const emptyBefore = emptyReturns(device)
    // An exchange may enter a customer anew who has not come here yet.
    const unseen = unseenFigures(device)
    const result = press()
    const after = figuresOf(device)
    const changes = new Map<string, number>()
    const done = new Set([...this.once.values()].map(({ key }) => key))
    const news = waitingOnce(device).filter(({ by }) => !this.once.has(by))
    for (const press of news) this.once.set(press.by, { ...press, changes })
    const isRepeated = this.mayRepeat && news.some(({ key }) => done.has(key))
    for (const [key, figure] of after) {
      const change = figure - (before.get(key) ?? 0)
      changes.set(key, change)
      if (change !== 0 && isRepeated) this.open.add(key)
      if (change !== 0) this.expected.set(key, (this.expected.get(key) ?? 0) + change)
      else if (!this.expected.has(key)) this.expected.set(key, 0)
    }
    this.isVague ||= emptyReturns(device) > emptyBefore
    for (const key of [...unseen, ...unseenFigures(device)]) this.open.add(key)
    // what others had moved before a count belongs to it: `stockCounts.test.ts` adds that up
    for (const { uid } of countedProducts(device)) this.open.add(`products/${uid}/stockQuantity`)
    for (const key of before.keys()) if (!after.has(key)) this.open.add(key)
    return result
  }
}
