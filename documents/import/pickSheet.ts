import { errorText } from '#core/formats/texts.ts'
import { pickFile } from '#kit/files/pickFile.ts'
import { notice } from '#kit/overlays/notice.ts'
import { runInWorker } from '../background/runInWorker.ts'
import type { FileRow } from './parseCsvRows.ts'
import {
  type ChosenColumns,
  type SheetColumns,
  type SheetRow,
  sheetRows,
  shownColumns,
  unreadParts,
} from './sheetRows.ts'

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
  /** from which columns the rates and the like are read */
  shown: ReturnType<typeof shownColumns<Field>>
  /** The same file, with a field read from this column; -1: from none. */
  withColumn(field: Field, place: number): PickedSheet<Field>
}

function readSheet<Field extends string>(
  fileName: string,
  file: readonly FileRow[],
  source: SheetSource<Field>,
  chosen: ChosenColumns<Field> = {},
): PickedSheet<Field> | undefined {
  const rows = sheetRows(file, source, chosen)
  return (
    rows && {
      fileName,
      rows,
      unread: unreadParts(file, source, chosen),
      shown: shownColumns(file, source, chosen),
      withColumn: (field, place) => readSheet(fileName, file, source, { ...chosen, [field]: place })!,
    }
  )
}

/** Lets the user choose a spreadsheet and reads it. Undefined when he chose none, or was told why it is of no use. */
export async function pickSheet<Field extends string>(
  source: SheetSource<Field>,
): Promise<PickedSheet<Field> | undefined> {
  const picked = await pickFile('.xlsx,.csv,.txt')
  if (!picked) return undefined
  const fail = (reason: string, preface = 'File nahi parh saka: ') =>
    void notice(source.failure?.(reason) ?? preface + reason, true)
  const open = () => new Worker(new URL('./sheet.worker.ts', import.meta.url), { type: 'module' })
  const json = await runInWorker('File parh rahe hain', open, picked).catch((error) => fail(errorText(error)))
  if (!json) return undefined
  const file: FileRow[] = JSON.parse(new TextDecoder().decode(json))
  const sheet = readSheet(picked.name, file, source)
  if (file.length < 2 || sheet?.rows.length === 0) return fail('khali file')
  return sheet ?? fail(source.noColumn, '')
}
