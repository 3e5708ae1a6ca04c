/*
 * Edits and saves the closing of one day's drawer. Each field starts from stored or calculated
 * values, and what the user typed is laid over them. The merged opening feeds `dayFigures`, whose
 * expected cash is compared with the counted cash while typing. Saving writes one document per day
 * and then drops the typed values, so the fields show the shop's data again.
 */
import { type ReactNode, useState } from 'react'
import { dayClosings, dayClosingUid } from '../../core/closing/dayClosing.ts'
import { dayFigures, openingCashFor } from '../../core/closing/periodFigures.ts'
import { accepted } from '../../core/database/refusal.ts'
import { dayKey } from '../../core/formats/dates.ts'
import { quantityText } from '../../core/formats/numberText.ts'
import { roundMoney } from '../../core/formats/rounding.ts'
import { useShop, useShopController } from '../../core/shop/useShop.ts'
import { Button } from '../../kit/buttons/Button.tsx'
import { NumberField } from '../../kit/fields/NumberField.tsx'
import { TextField } from '../../kit/fields/TextField.tsx'
import { money } from '../../kit/formats/money.ts'
import { numberProblem, typedNumber } from '../../kit/formats/typedNumber.ts'
import { Page } from '../../kit/frame/Page.tsx'
import { hasKeyboard } from '../../kit/keyboard/focus.ts'
import { notice } from '../../kit/overlays/notice.ts'
import { Card } from '../../kit/surfaces/Card.tsx'
import { Grid } from '../../kit/surfaces/Grid.tsx'
import { Money } from '../../kit/surfaces/Money.tsx'
import { Panes } from '../../kit/surfaces/Panes.tsx'
import { Pill } from '../../kit/surfaces/Pill.tsx'
import { Stack } from '../../kit/surfaces/Stack.tsx'
import { StatTile } from '../../kit/surfaces/StatTile.tsx'
import { uiText } from '../../kit/texts/uiText.ts'
import { ClosedDays } from './ClosedDays.tsx'
import { DrawerDifference, DrawerSum } from './DrawerSum.tsx'

/**
 * The parent owns the day; this form only reports a wish to change it.
 */
interface Props {
  /** midnight at the start of the day */
  day: number
  /**
   * Called with the start of a day picked from the list of closed days.
   */
  onDay: (day: number) => void
  /** the date, with buttons for the previous and the next day */
  dayButtons: ReactNode
}

/**
 * A missing key means untouched, while an empty string means the user cleared the field. The two
 * must stay distinct for the merge in `fields`.
 */
type Typed = Partial<Record<'opening' | 'counted' | 'note', string>>

/** One day's drawer. Fields that the user has not changed stay up to date, also with sales on other devices. */
export function ClosingForm({ day, onDay, dayButtons }: Props) {
  const shop = useShopController()
  // redraw when anything behind the figures changes
  useShop((shop) => shop.sales)
  useShop((shop) => shop.expenses)
  const docs = useShop((shop) => shop.docs)
  // The uid follows from the day alone, so closing the same day again writes to the same document.
  const uid = dayClosingUid(dayKey(day))
  const stored = docs.get(dayClosings, uid)
  // A stored document that is not marked closed still supplies its note, but not its counted cash.
  const closed = stored?.closed ? stored : undefined
  // The typed values carry the day they belong to. After a move from the 5th to the 6th they no
  // longer match and count as empty; going back to the 5th without typing brings them back.
  const [entry, setEntry] = useState<{ day: number; typed: Typed }>({ day, typed: {} })
  // another day starts with untouched fields; remounting the form would take the focus from the day buttons
  const typed = entry.day === day ? entry.typed : {}
  // Replaces the whole entry, so callers spread `typed` first to keep the other fields.
  const setTyped = (typed: Typed) => setEntry({ day, typed })
  // `typed` comes last so that it wins. A cleared opening stays empty instead of jumping back to
  // the calculated one, and an untouched one follows new sales.
  const fields = {
    opening: quantityText(openingCashFor(shop, day)),
    counted: closed ? quantityText(closed.counted) : '',
    note: stored?.note ?? '',
    ...typed,
  }
  // Text that gives no number counts as 0 in the sums, so the figures stay drawable during typing.
  // The button checks the text separately with `numberProblem`.
  const opening = typedNumber(fields.opening) ?? 0
  // Undefined is kept apart from 0: an empty drawer counted as 0 can be closed, but a day without
  // a readable count cannot, and it shows no difference either.
  const typedCash = typedNumber(fields.counted)
  const counted = typedCash ?? 0
  // Uses the opening from the field, so the expected cash moves with each change there. With 5,000
  // expected and 4,800 counted, the difference shown is -200.
  const figures = dayFigures(shop, day, opening)

  // Runs for a first closing and for an update alike. The button is disabled without a readable
  // count, so the 0 that stands in for a missing one is not saved.
  const close = async () => {
    const values = { k: 'dclose', opening, counted, closed: true, note: fields.note.trim(), at: Date.now() } as const
    // The typed values are cleared and the notice appears only once `accepted` has returned; if
    // the write throws, the fields keep what was typed.
    accepted(await shop.db.upsertDoc(dayClosings.write(values, uid)))
    setTyped({})
    notice(`Din band ho gaya. Kal ka opening ${money(counted)}.`)
  }
  return (
    <Page
      title={uiText('day_closing', shop.prefs.language)}
      trailing={
        <Stack row gap={8}>
          {closed && <Pill tone="success">Band</Pill>}
          {dayButtons}
        </Stack>
      }
      bottom={
        <Button
          kind="primary"
          size="main"
          wide
          icon="closing"
          label={closed ? 'Closing update karein' : 'Din band karein'}
          disabled={typedCash === undefined || numberProblem(fields.opening) !== undefined}
          enter="save"
          onPress={close}
        />
      }
    >
      <Panes stackBelow={860} gap={14}>
        <Stack gap={12}>
          <Grid columns={[3, 3]} gap={8}>
            <StatTile label={`Sale (${figures.bills} bill)`} value={<Money amount={figures.sales} />} />
            <StatTile label="Munafa" value={<Money amount={figures.profit} />} valueTone="success" />
            <StatTile label="Udhaar diya" value={<Money amount={figures.udhaarGiven} />} valueTone="danger" />
          </Grid>
          <DrawerSum
            figures={figures}
            opening={fields.opening}
            onOpening={(opening) => setTyped({ ...typed, opening })}
          />
        </Stack>
        <Stack gap={12}>
          <Card>
            <Stack gap={12}>
              <NumberField
                label="Galla gin kar likhein (asal cash)"
                size="cash"
                autoFocus={!closed && hasKeyboard()}
                prefix={shop.prefs.currencySymbol}
                value={fields.counted}
                onChange={(counted) => setTyped({ ...typed, counted })}
              />
              {typedCash !== undefined && <DrawerDifference amount={roundMoney(counted - figures.expected)} />}
              <TextField
                label="Note (e.g. 500 ghar le gaye)"
                value={fields.note}
                onChange={(note) => setTyped({ ...typed, note })}
              />
            </Stack>
          </Card>
          <ClosedDays onDay={onDay} />
        </Stack>
      </Panes>
    </Page>
  )
}
