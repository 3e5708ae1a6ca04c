export interface Order {
  column: number
  falling: boolean
}

// One collator for all: making one costs more than sorting a few hundred rows with it.
const collator = new Intl.Collator('en', { numeric: true, sensitivity: 'base' })

/** The rows in the order of what `by` gives for each; equal ones stay as they stood. */
export function sortRows<Row>(
  rows: readonly Row[],
  by: ((row: Row) => string | number) | undefined,
  falling = false,
): readonly Row[] {
  if (!by) return rows
  const direction = falling ? -1 : 1
  return rows
    .map((row) => ({ row, value: by(row) }))
    .sort((a, b) => direction * compare(a.value, b.value))
    .map((entry) => entry.row)
}

function compare(a: string | number, b: string | number): number {
  return typeof a === 'number' && typeof b === 'number' ? a - b : collator.compare(String(a), String(b))
}
