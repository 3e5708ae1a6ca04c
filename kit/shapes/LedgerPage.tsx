import { type ReactNode, useState } from 'react'
import { Button } from '../buttons/Button.tsx'
import { Chips } from '../buttons/Chips.tsx'
import type { Choice } from '../buttons/Choice.ts'
import { useNarrowerThan } from '../buttons/useNarrowerThan.ts'
import { type LedgerRow, LedgerTable } from '../data/LedgerTable.tsx'
import { type Period, periodRange } from '../formats/periodRange.ts'
import { Page, type PageAction } from '../frame/Page.tsx'
import { Card } from '../surfaces/Card.tsx'
import { Grid } from '../surfaces/Grid.tsx'
import { SectionTitle } from '../surfaces/SectionTitle.tsx'
import { Text } from '../surfaces/Text.tsx'
import type { Tone } from '../theme/tone.ts'
import css from './LedgerPage.module.css'

interface Props {
  /** the party's name */
  title: string
  subtitle?: string
  actions?: readonly PageAction[]
  /** all movements, the newest first */
  rows: readonly LedgerRow[]
  debit: string
  credit: string
  /** what the two sides mean, in a line */
  note?: string
  balanceTone?: (balance: number) => Tone
  onOpen?: (row: LedgerRow) => void
  /** `StatTile`s over the rows of the chosen period, like the functions below */
  figures: (rows: readonly LedgerRow[]) => ReactNode
  /** statement, print, WhatsApp */
  outputs?: (rows: readonly LedgerRow[]) => readonly PageAction[]
  periods?: readonly Choice<Period>[]
  /** who the party is, what is owed, and the way to pay; beside the khata on wide windows, over it on a phone */
  children: ReactNode
}

const usual: readonly Choice<Period>[] = [
  { value: 'today', label: 'Today' },
  { value: 'yesterday', label: 'Yesterday' },
  { value: 'week', label: 'Last 7 Days' },
  { value: 'month', label: 'This Month' },
  { value: 'all', label: 'All Time' },
]

/** The khata of one party. */
export function LedgerPage(props: Props) {
  const { rows, periods = usual } = props
  const [period, setPeriod] = useState<Period>('all')
  const fills = !useNarrowerThan(900)
  const { start, end } = periodRange(period)
  const shown = period === 'all' ? rows : rows.filter(({ date }) => date >= start && date <= end)
  return (
    <Page title={props.title} subtitle={props.subtitle} actions={props.actions} fills={fills}>
      <div className={css.panes} data-fills={fills || undefined}>
        <div className={css.party}>{props.children}</div>
        <Card space="none" grow={fills}>
          <div className={css.khata}>
            <div className={css.head}>
              <Grid columns={[3, 3]} gap={10}>
                {props.figures(shown)}
              </Grid>
              <div className={css.line}>
                <Chips label="Period" choices={[...periods]} value={period} onChange={setPeriod} oneLine />
                <div className={css.outputs}>
                  {props.outputs?.(shown).map(({ run, ...output }) => (
                    <Button key={output.label} {...output} size="small" onPress={run} />
                  ))}
                </div>
              </div>
              <SectionTitle>Khata / Ledger (naya upar)</SectionTitle>
              {props.note && <Text size="label">{props.note}</Text>}
            </div>
            <LedgerTable
              rows={shown}
              debit={props.debit}
              credit={props.credit}
              balanceTone={props.balanceTone}
              onOpen={props.onOpen}
              fill={fills}
            />
          </div>
        </Card>
      </div>
    </Page>
  )
}
