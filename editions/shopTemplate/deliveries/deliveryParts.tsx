import { changedValues } from '#core/database/documents/docFamily.ts'
import { accepted, refusalOf } from '#core/database/refusal.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { StepBar } from '#kit/buttons/StepBar.tsx'
import type { PageAction } from '#kit/frame/Page.tsx'
import { useNarrowerThan } from '#kit/frame/widths.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirm } from '#kit/overlays/confirm.tsx'
import { inform } from '#kit/overlays/notice.ts'
import { Money } from '#kit/typography/Money.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { type TradeStore, untilLoaded } from '../BooksStore.ts'
import { openBill } from '../bills/BillView.tsx'
import { customerName } from '../parties/balances.ts'
import { pickCustomer } from '../parties/pickCustomer.ts'
import { useTrade } from '../useBooks.ts'
import { type DeliveryOrder, isOld, stepTones } from './delivery.ts'
import type { DeliveryValues } from './deliveryWrites.ts'

// What the lists and forms of dealer orders and of deliveries have in common.

interface RowProps {
  delivery: DeliveryOrder
  /** follows the number in the title */
  whom: string
  detail?: string
  /** who carries the goods */
  carrier: string
  amount: number
  actions: readonly (PageAction | false)[]
}

/** One delivery in a list, with its steps and its papers. */
export function DeliveryRow({ delivery, whom, detail, carrier, amount, actions }: RowProps) {
  const { kind, db, bills } = useTrade()
  const isNarrow = useNarrowerThan(600)
  const { numberText, steps } = kind.delivery
  const { uid, no, step, items, bill } = delivery
  const showBill: PageAction = { label: 'Bill', icon: 'sales_list', run: () => openBill(bill) }
  const buttons = [!!bills.get(bill) && showBill, ...actions].filter((action) => !!action)
  return (
    <Stack grow>
      <Panes stackBelow={760} gap={12}>
        <Stack gap={4}>
          <Stack row>
            <TwoLineText title={`${numberText(no)} • ${whom}`} sub={detail} />
            {amount > 0 && (
              <Text size="lineTotal">
                <Money amount={amount} />
              </Text>
            )}
            {!isNarrow && <Pill tone={stepTones[step]}>{steps[step]}</Pill>}
          </Stack>
          <Text twoLines>{items}</Text>
          <Text size="label" oneLine>
            {carrier}
          </Text>
        </Stack>
        <Stack gap={8}>
          <StepBar
            label={numberText(no)}
            steps={steps}
            step={step}
            onChange={async (step) => accepted(await db.changeDelivery(uid, { step }))}
          />
          <Stack row gap={8} wrap justify="end">
            {buttons.map(({ run, ...action }) => (
              <Button key={action.label} {...action} iconOnly={isNarrow} size="small" onPress={run} />
            ))}
          </Stack>
        </Stack>
      </Panes>
    </Stack>
  )
}

interface CustomerProps {
  books: TradeStore
  cust: string
  /** stands on the button until one is chosen */
  none: string
  onPick: (cust: string) => void
}

export function CustomerButton({ books, cust, none, onPick }: CustomerProps) {
  const pick = async () => {
    const picked = await pickCustomer(books)
    if (picked) onPick(picked)
  }
  return <Button wide icon="user" label={cust ? customerName(books, cust) : none} onPress={pick} />
}

/**
 * The `save` of a delivery's form. Of an `edited` one only the changed keys are written, so that a step or a driver
 * set on another device stays. Answers a refusal.
 */
export function deliverySaver({ db, kind }: TradeStore, edited?: DeliveryValues & { uid: string }) {
  const newId = kind.families.deliveries.newId()
  return async (values: DeliveryValues): Promise<string | undefined> => {
    if (!edited) return refusalOf(await db.addDelivery(newId, values))
    return refusalOf(await db.changeDelivery(edited.uid, changedValues(edited, values)))
  }
}

/** Takes the old deliveries off the list. `title` follows their count in the question. */
export async function clearOldDeliveries(books: TradeStore, texts: Record<'none' | 'title' | 'text', string>) {
  await untilLoaded(books)
  const old = books.deliveries.rows.filter((delivery) => isOld(delivery, Date.now())).map(({ uid }) => uid)
  if (old.length === 0) return inform(texts.none)
  if (await confirm({ title: `${old.length} ${texts.title}`, text: texts.text, yes: 'Haan' }))
    accepted(await books.db.clearDeliveries(old))
}
