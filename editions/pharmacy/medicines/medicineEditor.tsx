import { useState } from 'react'
import { changedValues } from '#core/database/documents/docFamily.ts'
import { accepted, refusalOf } from '#core/database/refusal.ts'
import { dotted } from '#core/formats/texts.ts'
import { Switch } from '#kit/buttons/Switch.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { recordChoices } from '#kit/fields/namedChoices.ts'
import { TextField } from '#kit/fields/TextField.tsx'
import { priceText } from '#kit/formats/money.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { useBarcodeField } from '#kit/keyboard/useBarcodeField.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { type FormState, openForm } from '#kit/overlays/openForm.tsx'
import { bound } from '#kit/shapes/usePageForm.ts'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { type PharmacyStore, pharmacyCalls } from '../kind.ts'
import { expiryProblem, parseExpiry } from '../stock/expiry.ts'
import {
  comesInStrips,
  dosageForms,
  formUnitWord,
  type Medicine,
  medicines,
  packingText,
  profitText,
  unitChoice,
  unitFactor,
} from './medicine.ts'
import { type MedicineDraft, medicineDraft, medicineOf } from './medicineDraft.ts'

type Form = FormState<MedicineDraft>

interface Opening {
  /** the text that was not found, with which a new one begins */
  searched?: string
  /** a purchase brings its stock in, so there is none at the start */
  inPurchase?: boolean
}

/** Adds a medicine or changes one. Answers what was saved. */
export async function openMedicineEditor(
  books: PharmacyStore,
  medicine?: Medicine,
  { searched, inPurchase }: Opening = {},
): Promise<Medicine | undefined> {
  const uid = medicine?.uid ?? medicines.newId()
  const start = medicineDraft(medicine, searched)
  const calls = pharmacyCalls(books)
  async function save(draft: MedicineDraft): Promise<string | undefined> {
    const values = medicineOf(draft)
    if (medicine) return refusalOf(await calls.changeMedicine(uid, changedValues(medicineOf(start), values)))
    const opening = {
      batch: draft.batch,
      exp: parseExpiry(draft.expiry),
      qty: Math.round(numberIn(draft.opening) * values.perPatta),
    }
    return expiryProblem(draft.expiry) ?? refusalOf(await calls.addMedicine(uid, values, opening))
  }
  async function remove(): Promise<boolean> {
    if (!(await confirmDelete({ title: 'Dawai delete?', text: start.name }))) return false
    accepted(await calls.deleteMedicine(uid))
    return true
  }
  const saved = await openForm({
    title: medicine ? 'Dawai edit' : 'Nayi dawai',
    icon: 'medicine_stock',
    width: 640,
    values: start,
    fields: (form) => (
      <>
        <Names books={books} form={form} />
        <PackingAndPrices form={form} />
        <Ordering books={books} form={form} />
        {!medicine && !inPurchase && <OpeningStock form={form} />}
      </>
    ),
    save,
    onDelete: medicine && remove,
  })
  return saved && books.medicines.get(uid)
}

function Names({ books, form }: { books: PharmacyStore; form: Form }) {
  const offersOf = (field: 'company' | 'formula') =>
    books.medicines
      .values(field)
      .filter(Boolean)
      .sort()
      .map((text) => ({ text }))
  const [offers] = useState(() => ({ company: offersOf('company'), formula: offersOf('formula') }))
  return (
    <>
      <Panes>
        <TextField label="Dawai ka naam (Aramol 500mg)" {...bound(form, 'name')} />
        <TextField label="Formula / Salt (Paracetamol 500mg)" offers={offers.formula} {...bound(form, 'formula')} />
      </Panes>
      <Panes shares={[2, 1, 1.5]}>
        <TextField label="Company" offers={offers.company} {...bound(form, 'company')} />
        <TextField label="Rack (A-2)" capitals {...bound(form, 'rack')} />
        <Dropdown label="Qisam" choices={dosageForms} {...bound(form, 'form')} />
      </Panes>
    </>
  )
}

function PackingAndPrices({ form }: { form: Form }) {
  const typed = medicineOf(form.values)
  const { rate, tp } = typed
  const piece = formUnitWord(typed.form)
  const hasStrips = comesInStrips(typed.form)
  const prices = ['patta', 'dabba'].map(
    (unit) => `${unitChoice(typed, unit).label} ${priceText(rate * unitFactor(typed, unit))}`,
  )
  return (
    <>
      <Grid columns={[2, hasStrips ? 4 : 3]} gap={10}>
        {hasStrips && <NumberField whole label="Goli 1 patte mein" {...bound(form, 'perPatta')} />}
        <NumberField
          whole
          label={hasStrips ? 'Patte 1 dabbe mein' : `${piece} 1 dabbe / carton mein`}
          {...bound(form, 'perDabba')}
        />
        <NumberField label={`Trade price / ${piece}`} {...bound(form, 'tp')} />
        <NumberField label={`Retail price / ${piece}`} {...bound(form, 'rate')} />
      </Grid>
      {hasStrips && (
        <Text size="small" tone="kind">
          {dotted(packingText(typed), rate > 0 && dotted(...prices, tp > 0 && profitText(rate, tp)))}
        </Text>
      )}
    </>
  )
}

function Ordering({ books, form }: { books: PharmacyStore; form: Form }) {
  const { values, set } = form
  const counted = comesInStrips(values.form) ? 'patte' : formUnitWord(values.form)
  const barcodeField = useBarcodeField((barcode) => set({ barcode }))
  return (
    <>
      <Panes shares={[1, 1.2, 1.4]}>
        <NumberField
          whole={!comesInStrips(values.form)}
          label={`Kam se kam (${counted})`}
          {...bound(form, 'minimum')}
        />
        <TextField ref={barcodeField} label="Barcode (optional)" isPrivate {...bound(form, 'barcode')} />
        <Dropdown
          label="Distributor (aam tor par)"
          choices={recordChoices(books.suppliers.rows, 'Koi nahi')}
          {...bound(form, 'dist')}
        />
      </Panes>
      <Panes gap={20}>
        <Switch label="Schedule (parchi zaroori)" on={values.schedule} onChange={(schedule) => set({ schedule })} />
        <Switch label="Narcotics register" on={values.narcotic} onChange={(narcotic) => set({ narcotic })} />
      </Panes>
    </>
  )
}

function OpeningStock({ form }: { form: Form }) {
  const { form: dosage } = form.values
  const hasStrips = comesInStrips(dosage)
  return (
    <>
      <SectionTitle caption>Shuru ka stock</SectionTitle>
      <Panes>
        <TextField label="Batch #" capitals isPrivate {...bound(form, 'batch')} />
        <TextField label="Expiry (MM/YYYY)" keys="text" isPrivate {...bound(form, 'expiry')} />
        <NumberField
          whole={!hasStrips}
          label={hasStrips ? 'Patte' : formUnitWord(dosage)}
          {...bound(form, 'opening')}
        />
      </Panes>
    </>
  )
}
