import { saveFile } from '#documents/files/saveFile.ts'
import { csvCell } from '#documents/reports/reportFormats.ts'
import { openWhatsApp } from '#kit/files/openOutside.ts'
import { todayText } from '../access/dates.ts'

type Row = readonly (string | number)[]

/** Sums leave floating-point noise in the last places. Of a phone or ticket number a spreadsheet would cut digits. */
function cellText(cell: string | number): string {
  if (typeof cell === 'number') return String(Number(cell.toFixed(6)))
  return /^(0\d+|\d{12,})$/.test(cell) ? `"=""${cell}"""` : csvCell(cell)
}

/** Saves rows for a spreadsheet as "<name>_<today>.csv", with the mark by which such programs know UTF-8. */
export function exportTourCsv(name: string, headers: readonly string[], rows: readonly Row[]): boolean {
  const lines = [headers, ...rows].map((row) => `${row.map(cellText).join(',')}\n`)
  return saveFile(new Blob(['\ufeff', ...lines]), 'text/csv', `${name}_${todayText()}.csv`, `Caravo — ${name}`)
}

/** Opens a chat with the message written. Ten digits stay as they are: many of an agency's numbers are foreign. */
export const openTourWhatsApp = (text: string, phone = ''): boolean => openWhatsApp(phone, text, { mayChoose: true })

/** A name as part of a file's name: letters and digits, with "_" for all that stands between. */
export const stemOf = (name: string): string => name.replace(/[^\p{L}\p{M}\p{N}]+/gu, '_')
