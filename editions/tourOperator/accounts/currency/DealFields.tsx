/*
 * Turns a stored currency deal into form text, draws the fields that edit it, and turns the text
 * back into an entry for saving. typedDeal supplies the starting values, DealFields binds them to
 * the form, and dealEntry parses them, both for the preview on each render and for the caller's
 * save. The cost rate and profit shown here are only a preview: they are not part of the entry,
 * and saveForexDeal works out its own.
 */
import { amountText } from '#core/formats/numberText.ts'
import { textChoices } from '#kit/buttons/Chips.tsx'
import { Segmented } from '#kit/buttons/Segmented.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { money } from '#kit/formats/money.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import type { FormState } from '#kit/overlays/openForm.tsx'
import { bound } from '#kit/shapes/usePageForm.ts'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { useAgency } from '../../access/agency.ts'
import { todayText } from '../../access/dates.ts'
import { EntryDayField } from '../../access/EntryDayField.tsx'
import { hiddenFigure, useCostVisible } from '../../access/Profit.tsx'
import { listAgencyRecords } from '../../access/record.ts'
import { suppliers } from '../../parties/supplier.ts'
import { paymentModes } from '../../posting/accounts.ts'
import { accountOf, WayFields, wayOf } from '../../travel/payments/WayFields.tsx'
import {
  type CurrencyDeal,
  costRateOn,
  currencyDeals,
  currencyLabels,
  dealTypeLabels,
  forexPositions,
} from './currencyDeal.ts'
import type { DealEntry } from './operations.ts'

/**
 * A new deal starts from the record's defaults with SAR as currency, but its amount and rate stay
 * empty so that the hints show instead of zeros. A stored amount of 1000 becomes "1000.00" and a
 * rate of 75.5 becomes "75.5000".
 */
export function typedDeal(stored?: CurrencyDeal) {
  const deal = stored ?? currencyDeals.make({ currency: 'SAR' })
  const { type, currency, supplier, phone, date, description } = deal
  return {
    ...{ type, currency, supplier, phone, date, description },
    ...wayOf(deal.pay_mode, deal.acc),
    amount: stored?.amount.toFixed(2) ?? '',
    rate: stored?.rate.toFixed(4) ?? '',
    customer: deal.customer_name,
  }
}

/**
 * Follows from what typedDeal returns, so a field added there is known to the form and to
 * dealEntry at once.
 */
type TypedDeal = ReturnType<typeof typedDeal>

/**
 * The preview and the save both read the form through this, so the same text gives the same
 * numbers in both. An empty date is passed on as it is; saveForexDeal then takes its own current
 * day.
 */
export const dealEntry = (typed: TypedDeal): DealEntry => ({
  type: typed.type,
  currency: typed.currency,
  amount: numberIn(typed.amount),
  rate: numberIn(typed.rate),
  supplier: typed.supplier,
  customer_name: typed.customer.trim(),
  phone: typed.phone.trim(),
  date: typed.date,
  pay_mode: typed.mode,
  acc: accountOf(typed),
  description: typed.description.trim(),
})

const typeChoices = (['Sale', 'Buy'] as const).map((value) => ({ value, label: dealTypeLabels[value].toUpperCase() }))

/** The usual texts, and the deal's own when it is none of them. */
const including = (usual: readonly string[], own?: string) => [...new Set(own ? [...usual, own] : usual)]

/**
 * `edited` is the deal as stored, not as typed so far, and is left out for a new deal.
 */
interface Props {
  form: FormState<TypedDeal>
  edited?: CurrencyDeal
}

export function DealFields({ form, edited, withPhone }: Props & { withPhone?: boolean }) {
  const { shop } = useAgency()
  // An edited deal may hold a currency without a label. It is added as a choice under its bare
  // code; otherwise the dropdown could not show the deal's own value.
  const currencies = including(Object.keys(currencyLabels), edited?.currency)
  // Names, because a deal stores its supplier by name. The edited deal's own name is added below,
  // so a supplier who is no longer in the list keeps its choice.
  const dealers = listAgencyRecords(shop, suppliers).map(({ name }) => name)
  const { type } = form.values
  return (
    <>
      <Segmented
        label="Deal type"
        wide
        tall
        choices={typeChoices}
        value={type}
        onChange={(type) => form.set({ type })}
      />
      <Panes stackBelow={340}>
        <Dropdown
          label="Select Currency"
          choices={currencies.map((value) => ({ value, label: currencyLabels[value] ?? value }))}
          {...bound(form, 'currency')}
        />
        <NumberField label="Amount" hint="0" autoFocus={withPhone} {...bound(form, 'amount')} />
      </Panes>
      <RateAndValue form={form} edited={edited} />
      <Dropdown
        label="Select Supplier / Dealer (Optional)"
        choices={[
          { value: '', label: '-- None / Direct Counter --' },
          ...textChoices(including(dealers.sort(), edited?.supplier)),
        ]}
        {...bound(form, 'supplier')}
      />
      <Panes stackBelow={340}>
        <TextField label="Customer Name" {...bound(form, 'customer')} />
        {withPhone && <TextField label="Phone (optional)" hint="03xx-xxxxxxx" keys="tel" {...bound(form, 'phone')} />}
      </Panes>
      <Panes stackBelow={340}>
        <EntryDayField label="Date" {...bound(form, 'date')} />
        <WayFields
          label="Payment Mode"
          modes={including(paymentModes, edited?.pay_mode).map((value) => ({ value, label: value.toUpperCase() }))}
          way={form.values}
          onChange={form.set}
        />
      </Panes>
      <TextField label="Description" hint="Note…" {...bound(form, 'description')} />
    </>
  )
}

function RateAndValue({ form, edited }: Props) {
  const { shop } = useAgency()
  const seesCost = useCostVisible()
  const { type, currency, amount, rate, date } = dealEntry(form.values)
  // Only currencies that have a deal get a position. For others this is undefined, which hides the
  // vault line and leaves the cost rate to the fallbacks below.
  const position = forexPositions(shop).find((position) => position.currency === currency)
  // The units of a sale that is being edited go back into the vault first.
  const returned = edited?.type === 'Sale' && edited.currency === currency ? edited : undefined
  const today = todayText()
  // An empty date counts as today and so takes the current average. When that gives 0, because
  // nothing was bought, the cost rate stored with the edited sale is used, and failing that 0,
  // which the field shows as a dash.
  const average = (position && costRateOn(shop, position, date || today, today)) || returned?.cost_rate || 0
  // Selling 1,500 at 77 with an average of 76 gives 1,500. The tile shows this only for a sale,
  // and shows 0 until a rate is typed.
  const profit = (rate - average) * amount
  // Profit is hidden along with the cost rate, since either one gives away the other. The tile's
  // tone checks seesCost too, because its colour would tell a gain from a loss.
  const guarded = (text: string) => (seesCost ? text : hiddenFigure)
  return (
    <>
      <Panes shares={[1, 2]} stackBelow={340}>
        <NumberField label={`${type} Rate`} hint="0.00" {...bound(form, 'rate')} />
        <TextField
          label="Cost Rate"
          disabled
          value={guarded(average > 0 ? `${average.toFixed(4)}  (weighted avg)` : '—')}
          onChange={() => {}}
        />
      </Panes>
      <Grid columns={[2, 2]}>
        <StatTile label="Total Transaction Value" value={money(amount * rate)} />
        <StatTile
          label="Net Profit"
          value={type === 'Sale' ? guarded(money(rate > 0 ? profit : 0)) : '—'}
          valueTone={type === 'Sale' && seesCost && rate > 0 ? (profit < 0 ? 'danger' : 'success') : undefined}
        />
      </Grid>
      {type === 'Sale' && position && (
        <Text size="small" tone="muted">
          Vault mein mojood: {amountText(position.stock + (returned?.amount ?? 0))} {currency}
        </Text>
      )}
    </>
  )
}
