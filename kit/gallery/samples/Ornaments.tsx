/*
 * Puts a receipt slip, a ladder of text sizes and two awning forms side by side. It keeps no state
 * and the figures are plain literals, so the slip's total has to be kept in step by hand: 10,135 +
 * 100 = 10,235.
 */
import { Stack } from '../../layout/Stack.tsx'
import { Awning } from '../../surfaces/Awning.tsx'
import { Slip } from '../../surfaces/Slip.tsx'
import { KeyValueRow } from '../../typography/KeyValueRow.tsx'
import { Money } from '../../typography/Money.tsx'
import { Text } from '../../typography/Text.tsx'

export const title = 'Slip, Awning, Text'
export const group = 'Surfaces'

/**
 * The const assertion keeps each entry as its literal name instead of widening it to string, so
 * the size prop can be checked against it. The names are also the React keys and the printed
 * labels, so they must not repeat.
 */
const sizes = [
  'cash',
  'figure',
  'kpi',
  'title',
  'bar',
  'lineTotal',
  'name',
  'body',
  'small',
  'label',
  'caption',
] as const

export function Sample() {
  return (
    <Stack row wrap align="stretch" gap={24}>
      <div style={{ width: 330 }}>
        <Slip>
          <Text size="caption">Hisaab</Text>
          <KeyValueRow label="Items (8) • 28 qty" value={<Money amount={10135} />} />
          <KeyValueRow label="Charges / tax" value={<Money amount={100} />} />
          <KeyValueRow total label="Total" value="" />
          <Text size="total" align="end">
            <Money amount={10235} />
          </Text>
        </Slip>
      </div>
      <div>
        {sizes.map((size) => (
          <Text key={size} size={size}>
            {size} 21,111
          </Text>
        ))}
      </div>
      <div style={{ flex: '1 1 300px' }}>
        <Awning />
        <br />
        <Awning form="band" stripe={48} />
      </div>
    </Stack>
  )
}
