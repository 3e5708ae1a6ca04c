import { serveWork } from '../background/serveWork.ts'
import { readFileRows } from './readFileRows.ts'
import type { SheetColumns } from './sheetRows.ts'

serveWork<{ file: File; columns: SheetColumns<string> }>(async ({ file, columns }) => {
  const rows = readFileRows(file.name, new Uint8Array(await file.arrayBuffer()), columns)
  return new TextEncoder().encode(JSON.stringify(rows)).buffer
})
