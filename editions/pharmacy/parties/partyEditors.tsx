import { changedValues } from '#core/database/documents/docFamily.ts'
import { withNewer } from '#core/database/documents/savedMeanwhile.ts'
import { refusalOf } from '#core/database/refusal.ts'
import { dotted } from '#core/formats/texts.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Chips } from '#kit/buttons/Chips.tsx'
import { Switch } from '#kit/buttons/Switch.tsx'
import { BalanceField } from '#kit/fields/BalanceField.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { numberFieldText, numberIn, wholeIn } from '#kit/formats/typedNumber.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { type FormState, openForm } from '#kit/overlays/openForm.tsx'
import { bound } from '#kit/shapes/usePageForm.ts'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import type { PharmacyStore } from '../kind.ts'
import { unitChoice } from '../medicines/medicine.ts'
import { pickMedicine } from '../medicines/pickMedicine.tsx'
import {
  customerKinds,
  customers,
  type Distributor,
  distributors,
  type PharmacyCustomer,
  type RegularMedicine,
} from './party.ts'

const partyDraft = ({ name, phone, note, opening }: Distributor | PharmacyCustomer) => ({
  ...{ name, phone, note },
  opening: numberFieldText(opening),
})

const partyOf = ({ name, phone, note, opening }: ReturnType<typeof partyDraft>) => ({
  name: name.trim(),
  phone: phone.trim(),
  note: note.trim(),
  opening: numberIn(opening),
})

/** Adds a distributor or changes one. Answers the id. */
export async function showDistributorEditor(books: PharmacyStore, stored?: Distributor): Promise<string | undefined> {
  const from = stored ?? distributors.make({}, distributors.newId())
  const { uid, salesman } = from
  const start = { ...partyDraft(from), salesman, terms: String(from.terms) }
  const valuesOf = (typed: typeof start) => ({
    ...partyOf(typed),
    salesman: typed.salesman.trim(),
    terms: wholeIn(typed.terms, 30),
  })
  const saved = await openForm({
    title: stored ? 'Distributor edit' : 'Naya distributor',
    icon: 'distributor',
    values: start,
    fields: (form) => (
      <>
        <TextField label="Naam" {...bound(form, 'name')} />
        <Grid columns={[2, 2]} gap={10}>
          <TextField label="Phone / WhatsApp" keys="tel" {...bound(form, 'phone')} />
          <TextField label="Salesman" {...bound(form, 'salesman')} />
          <NumberField label="Payment terms (din)" {...bound(form, 'terms')} />
          <BalanceField label="Pichla dena" owed="Dena hai" {...bound(form, 'opening')} />
        </Grid>
        <TextField label="Note (companies, visit ka din)" {...bound(form, 'note')} />
      </>
    ),
    async save(typed) {
      const values = valuesOf(typed)
      return refusalOf(
        await (stored
          ? books.db.changeSupplier(uid, changedValues(valuesOf(start), values))
          : books.db.addSupplier(uid, values)),
      )
    },
  })
  return saved && uid
}

function customerDraft(customer: PharmacyCustomer) {
  const { kind, doctor, regular, reminder, remindDay } = customer
  return {
    ...partyDraft(customer),
    ...{ kind, doctor, regular },
    reminder: regular.length === 0 || reminder,
    day: String(remindDay),
  }
}

type CustomerDraft = ReturnType<typeof customerDraft>

const customerOf = (typed: CustomerDraft) => ({
  ...partyOf(typed),
  kind: typed.kind,
  doctor: typed.doctor.trim(),
  regular: typed.regular,
  reminder: typed.reminder && typed.regular.length > 0,
  // Every month has these days.
  remindDay: wholeIn(typed.day, 10, 1, 28),
})

export async function showCustomerEditor(books: PharmacyStore, stored?: PharmacyCustomer): Promise<void> {
  const from = stored ?? customers.make({}, customers.newId())
  const { uid } = from
  const start = customerDraft(from)
  await openForm({
    title: stored ? 'Customer edit' : 'Naya customer',
    icon: 'customers',
    width: 580,
    values: start,
    fields: (form) => (
      <>
        <TextField label="Naam" {...bound(form, 'name')} />
        <Panes stackBelow={300}>
          <TextField label="Phone / WhatsApp" keys="tel" {...bound(form, 'phone')} />
          <BalanceField label="Pehle ka udhaar" owed="Lena hai" {...bound(form, 'opening')} />
        </Panes>
        <Chips label="Qisam" choices={customerKinds} {...bound(form, 'kind')} />
        <Panes>
          <TextField label="Note (BP + Sugar)" {...bound(form, 'note')} />
          <TextField label="Doctor (Dr. Farooq, Noor Clinic)" {...bound(form, 'doctor')} />
        </Panes>
        <MonthlyMedicines books={books} form={form} />
      </>
    ),
    async save(typed) {
      const now = books.customers.get(uid)
      const regular = now ? withNewer(typed.regular, start.regular, now.regular) : typed.regular
      const values = customerOf({ ...typed, regular })
      return refusalOf(
        await (stored
          ? books.db.changeCustomer(uid, changedValues(customerOf(start), values))
          : books.db.addCustomer(uid, values)),
      )
    },
  })
}

function MonthlyMedicines({ books, form }: { books: PharmacyStore; form: FormState<CustomerDraft> }) {
  const { regular, reminder } = form.values
  async function add(): Promise<void> {
    const added = await monthlyMedicineDialog(books)
    if (added) form.set({ regular: [...regular, added] })
  }
  return (
    <>
      <SectionTitle trailing={<Button size="small" icon="add" label="Dawai" enter="skip" onPress={add} />}>
        Har mahine ki dawai
      </SectionTitle>
      {regular.map(({ name, dose, qty }, at) => (
        <Stack key={at} row align="center">
          <TwoLineText title={name} sub={dotted(dose, `${qty} / mahina`)} />
          <Button
            kind="quiet"
            size="small"
            icon="close"
            iconOnly
            enter="skip"
            label={`${name} hatayein`}
            onPress={() => form.set({ regular: regular.toSpliced(at, 1) })}
          />
        </Stack>
      ))}
      {regular.length > 0 && (
        <Panes stackBelow={300} gap={20}>
          <Switch label="Har mahine yaad dilayein" on={reminder} onChange={(reminder) => form.set({ reminder })} />
          <NumberField label="Har mahine ki" suffix="tareekh" {...bound(form, 'day')} />
        </Panes>
      )}
    </>
  )
}

async function monthlyMedicineDialog(books: PharmacyStore): Promise<RegularMedicine | undefined> {
  const medicine = await pickMedicine(books, 'Har mahine ki dawai')
  if (!medicine) return undefined
  const typed = await openForm({
    title: medicine.name,
    saveLabel: 'Add',
    values: { dose: '1 subah', qty: '30' },
    fields: (form) => (
      <Panes stackBelow={300}>
        <TextField label="Khurak (1 subah, 1+1)" {...bound(form, 'dose')} />
        <NumberField whole label={`${unitChoice(medicine, 'goli').label} / mahina`} {...bound(form, 'qty')} />
      </Panes>
    ),
    save: ({ qty }) => (numberIn(qty) > 0 ? undefined : 'Tadaad likhein'),
  })
  return typed && { med: medicine.uid, name: medicine.name, dose: typed.dose.trim(), qty: numberIn(typed.qty) }
}
