/*
 * Lists recent closed days and compares the cash counted on each with the cash expected. Closings
 * come from the shop's documents, while the expected amount is worked out again from the shop's
 * current figures. Pressing a row hands its day to `onDay`, which lets the parent switch to it.
 */
import { useMemo } from 'react'
import { dayClosings } from '../../core/closing/dayClosing.ts'
import { dayFigures } from '../../core/closing/periodFigures.ts'
import { dayStart } from '../../core/formats/dates.ts'
import { amountText } from '../../core/formats/numberText.ts'
import { roundMoney } from '../../core/formats/rounding.ts'
import { useShop, useShopController } from '../../core/shop/useShop.ts'
import { ListRow } from '../../kit/data/ListRow.tsx'
import { VirtualList } from '../../kit/data/VirtualList.tsx'
import { dateText } from '../../kit/formats/dateText.ts'
import { money } from '../../kit/formats/money.ts'
import { SectionCard } from '../../kit/surfaces/SectionCard.tsx'
import { Text } from '../../kit/surfaces/Text.tsx'
import { TwoLineText } from '../../kit/surfaces/TwoLineText.tsx'
import { isEven } from './DrawerSum.tsx'

/**
 * The cut comes after sorting and before the figures are made, so `dayFigures` runs for at most
 * this many days.
 */
const mostShown = 10

/**
 * `day` is a time in milliseconds and also the row's key, so two rows must not share a day.
 */
interface ClosedDay {
  day: number
  counted: number
  note: string
  difference: number
}

/** The most recently closed days, each with its surplus or shortage. */
export function ClosedDays({ onDay }: { onDay: (day: number) => void }) {
  const shop = useShopController()
  // These three reads redraw the list on a change and serve as the memo's dependencies; without
  // them the differences would go stale.
  const sales = useShop((shop) => shop.sales)
  const expenses = useShop((shop) => shop.expenses)
  const docs = useShop((shop) => shop.docs)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the figures are made of these lists
  const days = useMemo(
    () =>
      docs
        .of(dayClosings)
        .rows.filter((closing) => closing.closed)
        .toSorted((a, b) => (a.uid < b.uid ? 1 : -1))
        .slice(0, mostShown)
        .map(({ uid, opening, counted, note }): ClosedDay => {
          // The uid is the prefix followed by the day's key; cutting off the prefix leaves what
          // `dayStart` reads.
          const day = dayStart(uid.slice(dayClosings.prefix.length))
          // Positive is a surplus: 5,200 counted against 5,000 expected gives 200, and 4,900 gives
          // -100. The expected cash is not stored with a closing, so a sale changed afterwards
          // shifts the result.
          return { day, counted, note, difference: roundMoney(counted - dayFigures(shop, day, opening).expected) }
        }),
    [shop, sales, expenses, docs],
  )
  // Must stay below the hooks, since React needs the same hooks on every render.
  if (days.length === 0) return null
  return (
    <SectionCard title="Pichle band din" flush>
      <VirtualList rows={days} rowKey={({ day }) => day} rowHeight={52} onOpen={({ day }) => onDay(day)}>
        {({ day, counted, note, difference }) => (
          <ListRow>
            <TwoLineText title={dateText(day)} sub={[`Gina ${money(counted)}`, note].filter(Boolean).join(' • ')} />
            <Text size="heading" tone={isEven(difference) ? 'success' : difference > 0 ? 'warning' : 'danger'}>
              {isEven(difference) ? 'Barabar' : (difference > 0 ? '+' : '') + amountText(difference)}
            </Text>
          </ListRow>
        )}
      </VirtualList>
    </SectionCard>
  )
}
