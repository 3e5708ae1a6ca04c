/*
 * Lets the user choose a spreadsheet, previews what its rows would do, and passes the good ones to
 * the caller's `store`. One state object holds the sheet and the rows read from it; choosing a
 * file, changing a column, toggling a row and finishing a run each replace it. The figures, the
 * preview and the import button appear only while it is set. The file card stays in view
 * throughout and also offers the template.
 */
import { type ReactNode, useMemo, useState } from 'react'
import { dayKey } from '#core/formats/dates.ts'
import type { BulkRun } from '#core/shop/inSlices.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Page, type PageAction } from '#kit/frame/Page.tsx'
import { usePage } from '#kit/frame/PageStack.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { inform, warn } from '#kit/overlays/notice.ts'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import type { Tone } from '#kit/theme/styling.ts'
import { Text } from '#kit/typography/Text.tsx'
import { withBulkProgress } from '../background/withProgress.tsx'
import { attempt } from '../reports/exportReport.ts'
import { saveWorkbook } from '../workbook/saveWorkbook.ts'
import {
  type DescribeRow,
  goodRows,
  type ImportedRow,
  ImportPreview,
  lacksColumn,
  readRows,
  withToggled,
} from './ImportPreview.tsx'
import { type PickedSheet, pickSheet, type SheetSource } from './pickSheet.ts'
import type { SheetRow } from './sheetRows.ts'

/**
 * `Field` names the columns that can be read, `Row` what `read` makes of them. The same `Row` then
 * goes through `describe`, `figures` and `store`.
 */
interface Props<Field extends string, Row> {
  title: string
  /** what the file must look like, a sentence each */
  instructions: readonly string[]
  /** a sample file to fill in; its name gets the date */
  template: { name: string; headers: string[]; rows: string[][] }
  source: SheetSource<Field>
  /**
   * Runs again on the sheet's rows whenever the user changes a column, so it should only derive
   * rows and store nothing.
   */
  read: (rows: SheetRow<Field>[]) => Row[]
  describe: DescribeRow<Row>
  /** what the import will do */
  figures: (rows: readonly Row[]) => { label: string; value: number; tone?: Tone }[]
  /** Stores the rows without a problem. Rows that it returns as `failed`, with their problem, stay on the page. */
  store: (rows: Row[], run: BulkRun, skipped: number) => Promise<{ notice: string; failed?: Row[] }>
  actions?: readonly PageAction[]
  /** options of the import, shown once a file is read */
  children?: ReactNode
}

/** The page of a spreadsheet import: choose a file, see what it will do, import. Nothing is stored before that. */
export function ImportScreen<Field extends string, Row extends ImportedRow>(props: Props<Field, Row>) {
  const { title, source, read, describe, figures, store } = props
  const { close } = usePage()
  // Sheet and rows are kept together because the rows derive from the sheet's columns; set apart,
  // they could disagree.
  const [file, setFile] = useState<{ sheet: PickedSheet<Field>; rows: Row[] }>()
  // Recomputed only when `file` is a new object, so its rows must be replaced, not changed in
  // place. The button's count and `store` both use this list.
  const good = useMemo(() => goodRows(file?.rows ?? []), [file])

  async function choose() {
    const sheet = await pickSheet(source)
    // No sheet means that the user cancelled or that `pickSheet` has already told him the reason.
    // A file chosen earlier stays on the page.
    if (!sheet) return
    const rows = readRows(sheet, read)
    // A file without usable rows also clears the one shown before, which brings the instructions
    // back.
    if (rows.length === 0) warn(source.noColumn)
    setFile(rows.length > 0 ? { sheet, rows } : undefined)
  }

  async function runImport() {
    if (file && lacksColumn(file.sheet)) return
    // `store` also learns how many rows are left out: of 10 rows with 8 good ones, `skipped` is 2.
    // The signal is looked at after `store` has finished, so a stop during the run is noticed.
    const {
      notice,
      failed = [],
      stopped,
    } = await withBulkProgress(title, async (run) => ({
      ...(await store(good, run, (file?.rows.length ?? 0) - good.length)),
      stopped: run.signal?.aborted,
    }))
    // Only the failed rows stay, so rows already stored cannot be sent again by a second press. If
    // 2 of 8 fail, the page goes on with those 2; if none fail, the file is cleared, even after a
    // stop.
    setFile(file && failed.length > 0 ? { ...file, rows: failed } : undefined)
    // Failures are reported before a stop, and either one leaves the page open. Only a run with
    // neither closes it.
    if (failed.length > 0) return warn(`${notice} • ${failed.length} save nahi hue`)
    if (stopped) return warn(`Import rok diya: ${notice}`)
    close()
    inform(notice)
  }

  const importAction = { label: `Import (${good.length})`, icon: 'upload', disabled: good.length === 0 } as const
  return (
    <Page title={title} actions={props.actions} floating={file && { ...importAction, run: runImport }}>
      <Stack gap={16}>
        <FileCard {...props} fileName={file?.sheet.fileName} onChoose={choose} />
        {file && (
          <>
            <Grid columns={[3, 3]}>
              {figures(file.rows).map(({ label, value, tone }) => (
                <StatTile key={label} label={label} value={value} valueTone={tone} />
              ))}
            </Grid>
            {props.children}
            <SectionCard title="File mein kya hai">
              <ImportPreview
                sheet={file.sheet}
                rows={file.rows}
                describe={describe}
                onSheet={(sheet) => setFile({ sheet, rows: readRows(sheet, read) })}
                onToggle={(row) => setFile({ ...file, rows: withToggled(file.rows, row, file.sheet, read) })}
              />
            </SectionCard>
          </>
        )}
      </Stack>
    </Page>
  )
}

/**
 * The two picked props do not depend on the type parameters of `Props`, so the card needs none of
 * its own.
 */
interface FileCardProps extends Pick<Props<string, unknown>, 'instructions' | 'template'> {
  /**
   * Undefined until a file is read. Once set, it hides the instructions and makes the choose
   * button a plain one that offers another file.
   */
  fileName: string | undefined
  onChoose: () => Promise<void>
}

function FileCard({ instructions, template, fileName, onChoose }: FileCardProps) {
  const shop = useShopController()
  // a spreadsheet program that saves a CSV file cuts off the digits of barcodes and IMEIs
  const saveTemplate = () => {
    const { name, headers: header, rows } = template
    // The day is taken when the button is pressed, so a page left open overnight still gives the
    // right date.
    const file = `${name}_${dayKey(Date.now())}.xlsx`
    return attempt(() => saveWorkbook(shop, [{ name: 'Template', header, rows }], file, name))
  }
  return (
    <SectionCard title="Excel ya CSV file" icon="excel" head="tile">
      <Stack gap={8}>
        {!fileName &&
          instructions.map((line) => (
            <Text key={line} tone="muted">
              {line}
            </Text>
          ))}
        <Stack row wrap gap={8}>
          <Button
            kind={fileName ? 'plain' : 'primary'}
            icon="excel"
            label={fileName ? `Doosri file: ${fileName}` : 'File chunein (.xlsx / .csv)'}
            autoFocus
            onPress={onChoose}
          />
          <Button icon="download" label="Template download karein" onPress={saveTemplate} />
        </Stack>
      </Stack>
    </SectionCard>
  )
}
