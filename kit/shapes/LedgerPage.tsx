import { type ReactNode, useState } from 'react'
import { sumOf } from '#core/formats/sumOf.ts'
import { Button } from '../buttons/Button.tsx'
import { type LedgerRow, LedgerTable, type LedgerTableProps } from '../data/LedgerTable.tsx'
import type { PeriodChoice } from '../fields/DateRangeBar.tsx'
import { type ChosenPeriod, PeriodChips, wholeTime } from '../fields/PeriodChips.tsx'
import { rangeText } from '../formats/dateText.ts'
import { mainShellPeriods, periodName } from '../formats/periodRange.ts'
import { Page, type PageAction } from '../frame/Page.tsx'
import { useIsPhone } from '../frame/widths.ts'
import { Grid } from '../layout/Grid.tsx'
import { Card } from '../surfaces/Card.tsx'
import { Text } from '../typography/Text.tsx'
import css from './LedgerPage.module.css'

/** The part of a khata that the chosen period shows. */
export interface LedgerPart<Row extends LedgerRow = LedgerRow> {
  /** the newest first */
  rows: readonly Row[]
  /** the balance brought into the period, and the one at its end */
  carried: number
  balance: number
  /** what the two sides come to */
  debit: number
  credit: number
  /** as the user chose it; empty for everything */
  period: string
}

interface Props<Row extends LedgerRow>
  extends Pick<LedgerTableProps<Row>, 'debit' | 'credit' | 'balanceTone' | 'onOpen' | 'onMore'> {
  /** the party's name */
  title: string
  subtitle?: string
  actions?: readonly PageAction[]
  /** all movements, the newest first */
  rows: readonly Row[]
  /** what the two sides mean, in a line */
  note?: string
  /** `StatTile`s over the rows of the chosen period */
  figures: (part: LedgerPart<Row>) => ReactNode
  /** statement, print, WhatsApp */
  outputs?: (part: LedgerPart<Row>) => readonly PageAction[]
  periods?: readonly PeriodChoice[]
  /** who the party is, what is owed, and the way to pay; beside the khata on wide windows, over it on a phone */
  children: ReactNode
  /** what else belongs to the party, such as his bills: under that, on a phone under the khata */
  more?: ReactNode
}

/** The khata of one party. */
export function LedgerPage<Row extends LedgerRow>(props: Props<Row>) {
  const { rows, periods = mainShellPeriods } = props
  const [chosen, choose] = useState(wholeTime)
  const fills = !useIsPhone()
  const part = partOf(rows, chosen)
  return (
    <Page title={props.title} subtitle={props.subtitle} actions={props.actions} fills={fills}>
      <LedgerPanes
        party={props.children}
        more={props.more}
        head={
          <>
            <Grid columns={[3, 3]} gap={10}>
              {props.figures(part)}
            </Grid>
            <div className={css.line}>
              <PeriodChips value={chosen} periods={periods} onChange={choose} />
              <div className={css.outputs}>
                {props.outputs?.(part).map(({ run, ...output }) => (
                  <Button key={output.label} {...output} size="small" onPress={run} />
                ))}
              </div>
            </div>
            <Text as="h2" size="heading">
              Khata / Ledger (naya upar)
            </Text>
            {props.note && <Text size="label">{props.note}</Text>}
          </>
        }
      >
        <LedgerTable {...props} rows={part.rows} carried={part.carried} fill={fills} />
      </LedgerPanes>
    </Page>
  )
}

interface PanesProps {
  party: ReactNode
  more?: ReactNode
  /** `more` has no scrolling of its own, and may be longer than its place */
  moreScrolls?: boolean
  /** over the table, in its card */
  head?: ReactNode
  /** the `LedgerTable` */
  children: ReactNode
}

/** The layout of a khata, for a page that has no periods. From 900 px it fills the page. */
export function LedgerPanes({ party, more, moreScrolls, head, children }: PanesProps) {
  const fills = !useIsPhone()
  const scrolls = fills && moreScrolls
  return (
    <div className={css.panes} data-fills={fills || undefined}>
      <div className={css.party}>{party}</div>
      <div className={css.khata}>
        <Card space="none" grow={fills}>
          {head && <div className={css.head}>{head}</div>}
          {children}
        </Card>
      </div>
      {more && (
        <div className={css.more} data-scrolls={scrolls || undefined} tabIndex={scrolls ? 0 : undefined}>
          {more}
        </div>
      )}
    </div>
  )
}

function partOf<Row extends LedgerRow>(all: readonly Row[], { days, period }: ChosenPeriod): LedgerPart<Row> {
  const rows = days ? all.filter(({ date }) => date >= days.start && date <= days.end) : all
  const carried = days ? (all.find(({ date }) => date < days.start)?.balance ?? 0) : 0
  const sum = (side: 'debit' | 'credit') => sumOf(rows, (row) => row[side])
  return {
    rows,
    carried,
    balance: rows[0]?.balance ?? carried,
    debit: sum('debit'),
    credit: sum('credit'),
    period: days ? (period ? periodName(period.value, period.label) : rangeText(days)) : '',
  }
}
