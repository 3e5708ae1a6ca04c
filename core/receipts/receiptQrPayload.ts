import { formatDate } from '../formats/dates.ts'

/**
 * The text of a receipt's QR code: the document's kind and its fields between bars. Texts stand as they are, numbers
 * as whole rupees, dates as `yyyyMMdd`.
 */
export function receiptQrPayload(kind: string, ...fields: (string | number | Date)[]): string {
  return ['TALLIVO', kind, ...fields.map(fieldText)].join('|')
}

function fieldText(field: string | number | Date): string {
  if (typeof field === 'string') return field
  if (field instanceof Date) return formatDate(field.getTime(), 'yyyyMMdd')
  return String(Math.sign(field) * Math.round(Math.abs(field)) || 0)
}
