/*
 * Runs buildWorkbook inside a worker and answers with the bare buffer of the file.
 */
import { serveWork } from '../background/serveWork.ts'
import { buildWorkbook } from './buildWorkbook.ts'
import type { WorksheetSpec } from './writeWorksheetXml.ts'

serveWork<{ sheets: readonly WorksheetSpec[]; shopName: string }>(
  ({ sheets, shopName }, progress) => buildWorkbook(sheets, shopName, progress).buffer,
)
