import { changedValues } from '#core/database/documents/docFamily.ts'
import { accepted, refuse } from '#core/database/refusal.ts'
import { type ImeiRecord, imeiUnits } from '#core/serials/imeiRecord.ts'
import { cleanImei, imeiCheckDigitValid } from '#core/serials/imeiRules.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { money } from '#kit/formats/money.ts'
import { numberFieldText, numberIn } from '#kit/formats/typedNumber.ts'
import { doubted } from '#kit/overlays/doubted.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { checkAmounts } from '../forms/useForm.ts'
import { allUnitsLoaded, hasSerials, imeiProblem, mobileCalls } from '../phoneShop.ts'
import { intakeDoubts } from './intakeChecks.ts'
import { checkSupplierPayment, supplierUdhaarOf } from './supplierUdhaar.ts'
import { phoneSlots, storedDetails, usedPhoneDetails } from './UsedPhoneDetailsForm.tsx'

/** The intake form's values for a unit, or for a new one. */
export function intakeValues(unit: ImeiRecord | undefined, used: boolean) {
  const { model = '', imei = '', imei2 = '', supplier = '', ram = '', storage = '', color = '', note = '' } = unit ?? {}
  const { sellerName = '', sellerCnic = '', sellerPhone = '' } = unit ?? {}
  return {
    ...{ model, imei, imei2, supplier, ram, storage, color, note, sellerName, sellerCnic, sellerPhone },
    ...usedPhoneDetails(unit),
    uid: unit?.uid ?? imeiUnits.newId(),
    source: unit?.source ?? (used ? 'used' : 'supplier'),
    pta: unit?.pta ?? 'PTA',
    condition: unit?.condition || (used ? 'Used' : 'New'),
    purchasePrice: numberFieldText(unit?.purchasePrice ?? 0),
    salePrice: numberFieldText(unit?.salePrice ?? 0),
    payment: 'all',
    /** how it is paid, `cash` or `bank` */
    method: 'cash',
    paidNow: '',
  }
}

export type IntakeValues = ReturnType<typeof intakeValues>

/** The next phone of the same kind, from the same hands. What was paid for the last one, and what described it, goes. */
export const nextIntake = (values: IntakeValues): IntakeValues => ({
  ...values,
  ...{ uid: imeiUnits.newId(), imei: '', imei2: '', photos: {}, battery: '', withItems: [], paidNow: '' },
})

/** What is checked of a unit's numbers before it comes in. */
export const numberCheck = ({ imei, imei2, source, uid }: IntakeValues) => ({
  ...{ imei, imei2, editedUid: uid },
  buyBack: source !== 'supplier',
})

/** What was typed, as a unit stores it. The side that is not shown, supplier or seller, stays empty. */
function unitFields(shop: ShopController, values: IntakeValues) {
  const used = values.source !== 'supplier'
  const ofSeller = (text: string) => (used ? text.trim() : '')
  return {
    model: values.model.trim(),
    imei: cleanImei(values.imei, hasSerials(shop)),
    imei2: cleanImei(values.imei2, hasSerials(shop)),
    purchasePrice: numberIn(values.purchasePrice),
    salePrice: numberIn(values.salePrice),
    supplier: used ? '' : values.supplier.trim(),
    pta: values.pta,
    ram: values.ram.trim(),
    storage: values.storage.trim(),
    color: values.color.trim(),
    condition: values.condition,
    sellerName: ofSeller(values.sellerName),
    sellerCnic: ofSeller(values.sellerCnic),
    sellerPhone: ofSeller(values.sellerPhone),
    note: values.note.trim(),
    ...(used
      ? storedDetails(values)
      : { photos: Object.fromEntries(Object.entries(values.photos).filter(([slot]) => phoneSlots.includes(slot))) }),
  }
}

/** Refuses what is wrong and asks about what is doubtful. False when the user gives up. */
async function checkIntake(shop: ShopController, values: IntakeValues, edited?: IntakeValues): Promise<boolean> {
  const { model, imei, imei2, sellerName, sellerCnic, salePrice, purchasePrice } = unitFields(shop, values)
  const used = values.source !== 'supplier'
  if (!model) refuse('Model ka naam likhein.')
  checkAmounts(values.purchasePrice, values.salePrice, values.paidNow)
  await allUnitsLoaded(shop)
  // A sold phone that was bought back has two records, and either must stay editable.
  const hasNewNumber = edited?.imei !== values.imei || edited.imei2 !== values.imei2
  const problem = hasNewNumber && imeiProblem(shop, numberCheck(values))
  if (problem) refuse(problem)
  if (!edited && used && !sellerName) refuse('Purana phone: bechne wale ka naam likhein.')
  if (!used) checkSupplierPayment(values, purchasePrice)
  const wrong = await doubted(
    !imeiCheckDigitValid(imei, hasSerials(shop)) && {
      title: 'IMEI shayad ghalat hai',
      text: `IMEI ${imei} ka hisaab (check digit) sahi nahi lag raha. Dobara check karein. Phir bhi save karein?`,
      yes: 'Save',
    },
    ...intakeDoubts(shop, { imei, imei2, cnic: sellerCnic, editedUid: values.uid }),
    salePrice > 0 &&
      salePrice < purchasePrice && {
        title: 'Sale qeemat kam hai',
        text: `Sale qeemat (${money(salePrice)}) khareed (${money(purchasePrice)}) se kam hai. Theek hai?`,
        yes: 'Haan',
      },
  )
  return !wrong
}

/** Stores a new unit, or the changes against `edited`. False when the user gave up at a question. */
export async function saveIntake(shop: ShopController, values: IntakeValues, edited?: IntakeValues): Promise<boolean> {
  if (!(await checkIntake(shop, values, edited))) return false
  const { uid, source, payment, method } = values
  const fields = unitFields(shop, values)
  if (edited) {
    accepted(await mobileCalls(shop).editImeiUnit(uid, changedValues(unitFields(shop, edited), fields)))
    notice('Update ho gaya')
    return true
  }
  const isOwned = source === 'supplier' && payment === 'owned'
  const supplierUdhaar = source === 'supplier' ? supplierUdhaarOf(values, fields.purchasePrice) : 0
  const intake = { ...fields, uid, source, ...(isOwned ? { paidCash: 0 } : { supplierUdhaar }) }
  accepted(await mobileCalls(shop).stockImeiUnits([intake], isOwned ? '' : uid, method))
  notice(`${fields.model} stock mein add ho gaya`)
  return true
}
