import { errorText } from '#core/formats/texts.ts'
import { pickFile } from '#kit/files/pickFile.ts'
import { notice } from '#kit/overlays/notice.ts'
import { runInWorker } from '../background/runInWorker.ts'
import type { FileRow } from './parseCsvRows.ts'
import { type SheetColumns, type SheetRow, sheetRows, unreadParts } from './sheetRows.ts'

export interface SheetSource<Field extends string> extends SheetColumns<Field> {
  /** the reason given when a required column is missing */
  noColumn: string
  /** makes the error notice of a reason; without it only a file that cannot be read gets a preface */
  failure?: (reason: string) => string
}

export interface PickedSheet<Field extends string> {
  fileName: string
  rows: SheetRow<Field>[]
  /** the columns and rows of the file that an import does not take */
  unread: string[]
}

/** Lets the user choose a spreadsheet and reads it. Undefined when he chose none, or was told why it is of no use. */
export async function pickSheet<Field extends string>(
  source: SheetSource<Field>,
): Promise<PickedSheet<Field> | undefined> {
  const file = await pickFile('.xlsx,.csv,.txt')
  if (!file) return undefined
  const fail = (reason: string, preface = 'File nahi parh saka: ') =>
    void notice(source.failure?.(reason) ?? preface + reason, true)
  const open = () => new Worker(new URL('./sheet.worker.ts', import.meta.url), { type: 'module' })
  const json = await runInWorker('File parh rahe hain', open, file).catch((error) => fail(errorText(error)))
  if (!json) return undefined
  const fileRows: FileRow[] = JSON.parse(new TextDecoder().decode(json))
  const rows = sheetRows(fileRows, source)
  if (fileRows.length < 2 || rows?.length === 0) return fail('khali file')
  return rows ? { fileName: file.name, rows, unread: unreadParts(fileRows, source) } : fail(source.noColumn, '')
}
