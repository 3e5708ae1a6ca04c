/*
 * Holds the chosen day and passes it to the closing form, together with the buttons that move it.
 * The form's own list of closed days changes the same state through `onDay`. Until sales and
 * expenses are loaded a waiting page stands in its place.
 */
import { useState } from 'react'
import { dayKey, dayStart } from '../../core/formats/dates.ts'
import { useShop } from '../../core/shop/useShop.ts'
import { Button } from '../../kit/buttons/Button.tsx'
import { dateText } from '../../kit/formats/dateText.ts'
import { Page } from '../../kit/frame/Page.tsx'
import { EmptyState } from '../../kit/surfaces/EmptyState.tsx'
import { uiText } from '../../kit/texts/uiText.ts'
import { ClosingForm } from './ClosingForm.tsx'

/**
 * Going through the day's key cuts off the time. It is a function so that a screen left open past
 * midnight finds the new day.
 */
const today = () => dayStart(dayKey(Date.now()))

/** The cash drawer of any day: what should be in it, and what was counted. */
export function DayClosingScreen() {
  const [day, setDay] = useState(today)
  const isRead = useShop((shop) => shop.sales.loaded && shop.expenses.loaded)
  const language = useShop((shop) => shop.prefs.language)
  const move = (days: number) => {
    const next = new Date(day)
    // Steps by calendar day: the 31st plus 1 rolls into the next month, and midnight stays
    // midnight when clocks change, which adding 24 hours would not ensure.
    next.setDate(next.getDate() + days)
    // Never goes beyond today, even if the button is pressed in a late state.
    setDay(Math.min(next.getTime(), today()))
  }
  // Figures made from half-loaded lists would show a wrong expected cash.
  if (!isRead) {
    return (
      <Page title={uiText('day_closing', language)}>
        <EmptyState icon="closing" title="Hisaab tayyar ho raha hai…" />
      </Page>
    )
  }
  return (
    <ClosingForm
      day={day}
      onDay={setDay}
      dayButtons={
        <>
          <Button size="small" icon="back" iconOnly label="Pichla din" enter="skip" onPress={() => move(-1)} />
          <b>{dateText(day)}</b>
          <Button
            size="small"
            icon="forward"
            iconOnly
            label="Agla din"
            enter="skip"
            disabled={day >= today()}
            onPress={() => move(1)}
          />
        </>
      }
    />
  )
}
