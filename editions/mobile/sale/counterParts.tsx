/*
 * Draws the three columns of the phone counter: the goods, the customer with his terms, and the
 * totals. None of them keeps a copy of the bill: they show the form's values and send changes back
 * to it. All amounts beyond a single line come from one calculation on the bill, so the
 * installment text and the slip agree. Which fields appear follows from the payment kind, the
 * exchange switch and the shop's settings.
 */
import { type ReactNode, useEffect, useRef } from 'react'
import { quantityText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import { unitDetailLine } from '#core/serials/imeiRecord.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { WarrantyPicker } from '#editions/generalStore/checkout/WarrantyPicker.tsx'
import { PaymentWay } from '#editions/generalStore/closing/PaymentWay.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import { Chips, textChoices } from '#kit/buttons/Chips.tsx'
import { Segmented } from '#kit/buttons/Segmented.tsx'
import { Stepper } from '#kit/buttons/Stepper.tsx'
import { Switch } from '#kit/buttons/Switch.tsx'
import { BillTotal } from '#kit/counter/BillTotal.tsx'
import { WorkPart } from '#kit/counter/WorkColumns.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { money } from '#kit/formats/money.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { useIsActive } from '#kit/frame/Stage.tsx'
import { focusField, hasKeyboard } from '#kit/keyboard/focus.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { Slip } from '#kit/surfaces/Slip.tsx'
import { signTone } from '#kit/theme/styling.ts'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { CustomerLookupCard } from '../forms/CustomerLookupCard.tsx'
import { ChipsField, ImeiField, ModelField, PtaChips } from '../forms/fields.tsx'
import type { BoundForm } from '../forms/useForm.ts'
import { UsedPhoneDetailsForm } from '../intake/UsedPhoneDetailsForm.tsx'
import { numberWord, unitNumberText } from '../phoneShop.ts'
import { mobileExtraFeaturesOn } from '../settings/mobileSettings.ts'
import { type MobileBill, mobileBillFigures, type UnitLine, withAccessory, withGoods } from './mobileBill.ts'

type Form = BoundForm<MobileBill>

/**
 * Takes a function from the current bill to the next one, so that two changes in a row build on
 * each other instead of the second undoing the first.
 */
export type ChangeBill = (change: (bill: MobileBill) => MobileBill) => void

interface GoodsProps {
  form: Form
  showsCost: boolean
  /**
   * The result is ignored, so an async action can be passed as it is.
   */
  onUnit: () => unknown
  onAccessory: () => unknown
  onChange: ChangeBill
}

/** What the customer takes, and the phone that he gives for it. */
export function GoodsPart({ form, showsCost, onUnit, onAccessory, onChange }: GoodsProps) {
  const word = useShop(numberWord)
  const { units, extras, hasExchange } = form.values
  const chooser = useRef<HTMLButtonElement>(null)
  const isActive = useIsActive()
  const isEmpty = units.length + extras.length === 0
  // An empty bill waits for the next phone: at the start, and when the last customer's bill is closed.
  useEffect(() => {
    // Both conditions must hold. After a sale the form is emptied while the finished bill lies on
    // top, and the focus moves here once this page is active again. Without a keyboard nothing is
    // focused.
    if (isActive && isEmpty && hasKeyboard()) chooser.current?.focus()
  }, [isActive, isEmpty])
  // Puts a list in the line's place: one changed line for a new price, an empty list to remove it.
  // The line is found by identity, so it must be the very object that is on the bill; otherwise
  // nothing changes.
  const put = (line: UnitLine, next: UnitLine[]) =>
    onChange((bill) => withGoods(bill, { units: bill.units.flatMap((other) => (other === line ? next : other)) }))
  // Cards are keyed by the unit's uid, so typing a price replaces the line but keeps its card and
  // the cursor. The stepper gives the new quantity while withAccessory takes the difference: going
  // from 2 to 5 passes 3, and from 2 to 1 passes −1.
  return (
    <WorkPart label="Maal">
      <Stack gap={8}>
        <SectionTitle>Mobiles ({word})</SectionTitle>
        {units.map((line) => (
          <UnitCard
            key={line.unit.uid}
            line={line}
            showsCost={showsCost}
            onPrice={(price) => put(line, [{ ...line, price }])}
            onRemove={() => put(line, [])}
          />
        ))}
        <Button
          icon="phone"
          ref={chooser}
          label={units.length > 0 ? 'Aur mobile' : `Mobile chunein (${word})`}
          enter="skip"
          onPress={onUnit}
        />
      </Stack>
      <Stack gap={8}>
        <SectionTitle>Accessories (charger, cover...)</SectionTitle>
        {extras.map(({ product, quantity, rate }) => (
          <Stack key={product.id} row justify="space-between">
            <TwoLineText
              title={product.name}
              sub={`${money(rate)} x ${quantityText(quantity)} = ${money(rate * quantity)}`}
            />
            <Stepper
              label={product.name}
              value={quantity}
              onChange={(next) => onChange((bill) => withAccessory(bill, product, next - quantity))}
            />
          </Stack>
        ))}
        <Button icon="accessories" label="Accessory chunein" enter="skip" onPress={onAccessory} />
      </Stack>
      <Stack>
        <NumberField label="Discount (Rs)" {...form.bind('discount')} />
        <Switch label="Purana phone exchange mein" on={hasExchange} onChange={(on) => form.set({ hasExchange: on })} />
        {hasExchange && <ExchangeFields form={form} word={word} />}
      </Stack>
    </WorkPart>
  )
}

interface UnitProps {
  line: UnitLine
  showsCost: boolean
  /**
   * The price stays text as typed, so a half-typed number is not changed under the cursor. It is
   * turned into a number where it is reckoned with.
   */
  onPrice: (price: string) => void
  onRemove: () => void
}

function UnitCard({ line: { unit, price }, showsCost, onPrice, onRemove }: UnitProps) {
  const shop = useShopController()
  const priceField = useRef<HTMLInputElement & HTMLTextAreaElement>(null)
  // A phone that has just come onto the bill is priced next.
  useEffect(() => {
    // Runs once, when the card appears. Later price changes must not pull the focus back from
    // another field.
    if (hasKeyboard()) focusField(priceField.current)
  }, [])
  // Bought for 1000 and priced at 900 gives −100, shown as a loss of 100 with the sign turned. A
  // price equal to the cost counts as a profit of 0. The text is shown once the price is above 0,
  // so an empty field does not look like a loss.
  const profit = numberIn(price) - unit.purchasePrice
  const outcome = profit < 0 ? `Khareed se kam! Nuqsan ${money(-profit)}` : `Munafa ${money(profit)}`
  return (
    <Card flat space="small">
      <Stack gap={8}>
        <Stack row justify="space-between" align="flex-start">
          <div>
            <Text size="name">{unit.model}</Text>
            <Text size="label">
              {dotted(
                unitNumberText(shop, unit),
                unitDetailLine(unit),
                showsCost && `Khareed ${money(unit.purchasePrice)}`,
              )}
            </Text>
          </div>
          <Button size="small" icon="close" iconOnly label={`${unit.model} hatayein`} enter="skip" onPress={onRemove} />
        </Stack>
        <NumberField ref={priceField} label="Qeemat" value={price} onChange={onPrice} />
        {showsCost && numberIn(price) > 0 && (
          <Text size="label" tone={signTone(profit)}>
            {outcome}
          </Text>
        )}
      </Stack>
    </Card>
  )
}

/**
 * Shown only while the exchange switch is on. Turning it off sets just the flag and leaves the
 * typed values in the form, so code that reads the old phone's fields has to check hasExchange
 * first, as the scan handling does.
 */
const ExchangeFields = ({ form: { values, set, bind }, word }: { form: Form; word: string }) => (
  <>
    <ModelField label="Purane phone ka model" autoFocus {...bind('oldModel')} />
    <Panes stackBelow={340} shares={[3, 2]}>
      <ImeiField label={word} {...bind('oldImei')} />
      <NumberField label="Kitne ka liya" {...bind('oldPrice')} />
    </Panes>
    <PtaChips {...bind('oldPta')} />
    <Chips label="Halat" choices={textChoices(['Used', 'Box Pack', 'Refurbished'])} {...bind('oldCondition')} />
    <UsedPhoneDetailsForm values={values} set={set} used />
  </>
)

/**
 * The value steers the fields below: anything but cash asks for the customer's name and the amount
 * paid now, and an installment plan also needs his number.
 */
const payments = [
  { value: 'cash', label: 'Poore mile' },
  { value: 'udhaar', label: 'Udhaar' },
  { value: 'qist', label: 'Qist' },
]
/**
 * The values are numbers and the labels text, because the chosen months are stored as a number.
 */
const planMonths = [3, 4, 6, 8, 10, 12].map((value) => ({ value, label: String(value) }))

/** Who buys, with what warranty, and how he pays. */
export function TermsPart({ form: { values, set, bind } }: { form: Form }) {
  const hasExtras = useShop(mobileExtraFeaturesOn)
  const isPlan = values.payment === 'qist'
  // Both come from the calculation the slip uses, so the plan's text shows the same remainder as
  // the slip beside it.
  const { remainder, monthly } = mobileBillFigures(values)
  // One form value that is shown in one of two places: under the customer for cash and udhaar if
  // the extra features are on, or within the plan whatever that setting. A CNIC typed before the
  // payment kind is switched is therefore still there afterwards.
  const cnicField = (label: string) => <TextField label={label} keys="numeric" isPrivate {...bind('cnic')} />
  return (
    <WorkPart label="Customer aur payment">
      <Stack gap={8}>
        <SectionTitle>Customer</SectionTitle>
        <CustomerLookupCard values={values} set={set} needsName={values.payment !== 'cash'} needsNumber={isPlan} />
        {hasExtras &&
          !isPlan &&
          cnicField(values.hasExchange ? 'Customer CNIC (exchange ke liye zaroori)' : 'Customer CNIC (optional)')}
      </Stack>
      <Stack gap={8}>
        <SectionTitle>Warranty</SectionTitle>
        <WarrantyPicker value={values} onChange={set} allowsDays />
      </Stack>
      <Stack gap={8}>
        <SectionTitle>Payment</SectionTitle>
        <Segmented label="Payment" wide choices={payments} {...bind('payment')} />
        {values.payment !== 'cash' && (
          <NumberField label={isPlan ? 'Advance (down payment)' : 'Abhi kitne mile'} {...bind('paidNow')} />
        )}
        <PaymentWay {...bind('method')} />
        {isPlan && (
          <>
            <ChipsField
              label="Kitne mahine"
              choices={planMonths}
              value={values.months}
              onChange={(months) => set({ months })}
            />
            <Panes stackBelow={300}>
              {cnicField('Customer CNIC')}
              <TextField label="Zamin (guarantor)" {...bind('guarantor')} />
            </Panes>
            <InfoBox icon="calendar">
              Qist: {money(remainder)} / {values.months} mahine = {money(monthly)} har mahine
            </InfoBox>
          </>
        )}
      </Stack>
    </WorkPart>
  )
}

/**
 * Shows the bill from its full sum down to what the customer still has to give. The foot is where
 * the counter puts its bill button when it is not at the bottom of the page.
 */
export function TotalsSlip({ bill, showsCost, foot }: { bill: MobileBill; showsCost: boolean; foot: ReactNode }) {
  const { subtotal, discount, total, exchange, paidNow, remainder, cost } = mobileBillFigures(bill)
  // The exchange phone is listed below the bill's total, like a payment, so it lowers what the
  // customer gives but not the profit. With a total of 2500 and a cost of 2000 the profit row says
  // 500, with or without an exchange. At a total equal to the cost it says 0 and is not marked as
  // a loss.
  return (
    <Slip foot={foot}>
      <Stack gap={0}>
        <KeyValueRow label="Kul" value={<Money amount={subtotal} />} />
        {discount > 0 && <KeyValueRow label="Discount" tone="danger" value={<Money amount={discount} sign="−" />} />}
        <KeyValueRow label="Bill" value={<Money amount={total} />} />
        {exchange > 0 && (
          <KeyValueRow label="Exchange phone" tone="danger" value={<Money amount={exchange} sign="−" />} />
        )}
        {bill.payment !== 'cash' && <KeyValueRow label="Abhi mile" value={<Money amount={paidNow} sign="−" />} />}
      </Stack>
      <BillTotal stacked label="Customer dega" amount={remainder} decimals={0} />
      {showsCost && (
        <KeyValueRow
          label="Munafa"
          tone={total < cost ? 'danger' : 'success'}
          value={<Money amount={total - cost} />}
        />
      )}
    </Slip>
  )
}
