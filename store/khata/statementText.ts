/*
 * Lays out a khata statement as lines of fixed width: shop and title, details, movements, then the
 * totals, with rules between them.
 */
import { type ReceiptData, totalText } from '../../core/receipts/receipt.ts'
import { centred, pairLine, slipPaper } from '../../documents/print/slipText.ts'

/** A khata's statement as plain text, for printers that cannot print pictures. */
export function statementText(statement: ReceiptData, paper: string): string {
  const { columns } = slipPaper(paper)
  const rule = '-'.repeat(columns)
  const pair = (label: string, value: string) => pairLine(label, value, columns)
  // A movement takes two lines: date and title, then amount and balance. A debit of 500 gives
  // `+500`, otherwise a credit of 200 gives `-200`; with neither, the balance stands alone.
  const lines = [
    centred(statement.shopName, columns),
    centred(`${statement.title} - ${statement.subtitle}`, columns),
    rule,
    ...statement.metaRows.map(([label, value]) => pair(label, value)),
    rule,
    ...statement.tableRows.flatMap(([date, title, debit, credit, balance]) => [
      `${date} ${title}`.trim(),
      pair(debit ? `  +${debit}` : credit ? `  -${credit}` : '', balance),
    ]),
    rule,
    ...statement.summaryRows.map(([label, value]) => pair(label, value)),
    pair(statement.totalLabel, totalText(statement)),
    rule,
  ]
  return `${lines.join('\n')}\n`
}
