import type { ReactNode } from 'react'
import { Stepper } from '#kit/buttons/Stepper.tsx'
import { Cell } from '#kit/data/ListRow.tsx'
import { useScans } from '#kit/keyboard/useScans.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'

interface Props<Line> {
  /** `most` is what is left of a bill's line; a line that was added by hand has no limit */
  lines: readonly Line[]
  detail: (line: Line) => string
  /** left out where the user may not see amounts */
  amount?: (line: Line) => number
  /** chooses the unit in which a line comes back */
  unit?: (line: Line, at: number) => ReactNode
  onChange: (lines: Line[]) => void
  /** tells the lines of what a scanned code stands for */
  isScanned: (code: string) => (line: Line) => boolean
}

/** The goods of a return, each with the quantity that comes back: typed, or scanned one by one. */
export function ReturnLines<Line extends { name: string; qty: number; most?: number }>(props: Props<Line>) {
  const { lines, detail, amount, unit, onChange, isScanned } = props
  useScans((code) => {
    const own = lines.filter(isScanned(code))
    const line = own.find(({ qty, most }) => most === undefined || qty < most)
    if (line) onChange(lines.with(lines.indexOf(line), { ...line, qty: line.qty + 1 }))
    else if (own.length > 0) notice(`${own[0].name}: bill mein itna hi tha`, true)
    return own.length > 0
  })
  return lines.map((line, at) => (
    <Panes key={at} stackBelow={440} gap={4}>
      <Stack gap={4}>
        <TwoLineText title={line.name} sub={detail(line)} wrapsSub />
        {unit?.(line, at)}
      </Stack>
      <Stack row justify="end" align="center">
        <Stepper
          label={line.name}
          value={line.qty}
          max={line.most}
          onChange={(qty) => onChange(lines.with(at, { ...line, qty }))}
        />
        {amount && (
          <Cell width={100}>
            <Text size="lineTotal">
              <Money amount={amount(line)} />
            </Text>
          </Cell>
        )}
      </Stack>
    </Panes>
  ))
}
