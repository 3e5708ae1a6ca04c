export function sumOf<Row>(rows: Iterable<Row>, amountOf: (row: Row) => number): number {
  let sum = 0
  for (const row of rows) sum += amountOf(row)
  return sum
}
