import { useEffect, useRef } from 'react'
import { dotted } from '#core/formats/texts.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { focusField } from '#kit/keyboard/focus.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { bound } from '#kit/shapes/usePageForm.ts'
import { Card } from '#kit/surfaces/Card.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { lineAmount, measureText, type PrintOrderLine, sizeUnitNames } from '../orders/orderLine.ts'
import { categoryIcon, isByArea } from '../rates/rate.ts'
import { lineRateText } from '../rates/rateTexts.ts'
import { choicesOf } from '../recordForms.ts'
import { shortNumberText } from '../records.ts'
import { type DraftLine, typedLine } from './orderDraft.ts'

interface Props {
  rows: readonly DraftLine[]
  /** the key of the row that was just added: its first field takes the focus */
  focused?: number
  onChange: (rows: DraftLine[]) => void
}

export function OrderLines({ rows, focused, onChange }: Props) {
  if (rows.length === 0)
    return <InfoBox tone="neutral">Upar se kaam chunein, ya "Line add karein" se dhoondein.</InfoBox>
  return rows.map((row, place) => (
    <OrderLineRow
      key={row.key}
      row={row}
      autoFocus={row.key === focused}
      set={(change) => onChange(rows.with(place, { ...row, ...change }))}
      onRemove={() => onChange(rows.toSpliced(place, 1))}
    />
  ))
}

interface RowProps {
  row: DraftLine
  autoFocus: boolean
  set: (change: Partial<DraftLine>) => void
  onRemove: () => void
}

function OrderLineRow({ row, autoFocus, set, onRemove }: RowProps) {
  const isPhone = useIsPhone()
  const line = typedLine(row)
  const isSized = isByArea(line.unit)
  const measure = measureText(line)
  const field = (key: 'l' | 'w' | 'qty' | 'price' | 'note') => ({
    size: 'small' as const,
    ...bound({ values: row, set }, key),
  })
  const first = useRef<HTMLInputElement & HTMLTextAreaElement>(null)
  const wantsFocus = useRef(autoFocus)
  useEffect(() => {
    if (wantsFocus.current && first.current) focusField(first.current)
    wantsFocus.current = false
  }, [])
  return (
    <Card space="small">
      <Stack gap={8}>
        <Stack row gap={8}>
          <IconBadge icon={categoryIcon(line.cat)} size={32} />
          <TwoLineText
            title={line.name}
            sub={dotted(
              measure && isSized ? `${measure} x ${shortNumberText(line.qty)}` : measure,
              `Rate ${lineRateText(line)}`,
            )}
          />
          <Text size="lineTotal">
            <Money amount={lineAmount(line)} />
          </Text>
          <Button size="small" kind="quiet" icon="close" iconOnly label="Hatayein" enter="skip" onPress={onRemove} />
        </Stack>
        <Panes shares={isSized ? [3, 2] : [2, 3]} stackBelow={480}>
          {isSized && (
            <Panes stackBelow={0}>
              <NumberField label="Lambai" ref={first} {...field('l')} />
              <NumberField label="Chaurai" {...field('w')} />
              <Dropdown
                label="Size unit"
                size="small"
                choices={choicesOf(sizeUnitNames)}
                value={row.su}
                onChange={(su) => set({ su })}
              />
            </Panes>
          )}
          <Panes stackBelow={0}>
            <NumberField label={quantityLabel(line)} ref={isSized ? undefined : first} {...field('qty')} />
            <NumberField label="Rate" {...field('price')} />
          </Panes>
          {!isSized && !isPhone && <TextField label="Detail (optional)" {...field('note')} />}
        </Panes>
      </Stack>
    </Card>
  )
}

function quantityLabel({ unit, pack }: PrintOrderLine): string {
  if (unit === 'pack') return pack > 0 ? `Packs (${pack} pcs)` : 'Packs'
  return unit === 'piece' ? 'Pieces' : 'Tadaad'
}
