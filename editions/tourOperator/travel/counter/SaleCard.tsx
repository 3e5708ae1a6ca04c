import type { RefObject } from 'react'
import { formatDate } from '#core/formats/dates.ts'
import { amountText, quantityText } from '#core/formats/numberText.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { textChoices } from '#kit/buttons/Chips.tsx'
import { Segmented } from '#kit/buttons/Segmented.tsx'
import { Stepper } from '#kit/buttons/Stepper.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { money } from '#kit/formats/money.ts'
import { typedNumber } from '#kit/formats/typedNumber.ts'
import { keepInSight } from '#kit/keyboard/useListCursor.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { openForm } from '#kit/overlays/openForm.tsx'
import { Slip } from '#kit/surfaces/Slip.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { signTone } from '#kit/theme/styling.ts'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { useFromBooks } from '../../access/agency.ts'
import { useCostVisible } from '../../access/Profit.tsx'
import { findRecord } from '../../access/record.ts'
import { PartyPicker } from '../../parties/PartyPicker.tsx'
import { parties } from '../../parties/party.ts'
import { ItemThumbnail } from '../inventory/itemParts.tsx'
import { nextRecordNo } from '../payments/documentNumbers.ts'
import { partyBalanceOf, partyBalanceText } from '../payments/partyBalance.ts'
import { BankField } from '../payments/WayFields.tsx'
import { tickets } from '../tickets/ticket.ts'
import { counterModes, posSaleNumber, posSales } from './posSale.ts'
import { type Counter, mostOf } from './useCounter.ts'

interface Props {
  counter: Counter
  receivedField: RefObject<(HTMLInputElement & HTMLTextAreaElement) | null>
  /** scrolls to the line that was added last; where the page scrolls as a whole, the items would run away */
  keepsInSight: boolean
  onCharge: () => Promise<void>
}

export function SaleCard(props: Props) {
  const { counter } = props
  const { lines } = counter.figures
  const number = useFromBooks((shop) =>
    shop.docs.loaded(posSales) ? posSaleNumber({ no: nextRecordNo(shop, posSales) }) : '…',
  )
  return (
    <Slip foot={<Checkout {...props} />}>
      <Stack gap={8}>
        <Stack row justify="space-between">
          <Text size="heading" as="h2">
            Sale #{number}
          </Text>
          <Pill>{formatDate(Date.now(), 'HH:mm')}</Pill>
        </Stack>
        <Customer {...counter} />
        {lines.length === 0 && <Text tone="muted">Item par click karein — cart mein aa jayega.</Text>}
        {lines.map((line) => (
          <div
            key={line.item.uid}
            ref={props.keepsInSight && line.item.uid === counter.latest ? keepInSight : undefined}
          >
            <CartLine {...line} setLine={counter.setLine} />
          </div>
        ))}
        <Totals {...counter} />
        <Text size="label" align="center">
          Receipt par aap ka logo • 80mm / A4 / WhatsApp PNG
        </Text>
      </Stack>
    </Slip>
  )
}

function Checkout({ counter, receivedField, onCharge }: Props) {
  const { cart, figures, set } = counter
  const change = figures.received - figures.total
  return (
    <Stack gap={8}>
      <KeyValueRow label="TOTAL" value={money(figures.total)} total />
      <Segmented
        label="Payment"
        wide
        uneven
        choices={textChoices(counterModes)}
        value={cart.mode}
        onChange={(mode) => set({ mode })}
      />
      {['Bank', 'EasyPaisa'].includes(cart.mode) && <BankField value={cart.bank} onChange={(bank) => set({ bank })} />}
      <Panes stackBelow={240}>
        <NumberField
          ref={receivedField}
          label="Abhi mila"
          hint={cart.mode === 'Udhaar' ? '0' : amountText(figures.total)}
          value={cart.received}
          onChange={(received) => set({ received })}
          onSubmit={onCharge}
        />
        <StatTile
          label={change < 0 ? 'Khate mein (Lena)' : 'Wapas (change)'}
          value={money(Math.abs(change))}
          valueTone={signTone(change)}
        />
      </Panes>
      <Panes shares={[1, 2]} stackBelow={240}>
        <Button label="Clear" enter="skip" onPress={counter.clear} />
        <Button label="Charge & Print" icon="printer" kind="primary" onPress={onCharge} />
      </Panes>
    </Stack>
  )
}

function Customer({ cart, set }: Counter) {
  const balance = useFromBooks((shop) => {
    const party = findRecord(shop, parties, cart.partyId)
    return party && shop.docs.loaded(tickets, posSales) ? partyBalanceOf(shop, party) : undefined
  }, cart.partyId)
  const field = { label: 'Customer', hideLabel: true }
  return (
    <Stack gap={8}>
      <Segmented<typeof cart.customer>
        label="Kis ko"
        wide
        choices={[
          { value: 'walk', label: 'Walk-in' },
          { value: 'khata', label: 'Agent / Customer' },
        ]}
        value={cart.customer}
        onChange={(customer) => set({ customer })}
      />
      {cart.customer === 'walk' ? (
        <TextField
          {...field}
          hint="Customer naam / phone (optional)"
          value={cart.walkInName}
          onChange={(walkInName) => set({ walkInName })}
        />
      ) : (
        <PartyPicker
          {...field}
          hint="Agent / Customer chunein — search bhi"
          value={cart.partyId}
          onChange={(partyId) => set({ partyId })}
        />
      )}
      {cart.customer === 'khata' && cart.partyId && (
        <Text size="small" tone={isDue(balance ?? 0) ? 'danger' : 'muted'}>
          Pehle ka balance: {balance === undefined ? '…' : partyBalanceText(balance)}
        </Text>
      )}
    </Stack>
  )
}

function CartLine({ item, qty, rate, setLine }: Counter['figures']['lines'][number] & Pick<Counter, 'setLine'>) {
  const changeRate = () =>
    openForm({
      title: `Rate badlein — ${item.name}`,
      width: 380,
      values: { rate: String(rate) },
      fields: ({ values, set }) => (
        <NumberField label="Rate (Rs.)" autoFocus value={values.rate} onChange={(rate) => set({ rate })} />
      ),
      save: (typed) => {
        const rate = typedNumber(typed.rate)
        if (rate === undefined) return 'Rate likhein.'
        setLine(item, { price: rate })
      },
    })
  return (
    <Stack gap={0}>
      <Stack row gap={8}>
        <ItemThumbnail item={item} size={24} />
        <Stack grow>
          <Text size="name">{item.name}</Text>
        </Stack>
        <Text size="name">{amountText(qty * rate)}</Text>
      </Stack>
      <Stack row gap={0} wrap>
        <Stack row grow>
          <Button
            kind="link"
            size="small"
            enter="skip"
            label={`${money(rate)} / ${item.unit}  ✎`}
            onPress={changeRate}
          />
        </Stack>
        <Stepper label={item.name} value={qty} max={mostOf(item)} onChange={(qty) => setLine(item, { qty })} />
        <Button
          kind="quiet"
          size="small"
          enter="skip"
          iconOnly
          icon="close"
          label={`${item.name} hatayein`}
          onPress={() => setLine(item, { qty: 0 })}
        />
      </Stack>
    </Stack>
  )
}

function Totals({ cart, figures, set }: Counter) {
  const showsCost = useCostVisible()
  const { count, subtotal, profit } = figures
  return (
    <Stack gap={0}>
      <KeyValueRow label={`Subtotal (${quantityText(count)} items)`} value={amountText(subtotal)} />
      <Panes shares={[2, 1]} stackBelow={0}>
        <KeyValueRow label="Discount" value="" />
        <NumberField
          label="Discount"
          hideLabel
          size="small"
          hint="0"
          value={cart.discount}
          onChange={(discount) => set({ discount })}
        />
      </Panes>
      {showsCost && <KeyValueRow label="Profit (sirf owner ko)" value={money(profit)} tone={signTone(profit)} />}
    </Stack>
  )
}
