import { type ReactNode, useRef, useState } from 'react'
import { dayKey, dayStart } from '#core/formats/dates.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { DateField } from '#kit/fields/DateField.tsx'
import { periodRange } from '#kit/formats/periodRange.ts'
import { Page, type PageAction } from '#kit/frame/Page.tsx'
import { useLeaveQuestion } from '#kit/frame/PageStack.tsx'
import { useNarrowerThan } from '#kit/frame/widths.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirmDiscard } from '#kit/overlays/confirm.tsx'
import { formShortcuts } from '#kit/overlays/openForm.tsx'
import { useShortcuts } from '#kit/shortcuts/useShortcuts.ts'
import { Pill } from '#kit/typography/Pill.tsx'
import { type ClosingTexts, CountCard, closingTexts, type DrawerRow, SumCard } from './DrawerCards.tsx'
import {
  type CountFields,
  type DrawerCount,
  hasBadNumber,
  readCount,
  type StoredCount,
  storedFields,
} from './drawerCount.ts'

interface Props {
  title: string
  subtitle?: string
  /** midnight at the start of the day */
  day: number
  /** without it the day cannot be changed */
  onDay?: (day: number) => void
  /** what is typed stays when another day is chosen */
  keepsTyped?: boolean
  /** the cash of the morning, until the user types another */
  opening: number
  /** what came into the drawer minus what went out */
  netCash: number
  /** how `netCash` came about. Without rows there is no opening field either: the kind shows its own figures */
  rows?: readonly DrawerRow[]
  stored?: StoredCount
  isClosed: boolean
  /** whether a difference of this size is none; else below one rupee */
  isEven?: (size: number) => boolean
  /** banknotes can be counted one by one, and cash taken out */
  countsNotes?: boolean
  /** the button also works before anything is counted, and `onClose` decides what that means */
  allowsNoCount?: boolean
  texts?: Partial<ClosingTexts>
  /** stores what was counted; answers false if it did not, which keeps what was typed */
  onClose: (count: DrawerCount) => Promise<boolean>
  actions?: (count: DrawerCount) => readonly PageAction[]
  /** stands in place of the count and its button, for a day that must be reopened first */
  locked?: ReactNode
  /** under the rows of the sum */
  remark?: ReactNode
  /** under the count: `ClosedDays` */
  history?: ReactNode
  /** the day's figures, over the sum */
  children?: ReactNode
}

/**
 * The page on which any kind counts its drawer: what should be there, what is there, and the difference.
 * Fields that the user has not changed stay up to date, also with sales on other devices.
 */
export function CashClosing(props: Props) {
  const { day, onDay, isClosed, locked, rows, stored } = props
  const texts = { ...closingTexts, ...props.texts }
  const [entry, setEntry] = useState<{ day: number; typed: Partial<CountFields> }>({ day, typed: {} })
  // else another day starts with untouched fields; remounting the form would take the focus from the day buttons
  const typed = props.keepsTyped || entry.day === day ? entry.typed : {}
  const before = storedFields(props.opening, stored)
  const fields: CountFields = { ...before, ...typed }
  const count = readCount(fields, props.netCash, props.isEven)
  const onType = (change: Partial<CountFields>) => setEntry({ day, typed: { ...typed, ...change } })
  const form = { fields, count, texts, onType }
  const button = useRef<HTMLButtonElement>(null)
  useShortcuts(formShortcuts, { 'form.save': () => button.current?.click() })
  const isChanged = (Object.keys(typed) as (keyof CountFields)[]).some((key) => fields[key] !== before[key])
  useLeaveQuestion(() => !isChanged || confirmDiscard())
  const isNarrow = useNarrowerThan(700)
  const dayBar = (isClosed || onDay) && (
    <Stack row gap={8}>
      {isClosed && <Pill tone="success">Band</Pill>}
      {onDay && <DayButtons day={day} onDay={onDay} />}
    </Stack>
  )

  async function close() {
    if (await props.onClose(count)) setEntry({ day, typed: {} })
  }
  return (
    <Page
      title={props.title}
      subtitle={props.subtitle}
      actions={props.actions?.(count)}
      trailing={!isNarrow && dayBar}
      band={isNarrow && dayBar}
      bottom={
        !locked && (
          <Button
            ref={button}
            kind="primary"
            size="main"
            icon="closing"
            label={isClosed ? texts.closeAgain : texts.close}
            disabled={hasBadNumber(fields) || !(count.isCounted || props.allowsNoCount)}
            enter="save"
            onPress={close}
          />
        )
      }
    >
      <Panes stackBelow={860} gap={14}>
        <Stack gap={12}>
          {props.children}
          {rows && <SumCard {...form} rows={rows} remark={props.remark} />}
        </Stack>
        <Stack gap={12}>
          {locked || <CountCard {...form} countsNotes={props.countsNotes} takesFocus={!isClosed} />}
          {props.history}
        </Stack>
      </Panes>
    </Page>
  )
}

export const todayStart = (): number => periodRange('today').start

function DayButtons({ day, onDay }: { day: number; onDay: (day: number) => void }) {
  const move = (days: number) => {
    const next = new Date(day)
    next.setDate(next.getDate() + days)
    onDay(Math.min(next.getTime(), todayStart()))
  }
  return (
    <>
      <Button size="small" icon="back" iconOnly label="Pichla din" enter="skip" onPress={() => move(-1)} />
      <DateField
        label="Din"
        hideLabel
        size="small"
        value={dayKey(day)}
        onChange={(picked) => onDay(Math.min(dayStart(picked), todayStart()))}
      />
      <Button
        size="small"
        icon="forward"
        iconOnly
        label="Agla din"
        enter="skip"
        disabled={day >= todayStart()}
        onPress={() => move(1)}
      />
    </>
  )
}
