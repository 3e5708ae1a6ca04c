import { accepted } from '#core/database/refusal.ts'
import { systemSource } from '#core/database/source.ts'
import { sameName } from '#core/formats/texts.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { BillViewScreen } from '#editions/generalStore/bills/BillViewScreen.tsx'
import { agreesToUdhaar } from '#editions/generalStore/checkout/confirmSale.ts'
import { PaymentWay } from '#editions/generalStore/closing/PaymentWay.tsx'
import { CustomerField } from '#editions/generalStore/khata/CustomerField.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import { Checkbox } from '#kit/buttons/Checkbox.tsx'
import { Chips, textChoices } from '#kit/buttons/Chips.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { money } from '#kit/formats/money.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { Page } from '#kit/frame/Page.tsx'
import { usePage } from '#kit/frame/PageStack.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { formShortcuts } from '#kit/overlays/openForm.tsx'
import { useShortcuts } from '#kit/shortcuts/useShortcuts.ts'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { signTone } from '#kit/theme/styling.ts'
import { Money } from '#kit/typography/Money.tsx'
import { useCustomerFilling } from '../forms/CustomerLookupCard.tsx'
import { Columns, FormCard, ModelField, SupplierField } from '../forms/fields.tsx'
import { type BoundForm, checkAmounts, useForm, useSaving } from '../forms/useForm.ts'
import { mobileCalls } from '../phoneShop.ts'
import { costModes, serviceRecords, serviceTypes } from './services.ts'

const newService = () => ({
  uid: serviceRecords.newId(),
  saleUid: systemSource.newUid(),
  type: serviceTypes[0],
  costMode: 'cash',
  isPartPaid: false,
  method: 'cash',
  ...{
    detail: '',
    customerName: '',
    phone: '',
    device: '',
    charge: '',
    cost: '',
    supplierName: '',
    paid: '',
    note: '',
  },
})

type Form = BoundForm<ReturnType<typeof newService>>

export function ServiceEntryScreen() {
  const shop = useShopController()
  const { replace } = usePage()
  const form = useForm(newService)
  const { values, set, bind } = form
  const { typePhone, typeName, leaveName } = useCustomerFilling(values, set)
  const [busy, run] = useSaving()
  const [charge, cost] = [values.charge, values.cost].map(numberIn)

  const save = () =>
    run(async () => {
      const { isPartPaid, method, ...typed } = values
      checkAmounts(typed.charge, typed.cost, typed.paid)
      const paid = isPartPaid ? numberIn(typed.paid) : charge
      if (!(await agreesToUdhaar(shop, typed.customerName, charge - paid, typed.phone))) return
      const sale = accepted(
        await mobileCalls(shop).saveService({ ...typed, charge, cost, paid, byBank: method === 'bank' }),
      )
      replace(<BillViewScreen id={sale.id} afterCheckout />)
    })
  useShortcuts(formShortcuts, { 'form.save': save })

  return (
    <Page
      title="Nayi service"
      bottom={
        <Button kind="primary" size="main" icon="save" label="Save + bill" enter="save" busy={busy} onPress={save} />
      }
    >
      <Columns>
        <FormCard title="Kya kaam kiya" icon="service">
          <Chips label="Service" choices={textChoices(serviceTypes)} {...bind('type')} />
          <TextField label="Tafseel (misal: Windows 11, Gmail account, Samsung FRP)" autoFocus {...bind('detail')} />
          <CustomerField
            label="Customer naam (khali = Walk-in)"
            value={values.customerName}
            onChange={typeName}
            onLeave={leaveName}
          />
          <Panes>
            <TextField label="Mobile no." keys="tel" isPrivate value={values.phone} onChange={typePhone} />
            <ModelField label="Mobile / PC model" {...bind('device')} />
          </Panes>
        </FormCard>
        <Stack>
          <MoneyFields form={form} />
          <Grid columns={[3, 3]} gap={8}>
            <StatTile label="Charges" value={<Money amount={charge} />} />
            <StatTile label="Kharcha" value={<Money amount={cost} />} valueTone="danger" />
            <StatTile label="Munafa" value={<Money amount={charge - cost} />} valueTone={signTone(charge - cost)} />
          </Grid>
        </Stack>
      </Columns>
    </Page>
  )
}

const modes = Object.entries(costModes).map(([value, label]) => ({ value, label }))

function MoneyFields({ form: { values, set, bind } }: { form: Form }) {
  const earlier = useDocs(serviceRecords)
    .where('type', values.type)
    .find(({ detail }) => sameName(detail, values.detail))
  const cost = numberIn(values.cost)
  const effects: Record<string, string> = {
    udhaar: `Supplier ke khate mein ${money(cost)} jud jayega (dena).`,
    cash: `Galle se ${money(cost)} kam honge. Supplier likha to uske khate mein bhi entry.`,
    none: 'Pehle se khareede credits - galla / khata par asar nahi, sirf munafa mein minus.',
  }
  return (
    <FormCard title="Paise" icon="cash_in">
      <NumberField
        label="Charges (customer se)"
        hint={earlier && `Pichli dafa ${money(earlier.charge)}`}
        {...bind('charge')}
      />
      <NumberField
        label="Kharcha / server cost (agar hai)"
        hint={earlier?.cost ? `Pichli dafa ${money(earlier.cost)}` : '0 = sara munafa'}
        {...bind('cost')}
      />
      {cost > 0 && (
        <>
          <Chips label="Kharcha kaise diya" choices={modes} {...bind('costMode')} />
          <SupplierField
            label={`Supplier / server (${values.costMode === 'udhaar' ? 'zaroori' : 'optional'})`}
            help={effects[values.costMode]}
            {...bind('supplierName')}
          />
        </>
      )}
      <Checkbox
        label="Poore paise nahi mile (baqi udhaar)"
        checked={values.isPartPaid}
        onChange={(isPartPaid) => set({ isPartPaid })}
      />
      {values.isPartPaid && <NumberField label="Abhi kitne mile" {...bind('paid')} />}
      <PaymentWay {...bind('method')} />
      <TextField label="Note" {...bind('note')} />
    </FormCard>
  )
}
