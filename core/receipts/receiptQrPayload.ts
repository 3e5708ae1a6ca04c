import { formatDate } from '../formats/dates.ts'

/**
 * The text of a receipt's QR code: the document's kind and its fields between bars. Texts stand as they are, numbers
 * as whole rupees, dates as `yyyyMMdd`.
 */
export function receiptQrPayload(kind: string, ...fields: (string | number | Date)[]): string {
  return ['TALLIVO', kind, ...fields.map(fieldText)].join('|')
}

/** What a search looks for when a paper's QR code is scanned into it: the number on the paper. Any other text as it is. */
export const numberOnPaper = (scanned: string): string =>
  /^(?:QDBILL|TALLIVO\|(?:(?:MOB|ZV)\|[^|]*|HW\|CH|[^|]*))\|([^|]+)/i.exec(scanned)?.[1] ?? scanned

function fieldText(field: string | number | Date): string {
  if (typeof field === 'string') return field
  if (field instanceof Date) return formatDate(field.getTime(), 'yyyyMMdd')
  return String(Math.sign(field) * Math.round(Math.abs(field)) || 0)
}
