/*
 * Turns a file into rows and answers with them as UTF-8 encoded JSON.
 */
import { serveWork } from '../background/serveWork.ts'
import { readFileRows } from './readFileRows.ts'

serveWork<File>(async (file) => {
  const rows = readFileRows(file.name, new Uint8Array(await file.arrayBuffer()))
  return new TextEncoder().encode(JSON.stringify(rows)).buffer
})
