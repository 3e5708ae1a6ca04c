import { changedValues } from '#core/database/documents/docFamily.ts'
import { refusalOf, refuse } from '#core/database/refusal.ts'
import { systemSource } from '#core/database/source.ts'
import { trimmed } from '#core/formats/texts.ts'
import { exceeds } from '#core/formats/tolerances.ts'
import type { Sale } from '#core/sales/sale.ts'
import type { ImeiRecord } from '#core/serials/imeiRecord.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { agreesToUdhaar } from '#editions/generalStore/checkout/confirmSale.ts'
import { PaymentWay } from '#editions/generalStore/closing/PaymentWay.tsx'
import { Checkbox } from '#kit/buttons/Checkbox.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { money } from '#kit/formats/money.ts'
import { numberFieldText, numberIn } from '#kit/formats/typedNumber.ts'
import { openForm } from '#kit/overlays/openForm.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { FactRows } from '#kit/typography/FactRows.tsx'
import { checkAmounts } from '../forms/useForm.ts'
import { mobileCalls } from '../phoneShop.ts'
import type { Photos } from '../stock/imeiTags.ts'
import { type RepairJob, repairBalance, repairDue, repairJobs, stockPartsCost } from './repairJob.ts'
import type { RepairJobInput } from './repairs.ts'

const ofUnit = ({ uid, customerName, phone, model, imei }: ImeiRecord) => ({
  ...{ customerName, phone, model, imei },
  imeiUid: uid,
  claim: true,
})

/** The form's values for a stored job, a claim on a sold unit, or a new job. */
export function jobValues(job?: RepairJob, unit?: ImeiRecord) {
  const from = job ?? repairJobs.make(unit && ofUnit(unit), repairJobs.newId())
  const { uid, customerName, phone, model, imei, imeiUid, claim, claimResult, problem, technician, note, status } = from
  const { pattern, pin, dueAt, repairWarrantyDays, parts, checks, withItems } = from
  return {
    ...{ uid, customerName, phone, model, imei, imeiUid, claim, claimResult, problem, technician, note, status },
    ...{ pattern, pin, dueAt, repairWarrantyDays, parts, checks, withItems },
    charges: numberFieldText(from.charges),
    advance: numberFieldText(from.advance),
    /** how an advance comes that is new */
    method: 'cash',
    partsCost: numberFieldText(from.partsCost),
    commission: numberFieldText(from.commission),
    /** only the slots that were changed in the form */
    photos: {} as Photos,
  }
}

export type JobValues = ReturnType<typeof jobValues>

export function jobFigures(values: JobValues) {
  const [charges, advance] = [values.charges, values.advance].map(numberIn)
  const cost = numberIn(values.partsCost) + stockPartsCost(values)
  return { charges, advance, cost, balance: repairBalance({ charges, advance }), profit: charges - cost }
}

function storedFields({ uid: _, photos: _photos, method: _method, ...values }: JobValues) {
  return {
    ...trimmed(values),
    charges: numberIn(values.charges),
    advance: numberIn(values.advance),
    partsCost: numberIn(values.partsCost),
    commission: numberIn(values.commission),
  }
}

/** Checks the form and gives what a save writes: of a stored job, only what differs from `opened`. */
export function jobInput(values: JobValues, opened?: JobValues): RepairJobInput {
  if (!values.customerName.trim() || !values.model.trim()) refuse('Customer naam aur mobile model likhein.')
  checkAmounts(values.charges, values.advance, values.partsCost, values.commission)
  const { parts, ...fields } = opened ? changedValues(storedFields(opened), storedFields(values)) : storedFields(values)
  return {
    uid: values.uid,
    wasStored: !!opened,
    fields,
    parts,
    partsSeen: opened && storedFields(opened).parts,
    photos: values.photos,
    advanceSaleUid: systemSource.newUid(),
    advanceByBank: values.method === 'bank',
  }
}

/** Asks what the customer pays now, and hands the phone over. Gives the final bill. */
export async function openDelivery(
  shop: ShopController,
  job: RepairJob,
  values: JobValues,
  opened: JobValues,
): Promise<Sale | undefined> {
  const { charges, advance, cost } = jobFigures(values)
  if (charges <= 0 && !job.claim) refuse('Repair charges likhein.')
  const input = jobInput(values, opened)
  // An advance that was only just typed is billed with the delivery.
  const due = repairDue({ charges, advanceBilled: advance })
  const saleUid = systemSource.newUid()
  const delivered = await openForm({
    title: 'Deliver karein',
    icon: 'repair',
    values: { onUdhaar: false, paidNow: '', method: 'cash' },
    fields: ({ values, set }) => (
      <>
        <FactRows
          facts={[
            ['Charges', money(charges)],
            ['Advance mil chuka', money(advance)],
            ['Ab lena hai', money(due)],
            ['Laagat (parts)', money(cost)],
          ]}
        />
        {exceeds(advance, charges) && (
          <InfoBox tone="warning">
            Customer ko {money(advance - charges)} wapas dein: advance charges se zyada hai.
          </InfoBox>
        )}
        <Checkbox
          label="Poore paise nahi mile (baqi udhaar)"
          checked={values.onUdhaar}
          onChange={(onUdhaar) => set({ onUdhaar })}
        />
        {values.onUdhaar && (
          <NumberField
            label="Abhi kitne mile"
            autoFocus
            value={values.paidNow}
            onChange={(paidNow) => set({ paidNow })}
          />
        )}
        {due > 0 && <PaymentWay value={values.method} onChange={(method) => set({ method })} />}
      </>
    ),
    saveLabel: 'Deliver + bill',
    save: async ({ method, onUdhaar, ...typed }) => {
      const paidNow = onUdhaar ? numberIn(typed.paidNow) : due
      if (!(await agreesToUdhaar(shop, values.customerName, due - paidNow, values.phone))) return 'Deliver nahi kiya'
      return refusalOf(
        await mobileCalls(shop).deliverRepairJob(input, { saleUid, onUdhaar, paidNow, byBank: method === 'bank' }),
      )
    },
  })
  return delivered && shop.sales.byUid(shop.docs.get(repairJobs, job.uid)?.saleUid ?? saleUid)
}
