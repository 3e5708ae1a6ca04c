import { isDue } from '#core/formats/tolerances.ts'
import { Chips } from '#kit/buttons/Chips.tsx'
import { Switch } from '#kit/buttons/Switch.tsx'
import { DateField } from '#kit/fields/DateField.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { recordChoices } from '#kit/fields/namedChoices.ts'
import { TextField } from '#kit/fields/TextField.tsx'
import { TimeField } from '#kit/fields/TimeField.tsx'
import { counted } from '#kit/formats/numberWords.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { bound, type PageForm } from '#kit/shapes/usePageForm.ts'
import { Card } from '#kit/surfaces/Card.tsx'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { useToday } from '#shell/home/useToday.ts'
import { balanceTone } from '../khata/customerParts.tsx'
import type { PrintKhata } from '../khata/PrintKhata.ts'
import { eveningIn, orderGross, orders, orderTax, orderTotal, type PrintOrder } from '../orders/order.ts'
import { isBeingMade, statuses, statusStyles } from '../orders/status.ts'
import { PaymentMethodPicker } from '../payments/paymentParts.tsx'
import { shortNumberText } from '../records.ts'
import { staffMembers } from '../staff/staffMember.ts'
import { type OrderDraft, typedOrder } from './orderDraft.ts'

interface Props {
  khata: PrintKhata
  form: PageForm<OrderDraft>
  edited?: PrintOrder
}

/** From the sum of the lines down to what remains to be paid. */
export function OrderTotals({ khata, form, edited, taxPct }: Props & { taxPct: number }) {
  const { cust, rows, hasTax, method } = form.values
  const order = { ...typedOrder(form.values, taxPct), cancelled: edited?.cancelled }
  const [tax, total] = [orderTax(order), orderTotal(order)]
  const paid = edited ? khata.paidOn(khata.get(orders, edited.uid) ?? edited) : numberIn(form.values.advance)
  const open = Math.max(0, total - paid)
  const fromAdvance = Math.min(open, khata.advanceOf(cust))
  const remaining = open - fromAdvance
  return (
    <Card>
      <Stack gap={8}>
        <KeyValueRow label={`Kul (${counted(rows.length, 'line')})`} value={<Money amount={orderGross(order)} />} />
        <Panes stackBelow={0}>
          <NumberField label="Discount" size="small" {...bound(form, 'disc')} />
          {!edited && <NumberField label="Advance (abhi liya)" size="small" {...bound(form, 'advance')} />}
        </Panes>
        {!edited && paid > 0 && (
          <>
            <PaymentMethodPicker value={method} onChange={(method) => form.set({ method })} />
            {method !== 'cash' && <TextField label="Reference / TID (optional)" size="small" {...bound(form, 'ref')} />}
          </>
        )}
        {taxPct > 0 && (khata.settings.tax || form.start.hasTax) && (
          <Switch label={`Tax ${shortNumberText(taxPct)}%`} on={hasTax} onChange={(hasTax) => form.set({ hasTax })} />
        )}
        <div>
          {tax > 0 && <KeyValueRow label="Tax" value={<Money sign="+" amount={tax} />} />}
          <KeyValueRow label={<b>Total</b>} value={<Money amount={total} />} />
          {edited && <KeyValueRow label="Wusool ho chuka" tone="success" value={<Money sign="−" amount={paid} />} />}
          {isDue(fromAdvance) && (
            <KeyValueRow label="Advance se" tone="success" value={<Money sign="−" amount={fromAdvance} />} />
          )}
          <KeyValueRow label="Baqi" total tone={balanceTone(remaining)} value={<Money amount={remaining} />} />
        </div>
      </Stack>
    </Card>
  )
}

/** Delivery, status, staff, note and the bill's date. */
export function OrderDetails({ khata, form, edited }: Props) {
  const { due, status, staff, date } = form.values
  useToday()
  // A day that is chosen after none is promised for the evening, as in a new order.
  const setDay = (day: number) => form.set({ due: due > 0 ? day : day && eveningIn(0, day) })
  const offered = statuses.filter((one) => edited || isBeingMade(one))
  const people = khata.all(staffMembers).filter(({ uid, active }) => active || uid === staff)
  const time = new Date(due)
  return (
    <Card>
      <Stack gap={8}>
        <Panes stackBelow={330}>
          <DateField label="Delivery (din + waqt)" clearable value={due} onChange={setDay} />
          <TimeField
            label="Waqt"
            disabled={due <= 0}
            value={time.getHours() * 60 + time.getMinutes() || -1}
            onChange={(minutes) => form.set({ due: new Date(due).setHours(0, Math.max(0, minutes), 0, 0) })}
          />
        </Panes>
        <Chips
          label="Kaam ka haal"
          choices={offered.map((value) => ({ value, label: statusStyles[value].label }))}
          value={status}
          onChange={(status) => form.set({ status })}
        />
        {people.length > 0 && (
          <Dropdown
            label="Staff (kis ke paas)"
            choices={recordChoices(people, 'Koi nahi')}
            value={staff}
            onChange={(staff) => form.set({ staff })}
          />
        )}
        <TextField label="Note (optional)" lines={2} {...bound(form, 'note')} />
        <DateField label="Bill ki tareekh" value={date || Date.now()} onChange={(date) => form.set({ date })} />
      </Stack>
    </Card>
  )
}
