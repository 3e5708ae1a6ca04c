import { type FileRow, parseCsvRows } from './parseCsvRows.ts'
import { readXlsxRows, TooManyCells } from './readXlsxRows.ts'

const beginsWith = (bytes: Uint8Array, ...start: number[]) => start.every((byte, at) => bytes[at] === byte)

/** The rows of separated text or of a workbook. For any other file it throws an error that tells the user why. */
export function readFileRows(name: string, bytes: Uint8Array): FileRow[] {
  if (beginsWith(bytes, 0xd0, 0xcf, 0x11, 0xe0)) {
    throw new Error('ye purani (.xls) ya password wali file hai. Ise .xlsx ya .csv mein save karein')
  }
  if (/\.xlsx$/i.test(name) || beginsWith(bytes, 0x50, 0x4b, 3, 4)) {
    try {
      return readXlsxRows(bytes)
    } catch (cause) {
      if (cause instanceof TooManyCells) throw cause
      throw new Error('ye file kharab hai ya Excel (.xlsx) file nahi', { cause })
    }
  }
  const text = textOf(bytes)
  if (text.includes('\0') || text.startsWith('%PDF')) throw new Error('ye Excel (.xlsx) ya .csv file nahi')
  return parseCsvRows(text)
}

/** Spreadsheet programs save "Unicode text" as UTF-16, and old programs in the code page of Urdu, which has é and ½ as well. */
function textOf(bytes: Uint8Array): string {
  if (beginsWith(bytes, 0xff, 0xfe)) return new TextDecoder('utf-16le').decode(bytes)
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes)
  } catch {
    return new TextDecoder('windows-1256').decode(bytes)
  }
}
