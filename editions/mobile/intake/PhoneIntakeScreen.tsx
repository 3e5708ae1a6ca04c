import { useRef } from 'react'
import { conditions, type ImeiRecord, imeiUnits } from '#core/serials/imeiRecord.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { PaymentWay } from '#editions/generalStore/closing/PaymentWay.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import { Chips, textChoices } from '#kit/buttons/Chips.tsx'
import { Segmented } from '#kit/buttons/Segmented.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField, type TextFieldProps } from '#kit/fields/TextField.tsx'
import { money } from '#kit/formats/money.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { Page } from '#kit/frame/Page.tsx'
import { usePage } from '#kit/frame/PageStack.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { useScans } from '#kit/keyboard/useScans.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirm } from '#kit/overlays/confirm.tsx'
import { formShortcuts } from '#kit/overlays/openForm.tsx'
import { KeyCap } from '#kit/shortcuts/KeyCap.tsx'
import { KeyHintsBar } from '#kit/shortcuts/KeyHintsBar.tsx'
import { menuShortcutPairs, useShortcutLabels } from '#kit/shortcuts/shortcuts.ts'
import { useShortcuts } from '#kit/shortcuts/useShortcuts.ts'
import { Text } from '#kit/typography/Text.tsx'
import { Columns, FormCard, ImeiField, looksLikeImei, ModelField, PtaChips, SupplierField } from '../forms/fields.tsx'
import { type BoundForm, useForm, useSaving } from '../forms/useForm.ts'
import { iqrarNamaPdf } from '../papers/phonePapers.ts'
import { hasSerials, imeiProblem, numberWord } from '../phoneShop.ts'
import { mobileFeatures } from '../settings/mobileSettings.ts'
import { SupplierPaymentFields } from './SupplierPaymentFields.tsx'
import { type IntakeValues, intakeValues, nextIntake, numberCheck, saveIntake } from './saveIntake.ts'
import { supplierUdhaarOf } from './supplierUdhaar.ts'
import { UsedPhoneDetailsForm } from './UsedPhoneDetailsForm.tsx'

type Form = BoundForm<IntakeValues>

/** Takes one phone into stock, from a supplier or from a person, or corrects a stored one. */
export function PhoneIntakeScreen({ unit, used = false }: { unit?: ImeiRecord; used?: boolean }) {
  const shop = useShopController()
  const { close } = usePage()
  const { keys, iqrarAsk } = useShop(mobileFeatures)
  const isPhone = useIsPhone()
  const form = useForm(() => intakeValues(unit, used))
  const { values, set, bind } = form
  const [busy, run] = useSaving()
  const keyOf = useShortcutLabels(formShortcuts)
  const imeiField = useRef<HTMLInputElement & HTMLTextAreaElement>(null)
  const isUsed = values.source !== 'supplier'

  const save = (next = false) =>
    run(async () => {
      if (!(await saveIntake(shop, values, unit && form.start))) return
      if (!unit && isUsed && iqrarAsk) await offerIqrarNama(shop, values.uid)
      if (!next) return close()
      form.reset(nextIntake(values))
      imeiField.current?.focus()
    })
  useShortcuts(
    formShortcuts,
    { 'form.save': () => save(), 'form.next': unit ? undefined : () => save(true) },
    { enabled: keys },
  )
  // A number that is scanned while another field has the focus still goes where it belongs.
  useScans((code, isCertain) => {
    const isStray = !values.imei && (looksLikeImei(code) || (isCertain && hasSerials(shop)))
    if (isStray) set({ imei: code })
    return isStray
  })

  return (
    <Page
      title={unit ? 'Mobile edit' : isUsed ? 'Purana phone khareedein' : `Mobile add (${numberWord(shop)})`}
      band={keys && <KeyHintsBar hints={menuShortcutPairs(formShortcuts).slice(0, unit ? 1 : 2)} />}
      bottom={
        <>
          {!unit && (
            <Button
              size="main"
              label="Save + agla"
              end={keys && !isPhone && <KeyCap keys={keyOf('form.next')} />}
              enter="skip"
              disabled={busy}
              onPress={() => save(true)}
            />
          )}
          <Button
            kind="primary"
            size="main"
            icon="save"
            label={unit ? 'Update' : 'Save'}
            enter="save"
            onPress={() => save()}
          />
        </>
      }
    >
      <Columns>
        <Stack>
          <FormCard title="Mobile" icon="phone">
            {!unit && (
              <Segmented
                label="Kahan se"
                wide
                choices={sources(hasSerials(shop))}
                value={values.source}
                onChange={(source) => set({ source, condition: source === 'used' ? 'Used' : 'New' })}
              />
            )}
            <ModelField label="Model" autoFocus offersLate={!unit} {...bind('model')} />
            <NumberFields form={form} imeiField={imeiField} isChecked={!busy && values.imei !== form.start.imei} />
          </FormCard>
          <DetailCard form={form} />
        </Stack>
        <Stack>
          <PriceCard form={form} isUsed={isUsed} isNew={!unit} />
          <FormCard
            title={isUsed ? 'Bechne wala (purana phone)' : 'Supplier'}
            icon={isUsed ? 'customers' : 'suppliers'}
          >
            {isUsed ? <SellerFields form={form} /> : <SupplierFields form={form} isNew={!unit} />}
            <UsedPhoneDetailsForm values={values} set={set} used={isUsed} unitUid={unit?.uid} />
            <TextField label="Note (optional)" {...bind('note')} />
          </FormCard>
        </Stack>
      </Columns>
    </Page>
  )
}

/** The seller signs it before he goes. */
async function offerIqrarNama(shop: ShopController, uid: string): Promise<void> {
  const unit = shop.docs.get(imeiUnits, uid)
  const text = 'Bechne wale ka iqrar nama (2 copies: dukaan + bechne wala) PDF bana kar print karein?'
  if (unit && (await confirm({ title: 'Iqrar nama?', text, no: 'Baad mein', yes: 'Haan, banayein' })))
    await iqrarNamaPdf(shop, unit)
}

export const UsedPhoneScreen = () => <PhoneIntakeScreen used />

const sources = (serials: boolean) => [
  { value: 'supplier', label: 'Supplier se' },
  { value: 'used', label: serials ? 'Purana Khareed' : 'Purana (used) phone' },
]

function NumberFields({
  form: { values, bind },
  imeiField,
  isChecked,
}: {
  form: Form
  imeiField: TextFieldProps['ref']
  isChecked: boolean
}) {
  const shop = useShopController()
  const serials = hasSerials(shop)
  const isComplete = values.imei.length >= (serials ? 4 : 15)
  const problem = isChecked && isComplete ? imeiProblem(shop, numberCheck(values)) : ''
  return (
    <Panes>
      <ImeiField
        ref={imeiField}
        label={serials ? 'Serial #' : 'IMEI 1 (15 hindse)'}
        error={problem || undefined}
        {...bind('imei')}
      />
      <ImeiField label={serials ? 'Serial 2 (optional)' : 'IMEI 2 (optional)'} {...bind('imei2')} />
    </Panes>
  )
}

const DetailCard = ({ form: { bind } }: { form: Form }) => (
  <FormCard title="Detail" icon="adjust">
    <Panes stackBelow={360}>
      <TextField label="RAM (6GB)" {...bind('ram')} />
      <TextField label="Storage (128GB)" {...bind('storage')} />
      <TextField label="Rang (color)" {...bind('color')} />
    </Panes>
    <PtaChips {...bind('pta')} />
    <Chips label="Halat" choices={textChoices(conditions)} {...bind('condition')} />
  </FormCard>
)

function PriceCard({ form: { values, bind }, isUsed, isNew }: { form: Form; isUsed: boolean; isNew: boolean }) {
  const [cost, price] = [values.purchasePrice, values.salePrice].map(numberIn)
  const profit = cost > 0 && price > 0 && (
    <Text tone={price >= cost ? 'success' : 'danger'}>Andaza munafa: {money(price - cost)}</Text>
  )
  return (
    <FormCard title="Qeemat" icon="rates" trailing={profit}>
      <Panes stackBelow={0}>
        <NumberField label={isUsed ? 'Kitne mein liya' : 'Khareed qeemat'} {...bind('purchasePrice')} />
        <NumberField label="Sale qeemat" {...bind('salePrice')} />
      </Panes>
      {isUsed && isNew && <PaymentWay {...bind('method')} />}
    </FormCard>
  )
}

const SellerFields = ({ form: { bind } }: { form: Form }) => (
  <Panes>
    <TextField label="Naam" {...bind('sellerName')} />
    <TextField label="CNIC" keys="numeric" isPrivate {...bind('sellerCnic')} />
    <TextField label="Mobile no." keys="tel" isPrivate {...bind('sellerPhone')} />
  </Panes>
)

const SupplierFields = ({ form: { values, set, bind }, isNew }: { form: Form; isNew: boolean }) => (
  <>
    <SupplierField label="Supplier naam" {...bind('supplier')} />
    {isNew && <SupplierPaymentFields values={values} set={set} />}
    {(values.payment === 'udhaar' || values.payment === 'part') && (
      <Text tone="warning">
        Supplier khata mein judega: {money(supplierUdhaarOf(values, numberIn(values.purchasePrice)))}
      </Text>
    )}
  </>
)
