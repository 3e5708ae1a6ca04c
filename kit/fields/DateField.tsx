import { Popover } from '@mantine/core'
import { type ComponentProps, useState } from 'react'
import { dayKey, dayStart } from '#core/formats/dates.ts'
import { say } from '#core/formats/say.ts'
import { Button } from '../buttons/Button.tsx'
import { dateText } from '../formats/dateText.ts'
import { useLoaded } from '../frame/useLoaded.ts'
import { Glyph } from '../icons/Glyph.tsx'
import type { DatePatterns } from '../theme/KindTheme.ts'
import { useLook } from '../theme/KitProvider.tsx'
import type { Calendar } from './Calendar.tsx'
import css from './DateField.module.css'
import { FieldButton } from './FieldButton.tsx'
import { FieldFrame, type FieldProps } from './FieldFrame.tsx'

const loadCalendar = async () => (await import('./Calendar.tsx')).Calendar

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
  enter?: 'skip'
}

export function DateField<Value extends number | string>(props: Props<Value>) {
  const { value, onChange, clearable, asStored, disabled } = props
  const [open, setOpen] = useState(false)
  const { dates } = useLook()
  const at = typeof value === 'string' ? dayStart(value) : (value as number)

  function pick(day: string) {
    setOpen(false)
    onChange((typeof value === 'string' ? day : dayAt(day, at, dates)) as Value)
  }

  return (
    <Popover
      opened={open}
      onChange={setOpen}
      position="bottom-start"
      // in a low window it covers its field rather than hang below the edge
      middlewares={{ shift: { crossAxis: true } }}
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
                data-enter={props.enter}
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
        <LoadedCalendar
          value={dayKey(at)}
          {...offered(props.anyYear ? { firstYear: 1900, lastYear: 2100 } : dates)}
          onPick={pick}
        />
      </Popover.Dropdown>
    </Popover>
  )
}

/** Its code comes when it is first opened. When it does not arrive, the form stays as it is. */
function LoadedCalendar(props: ComponentProps<typeof Calendar>) {
  const { part: Shown, failed, retry } = useLoaded(loadCalendar)
  if (Shown) return <Shown {...props} />
  return (
    <div className={css.waiting}>
      {failed && <Button label={say('Try again', 'Dobara koshish karein')} icon="refresh" onPress={retry} />}
    </div>
  )
}

/** A picked day keeps the hour and minute of the old value, of now when there was none. */
function dayAt(day: string, old: number, { hour, todayIsNow }: DatePatterns): number {
  const known = todayIsNow && [old, Date.now()].find((moment) => dayKey(moment) === day)
  if (known) return known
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
