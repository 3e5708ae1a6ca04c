/*
 * Times plain SQL on a database file, as a measure for the program's own figures. It reads five
 * whole tables once, then writes 21 sales, each in a transaction of its own, so that the commit
 * counts too. The reading goes first, so the rows written here do not enlarge it.
 */
import { openNodeSqlite } from '#core/database/files/nodeFiles.ts'
import { inTransaction } from '#core/database/files/sqlite.ts'

/** What SQLite alone needs for the same rows, so that one sees what the program adds. It adds sales to the file. */
export function bareSqlite(file: string): { readAll: number; sale: number } {
  const database = openNodeSqlite(file)
  const timed = (work: () => void) => {
    const start = performance.now()
    work()
    return performance.now() - start
  }
  const tables = ['products', 'customers', 'docs', 'sales', 'sale_items']
  const readAll = timed(() => {
    for (const table of tables) database.all(`SELECT * FROM ${table}`)
  })
  const sales = Array.from({ length: 21 }, (_, place) =>
    timed(() =>
      inTransaction(database, () => {
        database.all('INSERT INTO sales (billNumber, uid) VALUES (?, ?)', `S-${place}`, `bare-${place}`)
        for (let line = 1; line <= 8; line++) {
          database.all(
            'INSERT INTO sale_items (saleId, productId, uid) VALUES (?, ?, ?)',
            place,
            line,
            `bare-${place}-${line}`,
          )
          database.all('UPDATE products SET stockQuantity = stockQuantity - 1 WHERE id = ?', line)
          database.all('INSERT INTO stock_transactions (productId, quantityChanged) VALUES (?, -1)', line)
        }
        database.all("INSERT INTO pending_sync (opType, refUid) VALUES ('SALE', ?)", `bare-${place}`)
      }),
    ),
  )
  database.close()
  // The median: ten of the 21 times lie on either side of index 10, so one slow commit hardly
  // moves it. Without the comparator, sort would order the numbers as text.
  return { readAll, sale: sales.sort((a, b) => a - b)[10] }
}
