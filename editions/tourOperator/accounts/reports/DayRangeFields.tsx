/*
 * Two clearable date fields that edit one range owned by the caller; each change hands back a copy
 * with only the touched end replaced.
 */
import { DateField } from '#kit/fields/DateField.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import type { DayRange } from './dayRange.ts'

export function DayRangeFields({ range, onChange }: { range: DayRange; onChange: (range: DayRange) => void }) {
  // Day keys sort as text: from 2024-05-10 to 2024-05-02 is backwards, the same day twice is not.
  // It only shows the error; onChange passes such a range on.
  const isBackwards = range.to !== '' && range.from > range.to
  return (
    <div style={{ flex: '0 1 330px' }}>
      <Panes stackBelow={0} gap={8}>
        <DateField
          label="From"
          size="small"
          clearable
          value={range.from}
          onChange={(from) => onChange({ ...range, from })}
        />
        <DateField
          label="To"
          size="small"
          clearable
          error={isBackwards ? 'From se pehle hai' : undefined}
          value={range.to}
          onChange={(to) => onChange({ ...range, to })}
        />
      </Panes>
    </div>
  )
}
