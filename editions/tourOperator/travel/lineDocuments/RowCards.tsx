import { useState } from 'react'
import { amountText } from '#core/formats/numberText.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { signTone } from '#kit/theme/styling.ts'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { useAgency } from '../../access/agency.ts'
import { useCostVisible } from '../../access/Profit.tsx'
import { RowFields } from './RowFields.tsx'
import { type Amounts, isStoredRow, newRow, type Row, type RowKind, rateFor, rowAmounts } from './rows.ts'

interface Props {
  kind: RowKind
  rows: readonly Row[]
  onChange: (rows: readonly Row[]) => void
  /** so many rows cannot be removed */
  least?: number
  /** the agency gains what the supplier's side is above the customer's */
  isRefund?: boolean
  /** of fields, on a wide window */
  columns?: number
}

/** The rows of one kind, each with its buying and selling side. */
export function RowCards({ kind, rows, onChange, least = 0, isRefund, columns }: Props) {
  const { noun, title = `${noun} Details`, addLabel = `Add ${noun}`, isSingle } = kind
  const [added, setAdded] = useState<number>()
  const body = (row: Row, at: number) => (
    <RowBody
      {...{ kind, row, isRefund, columns }}
      autoFocus={at === added}
      onChange={(change) => {
        const changed = { ...row, ...change }
        onChange(rows.with(at, { ...changed, ...kind.follow?.(changed, Object.keys(change)[0]) }))
      }}
    />
  )
  if (isSingle) return <SectionCard title={title}>{body(rows[0], 0)}</SectionCard>
  return (
    <SectionCard title={title}>
      <Stack>
        {rows.map((row, at) => (
          <Card key={at} flat space="small">
            <Stack>
              <Stack row align="center" justify="space-between">
                <Pill tone="kind">{`${noun} #${at + 1}`}</Pill>
                {rows.length > least && (
                  <Button
                    size="small"
                    kind="quiet"
                    icon="delete"
                    label="Remove"
                    enter="skip"
                    onPress={() => onChange(rows.toSpliced(at, 1))}
                  />
                )}
              </Stack>
              {body(row, at)}
            </Stack>
          </Card>
        ))}
        {rows.length === 0 && <Text tone="muted">{`Koi ${noun} nahi — zaroorat ho to "Add ${noun}" dabayein.`}</Text>}
        <Stack row>
          <Button
            icon="add"
            label={addLabel}
            enter="skip"
            onPress={() => {
              setAdded(rows.length)
              onChange([...rows, newRow(kind, rows.at(-1))])
            }}
          />
        </Stack>
      </Stack>
    </SectionCard>
  )
}

const sideTexts = {
  buy: { title: 'Buying Details', total: 'Total Buying (PKR)' },
  sell: { title: 'Selling Details', total: 'Total Selling (PKR)' },
}

/** While cost is hidden the buying side of a stored row is not drawn, and the row keeps what it holds there. */
function RowBody({
  kind,
  row,
  onChange,
  isRefund,
  columns,
  autoFocus,
}: Pick<Props, 'kind' | 'isRefund' | 'columns'> & { row: Row; onChange: (change: Row) => void; autoFocus: boolean }) {
  const { settings } = useAgency()
  const seesCost = useCostVisible()
  const amounts = rowAmounts(kind, row, settings)
  const gain = isRefund ? amounts.buy - amounts.sell : amounts.sell - amounts.buy
  const { sides } = kind
  const names: (keyof Amounts)[] = seesCost || !isStoredRow(row) ? ['buy', 'sell'] : ['sell']
  return (
    <Stack>
      <RowFields fields={kind.fields} {...{ row, onChange, autoFocus, columns }} />
      {sides && (
        <Panes stackBelow={640}>
          {names.map((name) => {
            const side = { ...sideTexts[name], ...sides[name] }
            return (
              <Card key={name} flat grow space="small">
                <Stack gap={8}>
                  <Text size="heading">{side.title}</Text>
                  <RowFields
                    fields={side.fields}
                    columns={2}
                    rate={rateFor(side, name, row, settings)}
                    {...{ row, onChange }}
                  />
                  <Stack row wrap justify="space-between">
                    <Text size="name">{`${side.total}: ${amountText(amounts[name], 2)}`}</Text>
                    {name === 'sell' && seesCost && (
                      <Text size="name" tone={signTone(gain)}>
                        {`${gain < 0 ? 'Loss' : isRefund ? 'Agency Charges' : 'Profit'}: ${amountText(Math.abs(gain), 2)}`}
                      </Text>
                    )}
                  </Stack>
                </Stack>
              </Card>
            )
          })}
        </Panes>
      )}
    </Stack>
  )
}
