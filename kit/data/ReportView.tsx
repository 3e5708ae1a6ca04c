import { useMemo } from 'react'
import { say } from '#core/formats/say.ts'
import { ProgressBar } from '../charts/ProgressBar.tsx'
import { Grid } from '../layout/Grid.tsx'
import { StatTile } from '../surfaces/StatTile.tsx'
import { SectionTitle } from '../typography/SectionTitle.tsx'
import { Text } from '../typography/Text.tsx'
import { type Column, DataTable } from './DataTable.tsx'
import { RecordCard } from './RecordCard.tsx'
import {
  cellText,
  cellValue,
  columnShares,
  isRightAligned,
  type Report,
  type ReportCell,
  type ReportRow,
  type ReportSection,
} from './report.ts'

export interface ReportViewProps {
  /** undefined while it is being computed */
  report: Report | undefined
  empty?: string
  /** gets the row itself, as it stands in its section */
  onOpen?: (row: ReportRow, section: ReportSection) => void
  /** the only table scrolls by itself, in the height it is given */
  fill?: boolean
  /** a text in capitals is bold, as a heading within the table, and an amount below 0 red */
  marked?: boolean
}

const waiting: ReportSection = { headers: [''], rows: [] }

/** A report on the screen: its summary as tiles, then its tables, which sort by any column. Stands in a column with gaps. */
export function ReportView({ report, ...table }: ReportViewProps) {
  if (!report) return <SectionTable {...table} section={waiting} label="" />
  const { title, sections, summary = [] } = report
  return (
    <>
      {summary.length > 0 && (
        <Grid columns={[summary.length === 3 ? 3 : 2, Math.min(6, Math.max(3, summary.length))]} gap={8}>
          {summary.map(([label, value]) => (
            <StatTile key={label} label={label} value={value} />
          ))}
        </Grid>
      )}
      {sections.map((section, index) => (
        // another report starts unsorted
        <SectionTable key={`${title} ${index}`} {...table} section={section} label={section.title || title} />
      ))}
    </>
  )
}

interface SectionProps extends Omit<ReportViewProps, 'report'> {
  section: ReportSection
  label: string
}

function SectionTable({
  section,
  label,
  empty = say('Nothing in this period', 'Is period mein kuch nahi'),
  onOpen,
  fill,
  marked,
}: SectionProps) {
  const columns = useMemo(() => columnsOf(section, marked), [section, marked])
  return (
    <>
      {section.title && <SectionTitle>{section.title}</SectionTitle>}
      <DataTable
        surface
        totalCard={section.total && <RowCard section={section} row={section.total} />}
        columns={columns}
        rows={section === waiting ? undefined : section.rows}
        rowKey={(_, index) => index}
        empty={empty}
        card={(row) => <RowCard section={section} row={row} />}
        onOpen={onOpen && ((row) => onOpen(row, section))}
        fill={fill}
        dense={columns.length > 8}
        label={label}
      />
    </>
  )
}

function columnsOf(section: ReportSection, marked?: boolean): Column<ReportRow>[] {
  const { headers, total } = section
  const shares = columnShares(section)
  return headers.map((label, column) => ({
    label,
    align: isRightAligned(section, column) ? 'right' : undefined,
    // a table counts an ordinary column as 1
    flex: shares[column] / 8,
    cell: (row) => {
      const text = cellText(section, row, column)
      if (column === section.bars) return <ProgressBar part={Number.parseFloat(text) / 100} label={text} />
      return marked ? markedText(text) : text
    },
    sortBy: (row) => sortKey(cellValue(section, row, column)),
    total: total && cellText(section, total, column),
  }))
}

function markedText(text: string) {
  if (/^[A-Z /()&]{5,}$/.test(text)) return <strong>{text}</strong>
  const tone = /^-./.test(text) ? 'danger' : undefined
  return (
    <Text as="span" tone={tone}>
      {text}
    </Text>
  )
}

/** A date sorts by its year, month, day and time, whichever way the kind writes it: "26/12/2026" or "26 Dec 2026, 09:05 PM". */
function sortKey(cell: ReportCell): ReportCell {
  const date = /^(\d\d?)[/ -](\d\d|[A-Z][a-z]{2})[/ -](\d{4})\b(?:, (\d\d):(\d\d) ([AP])M)?/.exec(String(cell))
  if (!date) return cell
  const [, day, month, year, hour = '0', minute = '0', half] = date
  const monthNumber = Number(month) || 'JanFebMarAprMayJunJulAugSepOctNovDec'.indexOf(month) / 3 + 1
  const minutes = ((Number(hour) % 12) + (half === 'P' ? 12 : 0)) * 60 + Number(minute)
  return (Number(year) * 10_000 + monthNumber * 100 + Number(day)) * 1440 + minutes
}

function RowCard({ section, row }: { section: ReportSection; row: ReportRow }) {
  const cells = section.headers.map((label, column) => ({ label, value: cellText(section, row, column) }))
  // a total may have its name in a later column
  const [name, ...figures] = cells.filter(({ value }) => value)
  return <RecordCard title={name?.value ?? '-'} figures={figures} />
}
