export function sumOf<Row>(rows: Iterable<Row>, amountOf: (row: Row) => number): number {
  let sum = 0
  for (const row of rows) sum += amountOf(row)
  return sum
}

/** The sum of the amounts under each key. */
export function sumsBy(entries: Iterable<readonly [key: string, amount: number]>): Record<string, number> {
  const sums: Record<string, number> = {}
  for (const [key, amount] of entries) sums[key] = (sums[key] ?? 0) + amount
  return sums
}
