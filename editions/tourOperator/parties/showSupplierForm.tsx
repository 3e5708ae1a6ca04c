import { changedValues } from '#core/database/documents/docFamily.ts'
import { accepted } from '#core/database/refusal.ts'
import { halfRupee, isDue } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { PhotoField } from '#kit/fields/PhotoField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { money } from '#kit/formats/money.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { type FormState, openForm } from '#kit/overlays/openForm.tsx'
import { bound } from '#kit/shapes/usePageForm.ts'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { agencyCalls } from '../access/agency.ts'
import { photoSource, pickPhotoBase64 } from '../papers/photos.ts'
import { saveTarget } from '../posting/batch.ts'
import { type Supplier, serviceTypes, supplierPayableTotal, suppliers } from './supplier.ts'

export const supplierCategories = Object.keys(serviceTypes)

const textKeys = ['name', 'company', 'contact', 'email', 'city', 'address', 'notes'] as const

type Texts = Record<(typeof textKeys)[number], string>

const textsOf = (record: Texts) => Object.fromEntries(textKeys.map((key) => [key, record[key].trim()])) as Texts

type Values = Texts & Record<'sup_type' | 'terms' | 'payable' | 'photo', string>

/** The form shows all that is payable; only the part that no ticket or invoice has caused is the opening. */
const draftOf = (values: Values, automatic: number) => ({
  ...textsOf(values),
  sup_type: values.sup_type,
  service_type: serviceTypes[values.sup_type] ?? 'Other',
  terms: numberIn(values.terms),
  opening_payable: Math.max(0, numberIn(values.payable) - automatic),
  photo: values.photo,
})

/** Adds or edits a supplier. Answers its id, nothing when the user went away. */
export async function showSupplierForm(shop: ShopController, supplier?: Supplier): Promise<string | undefined> {
  const payable = supplier ? supplierPayableTotal(shop, supplier.uid) : 0
  const from = supplier ?? suppliers.make()
  const { sup_type, photo } = from
  const automatic = payable - from.opening_payable
  const start: Values = {
    ...textsOf(from),
    ...{ sup_type, photo },
    terms: String(from.terms),
    payable: supplier ? payable.toFixed(2) : '0',
  }
  const target = saveTarget(suppliers, supplier)
  let id: string | undefined
  await openForm({
    title: supplier ? 'Edit Supplier / FAM Vendor' : 'Add New Supplier / FAM Vendor',
    subtitle: 'Enter supplier & payable account details',
    icon: 'suppliers',
    width: 640,
    saveLabel: supplier ? 'Update Supplier' : 'Save Supplier',
    values: start,
    fields: (form) => <SupplierFields form={form} automatic={automatic} />,
    save: async (values) => {
      if (!values.name.trim()) return 'Supplier Name zaroori hai'
      if (numberIn(values.payable) < automatic - halfRupee)
        return `Total payable ${money(automatic)} ki auto purchases se kam nahi ho sakta — opening un ke upar likhein.`
      const draft = draftOf(values, automatic)
      const changes = supplier ? changedValues(draftOf(start, automatic), draft) : draft
      id = accepted(await agencyCalls(shop).saveSupplier(changes, target))
      return undefined
    },
  })
  return id
}

const categoryChoices = supplierCategories.map((value) => ({
  value,
  label: value === 'FAM Supplier' ? 'FAM Supplier (Family/Partner)' : value,
}))

function SupplierFields({ form, automatic }: { form: FormState<Values>; automatic: number }) {
  const { values, set } = form
  const automaticHelp = `Is mein ${money(automatic)} tickets / groups / invoices ki auto purchases shamil hain.`
  return (
    <>
      <Panes>
        <TextField label="Supplier Name" required hint="e.g. Al-Safa Travels" {...bound(form, 'name')} />
        <TextField
          label="Company / Organization Name"
          hint="e.g. Falak Air, Burj Noor Hotel"
          {...bound(form, 'company')}
        />
      </Panes>
      <Panes>
        <Dropdown label="Supplier Category / Type" choices={categoryChoices} {...bound(form, 'sup_type')} />
        <NumberField
          label="Total Payable Amount (Rs.)"
          required
          hint="0"
          help={isDue(automatic) && automaticHelp}
          {...bound(form, 'payable')}
        />
      </Panes>
      <Panes>
        <TextField label="Phone Number" hint="0300-1234567" keys="tel" {...bound(form, 'contact')} />
        <TextField label="Email Address" hint="name@example.com" keys="email" {...bound(form, 'email')} />
      </Panes>
      <Panes>
        <TextField label="City" hint="Lahore, Makkah…" {...bound(form, 'city')} />
        <NumberField whole label="Credit terms (din)" hint="0 = har baar full payment" {...bound(form, 'terms')} />
      </Panes>
      <InfoBox>
        Isi naam ka supplier pehle se ho to app save nahi karegi — sheher ya phone se alag pehchan dein.
      </InfoBox>
      <Stack row align="center">
        <PhotoField
          label="Photo / Avatar Image (Optional)"
          value={photoSource(values.photo)}
          pick={() => pickPhotoBase64(320)}
          onChange={(photo) => set({ photo })}
        />
        <Text tone="muted">{values.photo ? 'Photo selected' : 'Photo / Avatar Image (Optional)'}</Text>
      </Stack>
      <TextField label="Address / Location Details" hint="Office 12, Main Boulevard" {...bound(form, 'address')} />
      <TextField
        label="Notes / Remarks"
        lines={2}
        hint="Special agreement terms or bank account details…"
        {...bound(form, 'notes')}
      />
    </>
  )
}
