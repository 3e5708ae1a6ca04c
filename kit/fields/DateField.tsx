import { Popover } from '@mantine/core'
import { lazy, Suspense, useState } from 'react'
import { dayKey, dayStart } from '#core/formats/dates.ts'
import { dateText } from '../formats/dateText.ts'
import { Glyph } from '../icons/Glyph.tsx'
import { say } from '../texts/say.ts'
import type { DatePatterns } from '../theme/KindTheme.ts'
import { useLook } from '../theme/KitProvider.tsx'
import css from './DateField.module.css'
import { FieldButton } from './FieldButton.tsx'
import { FieldFrame, type FieldProps } from './FieldFrame.tsx'

// the calendar's code is loaded when it is first opened
const Calendar = lazy(() => import('./Calendar.tsx'))

interface Props<Value extends number | string> extends FieldProps {
  /** a moment in milliseconds (0 for none), or a day as `yyyy-MM-dd` (empty for none) */
  value: Value
  onChange: (value: Value) => void
  clearable?: boolean
  /** shows the day as `yyyy-MM-dd`, where the label promises it */
  asStored?: boolean
  /** offers 1900 to 2100, for births and expiry dates, in place of the years of the kind's books */
  anyYear?: boolean
  size?: 'normal' | 'small'
}

export function DateField<Value extends number | string>(props: Props<Value>) {
  const { value, onChange, clearable, asStored, disabled } = props
  const [open, setOpen] = useState(false)
  const { dates } = useLook()
  const at = typeof value === 'string' ? dayStart(value) : (value as number)

  function pick(day: string) {
    setOpen(false)
    onChange((typeof value === 'string' ? day : dayAt(day, at, dates.hour)) as Value)
  }

  return (
    <Popover
      opened={open}
      onChange={setOpen}
      position="bottom-start"
      trapFocus
      returnFocus
      withRoles={false}
      shadow="none"
      radius={16}
    >
      <Popover.Target>
        <div>
          <FieldFrame
            {...props}
            after={
              clearable && at !== 0 && !disabled ? (
                <FieldButton
                  icon="close"
                  label={say('Clear', 'Saaf karein')}
                  onPress={() => onChange((typeof value === 'string' ? '' : 0) as Value)}
                />
              ) : (
                <Glyph name="calendar" size={18} />
              )
            }
          >
            {({ 'aria-invalid': _, ...control }) => (
              <button
                {...control}
                type="button"
                // its name is the label; the day it shows is read out after it
                aria-describedby={`${control.id} ${control['aria-describedby'] ?? ''}`}
                className={`${control.className} ${css.day}`}
                disabled={disabled}
                aria-haspopup="dialog"
                aria-expanded={open}
                onClick={() => setOpen(!open)}
              >
                {at ? (
                  (asStored ? dayKey : dateText)(at)
                ) : (
                  <span className={css.hint}>{asStored ? 'yyyy-mm-dd' : dates.hint}</span>
                )}
              </button>
            )}
          </FieldFrame>
        </div>
      </Popover.Target>
      <Popover.Dropdown className={css.calendar} role="dialog" aria-label={props.label}>
        <Suspense fallback={<div className={css.waiting} />}>
          <Calendar
            value={dayKey(at)}
            {...offered(props.anyYear ? { firstYear: 1900, lastYear: 2100 } : dates)}
            onPick={pick}
          />
        </Suspense>
      </Popover.Dropdown>
    </Popover>
  )
}

/** A picked day keeps the hour and minute of the old value, of now when there was none. */
function dayAt(day: string, old: number, hour?: number): number {
  const time = new Date(old || Date.now())
  const date = new Date(dayStart(day))
  date.setHours(hour ?? time.getHours(), hour === undefined ? time.getMinutes() : 0, 0, 0)
  return date.getTime()
}

function offered({ firstYear, lastYear }: Pick<DatePatterns, 'firstYear' | 'lastYear'>): {
  first: string
  last: string
} {
  const last = lastYear < 100 ? new Date().getFullYear() + lastYear : lastYear
  return { first: `${firstYear}-01-01`, last: `${last}-01-01` }
}
