import { useShop } from '#core/shop/useShop.ts'
import { FarePartsBox } from '#editions/shared/airTickets/ticketFields.tsx'
import { textChoices } from '#kit/buttons/Chips.tsx'
import { Switch } from '#kit/buttons/Switch.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { money } from '#kit/formats/money.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { bound } from '#kit/shapes/usePageForm.ts'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { signTone } from '#kit/theme/styling.ts'
import { addDays, displayDate, todayText } from '../../../access/dates.ts'
import { useCostVisible } from '../../../access/Profit.tsx'
import { advanceHelp } from '../../../posting/payment.ts'
import { ticketPaid, ticketPending } from '../../payments/openDues.ts'
import { isRefunded, ticketProfit, ticketStatuses } from '../ticket.ts'
import { draftTotals } from './ticketDraft.ts'
import type { SectionProps } from './travelSections.tsx'

/** The form's money as it stands. `due` is empty unless the ticket is sold on credit. */
export function useDraftMoney({ form: { values }, setup }: SectionProps) {
  const { edited } = setup
  const totals = draftTotals(values, setup)
  const received = useShop((shop) => (edited ? ticketPaid(shop, edited) : numberIn(values.recv)))
  // of a refunded one only the penalty was sold
  const refunded = edited && isRefunded(edited) ? edited : undefined
  const owed = useShop((shop) => refunded && ticketPending(shop, refunded))
  const earned = useShop((shop) => refunded && ticketProfit(shop, refunded))
  const isCredit = setup.has.tk_credit && values.pay_type === 'Credit'
  return {
    ...totals,
    received,
    pending: owed ?? Math.max(0, totals.sale - received),
    profit: useCostVisible() ? (earned ?? totals.sale - totals.cost) : undefined,
    due: isCredit ? displayDate(addDays(values.posting_date || todayText(), numberIn(values.terms))) || '—' : '',
  }
}

export function PriceSection({ form, setup }: SectionProps) {
  const { has, hidesCost, edited } = setup
  const { costBy, saleBy, cost, sale, profit, received, pending, due } = useDraftMoney({ form, setup })
  const price = (label: string, key: 'purchase' | 'sale', by: typeof saleBy, total: number) =>
    by === 'total' ? (
      <NumberField label={label} hint="0" {...bound(form, key)} />
    ) : (
      <StatTile label={label} value={money(total)} />
    )
  return (
    <SectionCard icon="payments" title="Fare aur payment">
      <Stack>
        {has.tk_fare && (
          <Switch
            label="Fare Breakup (base fare + tax + service fee)"
            detail={
              saleBy !== 'fare' &&
              'Switch ON karein to base fare, tax, service fee aur discount alag likh sakte hain — total khud banega.'
            }
            on={form.values.isFareOn}
            onChange={(isFareOn) => form.set({ isFareOn })}
          />
        )}
        {saleBy === 'fare' && (
          <FarePartsBox parts={form.values.fare} onChange={(fare) => form.set({ fare })} hideCost={hidesCost} />
        )}
        <Panes>
          {!hidesCost && price('Ticket Purchase Price (Rs.)', 'purchase', costBy, cost)}
          {price('Ticket Sale Price (Rs.) *', 'sale', saleBy, sale)}
          {profit !== undefined && (
            <StatTile label="Net Profit (Auto)" value={money(profit)} valueTone={signTone(profit)} />
          )}
        </Panes>
        {has.tk_credit && (
          <Panes>
            <Dropdown label="Payment Type" choices={textChoices(['Full', 'Credit'])} {...bound(form, 'pay_type')} />
            {due !== '' && (
              <NumberField whole label="Credit Terms (days)" hint="7" maxLength={4} {...bound(form, 'terms')} />
            )}
            {due !== '' && <StatTile label="Due Date" value={due} />}
          </Panes>
        )}
        {edited ? (
          <Panes>
            <Dropdown
              label="Status"
              choices={textChoices([...new Set([...ticketStatuses, edited.status, form.values.status])])}
              {...bound(form, 'status')}
            />
            <StatTile label="Received / Pending" value={`${money(received)} / ${money(pending)}`} />
          </Panes>
        ) : (
          <Panes>
            <NumberField label="Amount Received (Rs.)" hint="0" help={advanceHelp} {...bound(form, 'recv')} />
            <StatTile label="Pending Amount (Rs.)" value={money(pending)} />
          </Panes>
        )}
      </Stack>
    </SectionCard>
  )
}
