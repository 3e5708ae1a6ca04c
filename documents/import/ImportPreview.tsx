import { type ReactNode, useMemo, useState } from 'react'
import { Button } from '#kit/buttons/Button.tsx'
import { Checkbox } from '#kit/buttons/Checkbox.tsx'
import { Chips } from '#kit/buttons/Chips.tsx'
import { Cell, ListRow } from '#kit/data/ListRow.tsx'
import { VirtualList } from '#kit/data/VirtualList.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { warn } from '#kit/overlays/notice.ts'
import { openSheet } from '#kit/overlays/openSheet.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import type { PickedSheet } from './pickSheet.ts'
import type { SheetRow } from './sheetRows.ts'

/** What an import has made of a row of the file. */
export interface ImportedRow {
  /** its number in the file */
  line: number
  /** why the row is left out */
  problem?: string
  /** the row is imported, but the user should know this, such as that a cell could not be read */
  warning?: string
  /** the user does not want this row */
  isLeftOut?: boolean
}

/** asked only for the rows in sight */
export type DescribeRow<Row> = (row: Row) => { title: string; detail?: string; end?: ReactNode }

interface PreviewProps<Field extends string, Row> {
  sheet: PickedSheet<Field>
  rows: readonly Row[]
  describe: DescribeRow<Row>
  /** the same file, read from other columns */
  onSheet: (sheet: PickedSheet<Field>) => void
  /** takes a row out of the import, or in again */
  onToggle: (row: Row) => void
}

export const goodRows = <Row extends ImportedRow>(rows: readonly Row[]): Row[] =>
  rows.filter((row) => !row.problem && !row.isLeftOut)

type SheetRows<Field extends string> = Pick<PickedSheet<Field>, 'rows'>

/** The rows that seem to be headings within a list, or goods of which only the name is known. A list of names has none. */
function headingsIn<Field extends string>({ rows }: SheetRows<Field>): Set<number> {
  const bare = rows.filter(({ isBare }) => isBare).map(({ line }) => line)
  return new Set(bare.length > rows.length / 2 ? [] : bare)
}

/** The rows of a sheet. Its headings are left out, unless the user wants them. */
export function readRows<Field extends string, Row extends ImportedRow>(
  sheet: SheetRows<Field>,
  read: (rows: SheetRow<Field>[]) => Row[],
): Row[] {
  const headings = headingsIn(sheet)
  return read(sheet.rows).map((row) => (headings.has(row.line) && !row.problem ? { ...row, isLeftOut: true } : row))
}

/** The rows that need a look. */
export function flaggedRows<Field extends string, Row extends ImportedRow>(
  sheet: SheetRows<Field>,
  rows: readonly Row[],
): Row[] {
  const headings = headingsIn(sheet)
  return rows.filter((row) => row.problem || row.warning || headings.has(row.line))
}

/** The rows after one was left out or taken in again. The others are read anew, since two rows can be in each other's way. */
export function withToggled<Field extends string, Row extends ImportedRow>(
  rows: readonly Row[],
  { line }: Row,
  sheet: PickedSheet<Field>,
  read: (rows: SheetRow<Field>[]) => Row[],
): Row[] {
  const toggled = rows.map((row) => (row.line === line ? { ...row, isLeftOut: !row.isLeftOut } : row))
  const leftOut = new Set(toggled.flatMap((row) => (row.isLeftOut ? row.line : [])))
  const taken = read(sheet.rows.filter((row) => !leftOut.has(row.line)))
  const byLine = new Map(taken.map((row) => [row.line, row]))
  return toggled.map((row) => byLine.get(row.line) ?? row)
}

/** True, and the user is told, while he has not said which of two columns is meant: the goods would come without that figure. */
export function lacksColumn<Field extends string>({ shown }: PickedSheet<Field>): boolean {
  const open = shown.fields.find(({ isOpen }) => isOpen)
  if (open) warn(`${open.label}: kaun sa column?`)
  return !!open
}

/** All rows of a file as they will be imported, and a filter for those that need a look. */
export function ImportPreview<Field extends string, Row extends ImportedRow>(props: PreviewProps<Field, Row>) {
  const { sheet, rows, describe, onToggle } = props
  const [onlyFlagged, setOnlyFlagged] = useState(false)
  const flagged = useMemo(() => flaggedRows(sheet, rows), [sheet, rows])
  const choices = [
    { value: false, label: 'Sab', count: rows.length },
    { value: true, label: 'Masle wali', count: flagged.length },
  ]
  return (
    <Stack>
      <Columns sheet={sheet} onSheet={props.onSheet} />
      {sheet.unread.length > 0 && <InfoBox>Is file se ye nahi liya jata: {sheet.unread.join(', ')}</InfoBox>}
      {flagged.length > 0 && <Chips label="Rows" choices={choices} value={onlyFlagged} onChange={setOnlyFlagged} />}
      <VirtualList
        label="File ki rows"
        rows={onlyFlagged && flagged.length > 0 ? flagged : rows}
        rowKey={(row) => row.line}
        rowHeight={56}
      >
        {(row) => <PreviewRow row={row} {...describe(row)} onToggle={() => onToggle(row)} />}
      </VirtualList>
    </Stack>
  )
}

/** Which column became which figure, with its first cell. Where two could be meant, none is chosen. */
function Columns<Field extends string>({ sheet, onSheet }: Pick<PreviewProps<Field, never>, 'sheet' | 'onSheet'>) {
  const { fields, columns } = sheet.shown
  const choices = columns.map(({ place, name, example }) => ({ value: place, label: `${name}: ${example}` }))
  return (
    <Grid columns={[1, 2]}>
      {fields.map(({ field, label, place, isOpen }) => (
        <Dropdown
          key={field}
          label={label}
          size="small"
          choices={[{ value: -1, label: 'Koi column nahi' }, ...choices]}
          mayBeEmpty
          value={isOpen ? undefined : (place ?? -1)}
          error={isOpen ? 'Kaun sa column?' : undefined}
          onChange={(chosen = -1) => onSheet(sheet.withColumn(field, chosen))}
        />
      ))}
    </Grid>
  )
}

interface PreviewRowProps extends ReturnType<DescribeRow<unknown>> {
  row: ImportedRow
  onToggle: () => void
}

function PreviewRow({ row, title, detail, end, onToggle }: PreviewRowProps) {
  const remark = row.isLeftOut ? 'import nahi hogi' : row.problem || row.warning
  const tone = row.isLeftOut ? 'muted' : row.problem ? 'danger' : 'warning'
  return (
    <ListRow height={remark ? 72 : 56}>
      <Cell width={30} align="start">
        {row.problem && !row.isLeftOut ? (
          <IconBadge icon="failed" tone="danger" size={30} />
        ) : (
          <Checkbox label={`Row ${row.line} import karein`} hideLabel checked={!row.isLeftOut} onChange={onToggle} />
        )}
      </Cell>
      <Stack gap={0} grow>
        <TwoLineText title={title || '—'} sub={detail} wrapsSub />
        {remark && (
          <Text size="label" tone={tone}>
            Row {row.line}: {remark}
          </Text>
        )}
      </Stack>
      {end && <Text size="lineTotal">{end}</Text>}
    </ListRow>
  )
}

interface Question<Field extends string, Row> {
  sheet: PickedSheet<Field>
  read: (rows: SheetRow<Field>[]) => Row[]
  describe: DescribeRow<Row>
  /** what will be imported */
  text: (rows: readonly Row[]) => string
}

/** Asks "Import?" over the preview, for imports without a page of their own. Returns the rows to import. */
export async function confirmImport<Field extends string, Row extends ImportedRow>(
  question: Question<Field, Row>,
): Promise<Row[] | undefined> {
  let file: ReadFile<Field, Row> = { sheet: question.sheet, rows: readRows(question.sheet, question.read) }
  const isWanted = await openSheet<boolean>({
    title: 'Import?',
    width: 620,
    content: () => <OpenPreview {...question} first={file} onChange={(changed) => (file = changed)} />,
    foot: (close) => (
      <>
        <Button kind="quiet" label="Cancel" onPress={() => close(false)} />
        <Button kind="primary" label="Import" autoFocus onPress={() => lacksColumn(file.sheet) || close(true)} />
      </>
    ),
  })
  return isWanted ? goodRows(file.rows) : undefined
}

interface ReadFile<Field extends string, Row> {
  sheet: PickedSheet<Field>
  rows: Row[]
}

interface OpenPreviewProps<Field extends string, Row> extends Question<Field, Row> {
  first: ReadFile<Field, Row>
  onChange: (file: ReadFile<Field, Row>) => void
}

function OpenPreview<Field extends string, Row extends ImportedRow>(props: OpenPreviewProps<Field, Row>) {
  const { read, describe, text, onChange } = props
  const [{ sheet, rows }, setFile] = useState(props.first)
  const change = (sheet: PickedSheet<Field>, rows: Row[]) => {
    setFile({ sheet, rows })
    onChange({ sheet, rows })
  }
  return (
    <Stack>
      <Text tone="muted">{text(goodRows(rows))}</Text>
      <ImportPreview
        sheet={sheet}
        rows={rows}
        describe={describe}
        onSheet={(sheet) => change(sheet, readRows(sheet, read))}
        onToggle={(row) => change(sheet, withToggled(rows, row, sheet, read))}
      />
    </Stack>
  )
}
