import { accepted, refuse } from '#core/database/refusal.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { imeiUnits, unitNumberKey } from '#core/serials/imeiRecord.ts'
import { imeiCheckDigitValid } from '#core/serials/imeiRules.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { tellRefusal } from '#kit/fields/leadToField.ts'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { money } from '#kit/formats/money.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { Page } from '#kit/frame/Page.tsx'
import { usePage } from '#kit/frame/PageStack.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { doubted } from '#kit/overlays/doubted.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { formShortcuts } from '#kit/overlays/openForm.tsx'
import { KeyHintsBar } from '#kit/shortcuts/KeyHintsBar.tsx'
import { menuShortcutPairs } from '#kit/shortcuts/shortcuts.ts'
import { useShortcuts } from '#kit/shortcuts/useShortcuts.ts'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { Columns, FormCard, ModelField, PtaChips, ScanLoopField, SupplierField } from '../forms/fields.tsx'
import { type BoundForm, checkAmounts, useForm, useSaving } from '../forms/useForm.ts'
import { allUnitsLoaded, hasSerials, imeiProblem, mobileCalls, numberWord } from '../phoneShop.ts'
import { mobileFeatures } from '../settings/mobileSettings.ts'
import { intakeDoubts } from './intakeChecks.ts'
import { SupplierPaymentFields } from './SupplierPaymentFields.tsx'
import { checkSupplierPayment, supplierUdhaarOf } from './supplierUdhaar.ts'

interface Scanned {
  uid: string
  imei: string
}

export const emptyBill = () => ({
  billUid: imeiUnits.newId(),
  model: '',
  ram: '',
  storage: '',
  color: '',
  pta: 'PTA',
  purchasePrice: '',
  salePrice: '',
  supplier: '',
  payment: 'all',
  paidNow: '',
  method: 'cash',
  scanned: [] as Scanned[],
})

type BulkValues = ReturnType<typeof emptyBill>

/** Many phones of one model on one supplier's bill, scanned one after another. */
export function BulkImeiEntryScreen() {
  const shop = useShopController()
  const { close } = usePage()
  const { keys } = useShop(mobileFeatures)
  const form = useForm(emptyBill)
  const { scanned } = form.values
  const [busy, run] = useSaving()
  const word = numberWord(shop)

  async function add(imei: string) {
    const isListed = (list: Scanned[]) => list.some((one) => unitNumberKey(one.imei) === unitNumberKey(imei))
    if (isListed(scanned)) return notice(`Ye ${word} list mein pehle se hai`, true)
    await allUnitsLoaded(shop)
    const problem = imeiProblem(shop, { imei })
    if (problem) return tellRefusal(problem)
    if (await doubted(...intakeDoubts(shop, { imei }))) return
    const added = { uid: imeiUnits.newId(), imei }
    form.update((now) => (isListed(now.scanned) ? now : { ...now, scanned: [...now.scanned, added] }))
  }
  const save = () =>
    run(async () => {
      await saveBulk(shop, form.values)
      close()
    })
  useShortcuts(formShortcuts, { 'form.save': save }, { enabled: keys })

  const total = totalOf(form.values)
  const label = `${scanned.length} mobile save • ${money(total)}${supplierUdhaarOf(form.values, total) > 0 ? ' (khata)' : ''}`
  return (
    <Page
      title="Supplier se kai mobile"
      band={keys && <KeyHintsBar hints={menuShortcutPairs(formShortcuts).slice(0, 1)} />}
      bottom={<Button kind="primary" size="main" fits label={label} enter="skip" busy={busy} onPress={save} />}
    >
      <Columns>
        <BillFields form={form} />
        <FormCard title={`${word} scan karein (Enter = agla)`} icon="barcode">
          <ScanLoopField label={word} onNumber={add} />
          {scanned.toReversed().map(({ uid, imei }, later) => (
            <Stack key={uid} row justify="space-between">
              <TwoLineText
                title={`${scanned.length - later}. ${imei}`}
                sub={
                  !imeiCheckDigitValid(imei, hasSerials(shop)) && (
                    <Text as="span" size="label" tone="warning">
                      Check digit sahi nahi lag raha
                    </Text>
                  )
                }
              />
              <Button
                size="small"
                icon="close"
                iconOnly
                label={`${imei} hatayein`}
                enter="skip"
                onPress={() => form.set({ scanned: scanned.filter((one) => one.uid !== uid) })}
              />
            </Stack>
          ))}
        </FormCard>
      </Columns>
    </Page>
  )
}

const totalOf = ({ purchasePrice, scanned }: BulkValues) => roundMoney(numberIn(purchasePrice) * scanned.length)

const BillFields = ({ form: { values, set, bind } }: { form: BoundForm<BulkValues> }) => (
  <FormCard title="Mobile aur supplier" icon="purchase">
    <ModelField label="Model (misal: Redmi 13C)" autoFocus {...bind('model')} />
    <Panes stackBelow={300}>
      <TextField label="RAM" {...bind('ram')} />
      <TextField label="Storage" {...bind('storage')} />
      <TextField label="Rang" {...bind('color')} />
    </Panes>
    <PtaChips {...bind('pta')} />
    <Panes stackBelow={0}>
      <NumberField label="Khareed (har mobile)" {...bind('purchasePrice')} />
      <NumberField label="Sale qeemat" {...bind('salePrice')} />
    </Panes>
    <SupplierField label="Supplier naam" {...bind('supplier')} />
    <SupplierPaymentFields values={values} set={set} />
  </FormCard>
)

export async function saveBulk(shop: ShopController, values: BulkValues): Promise<void> {
  const { billUid, scanned, payment, paidNow, method, ...typed } = values
  const isOwned = payment === 'owned'
  const purchasePrice = numberIn(typed.purchasePrice)
  if (!typed.model.trim()) refuse('Model likhein')
  checkAmounts(typed.purchasePrice, typed.salePrice, paidNow)
  if (purchasePrice <= 0) refuse('Khareed qeemat likhein')
  if (scanned.length === 0) refuse(`${numberWord(shop)} scan karein`)
  const total = totalOf(values)
  checkSupplierPayment(values, total)
  const udhaar = supplierUdhaarOf(values, total)
  const each = {
    ...typed,
    condition: 'New',
    purchasePrice,
    salePrice: numberIn(typed.salePrice),
  }
  // what was paid is for the first ones
  const udhaarOf = (place: number) =>
    Math.min(Math.max(roundMoney(udhaar - purchasePrice * (scanned.length - 1 - place)), 0), purchasePrice)
  accepted(
    await mobileCalls(shop).stockImeiUnits(
      scanned.map((one, place) => ({
        ...each,
        ...one,
        ...(isOwned ? { paidCash: 0 } : { supplierUdhaar: udhaarOf(place), boughtOnUdhaar: udhaar > 0 }),
      })),
      isOwned ? '' : billUid,
      method,
    ),
  )
  notice(`${scanned.length} mobile stock mein aa gaye • ${money(purchasePrice * scanned.length)}`)
}
