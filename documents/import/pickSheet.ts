import { errorText } from '#core/formats/texts.ts'
import { pickFile } from '#kit/files/pickFile.ts'
import { notice } from '#kit/overlays/notice.ts'
import { runInWorker } from '../background/runInWorker.ts'
import type { FileRows } from './parseCsvRows.ts'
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
  file: FileRows,
  source: SheetSource<Field>,
  chosen: ChosenColumns<Field> = {},
): PickedSheet<Field> | undefined {
  const rows = sheetRows(file.rows, source, chosen)
  return (
    rows && {
      fileName,
      rows,
      unread: [...unreadParts(file.rows, source, chosen), ...file.otherSheets.map((name) => `sheet ${name}`)],
      shown: shownColumns(file.rows, source, chosen),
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
  // a worker takes no functions
  const { failure, ...columns } = source
  const fail = (reason: string, preface = 'File nahi parh saka: ') =>
    void notice(failure?.(reason) ?? preface + reason, true)
  const open = () => new Worker(new URL('./sheet.worker.ts', import.meta.url), { type: 'module' })
  const input = { file: picked, columns }
  const json = await runInWorker('File parh rahe hain', open, input).catch((error) => fail(errorText(error)))
  if (!json) return undefined
  const file: FileRows = JSON.parse(new TextDecoder().decode(json))
  const sheet = readSheet(picked.name, file, source)
  if (file.rows.length < 2 || sheet?.rows.length === 0) return fail('khali file')
  return sheet ?? fail(source.noColumn, '')
}
