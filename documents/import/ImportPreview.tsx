import { type ReactNode, useMemo, useState } from 'react'
import { Button } from '#kit/buttons/Button.tsx'
import { Chips } from '#kit/buttons/Chips.tsx'
import { ListRow } from '#kit/data/ListRow.tsx'
import { VirtualList } from '#kit/data/VirtualList.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { openSheet } from '#kit/overlays/openSheet.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'

/** What an import has made of a row of the file. */
export interface ImportedRow {
  /** its number in the file */
  line: number
  /** why the row is left out */
  problem?: string
  /** the row is imported, but the user should know this, such as that a cell could not be read */
  warning?: string
}

export interface PreviewProps<Row> {
  rows: readonly Row[]
  /** asked only for the rows in sight */
  describe: (row: Row) => { title: string; detail?: string; end?: ReactNode }
}

export const goodRows = <Row extends ImportedRow>(rows: readonly Row[]): Row[] => rows.filter((row) => !row.problem)

/** All rows of a file as they will be imported, and a filter for those that need a look. */
export function ImportPreview<Row extends ImportedRow>({ rows, describe }: PreviewProps<Row>) {
  const [onlyFlagged, setOnlyFlagged] = useState(false)
  const flagged = useMemo(() => rows.filter((row) => row.problem || row.warning), [rows])
  const choices = [
    { value: false, label: 'Sab', count: rows.length },
    { value: true, label: 'Masle wali', count: flagged.length },
  ]
  return (
    <Stack>
      {flagged.length > 0 && <Chips label="Rows" choices={choices} value={onlyFlagged} onChange={setOnlyFlagged} />}
      <VirtualList
        label="File ki rows"
        rows={onlyFlagged && flagged.length > 0 ? flagged : rows}
        rowKey={(row) => row.line}
        rowHeight={56}
      >
        {(row) => <PreviewRow row={row} {...describe(row)} />}
      </VirtualList>
    </Stack>
  )
}

function PreviewRow(props: { row: ImportedRow; title: string; detail?: string; end?: ReactNode }) {
  const { row, title, detail, end } = props
  const remark = row.problem || row.warning
  const tone = row.problem ? 'danger' : row.warning ? 'warning' : 'success'
  return (
    <ListRow height={remark ? 72 : 56}>
      <IconBadge icon={row.problem ? 'failed' : row.warning ? 'warning' : 'check'} tone={tone} size={30} />
      <Stack gap={0} grow>
        <TwoLineText title={title || '—'} sub={detail} />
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

/** Asks "Import?" over the preview, for imports without a page of their own. */
export async function confirmImport<Row extends ImportedRow>(
  question: PreviewProps<Row> & { text: string },
): Promise<boolean> {
  const answer = await openSheet<boolean>({
    title: 'Import?',
    subtitle: question.text,
    width: 620,
    content: () => <ImportPreview rows={question.rows} describe={question.describe} />,
    foot: (close) => (
      <>
        <Button kind="quiet" label="Cancel" onPress={() => close(false)} />
        <Button kind="primary" label="Import" autoFocus onPress={() => close(true)} />
      </>
    ),
  })
  return answer === true
}
