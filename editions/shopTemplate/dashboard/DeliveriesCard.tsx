import { RowsCard } from '#editions/shared/dashboard/dashboardCards.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { openEntry } from '#shell/menu/MenuEntry.ts'
import { type DeliveryOrder, stepTones } from '../deliveries/delivery.ts'
import { booksEntries } from '../menu.ts'
import { useTrade } from '../useBooks.ts'

interface Props<Delivery> {
  title: string
  empty: string
  deliveries: readonly Delivery[]
  whom: (delivery: Delivery) => string
  detail: (delivery: Delivery) => string
}

/** The first five deliveries or dealer orders, and how far each has come. */
export function DeliveriesCard<Delivery extends DeliveryOrder>({ deliveries, whom, detail, ...card }: Props<Delivery>) {
  const { numberText, steps } = useTrade().kind.delivery
  const open = () => openEntry(booksEntries.del)
  return (
    <RowsCard
      {...card}
      all={{ open }}
      rows={deliveries.slice(0, 5)}
      onOpen={open}
      row={(delivery) => (
        <>
          <IconBadge icon="delivery" tone={stepTones[delivery.step]} size={34} round />
          <TwoLineText title={`${numberText(delivery.no)} • ${whom(delivery)}`} sub={detail(delivery)} />
          <Pill tone={stepTones[delivery.step]}>{steps[delivery.step]}</Pill>
        </>
      )}
    />
  )
}
