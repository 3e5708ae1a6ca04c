import { changedValues } from '#core/database/documents/docFamily.ts'
import { accepted } from '#core/database/refusal.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { textChoices } from '#kit/buttons/Chips.tsx'
import { Switch } from '#kit/buttons/Switch.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { type FormState, openForm } from '#kit/overlays/openForm.tsx'
import { bound } from '#kit/shapes/usePageForm.ts'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { agencyCalls } from '../access/agency.ts'
import { findRecord } from '../access/record.ts'
import { saveTarget } from '../posting/batch.ts'
import { type Party, parties } from './party.ts'
import { partyTypes } from './pickerOptions.ts'
import { suppliers } from './supplier.ts'

const formValues = (shop: ShopController, party: Party) => ({
  name: party.name,
  party_type: party.party_type,
  city: party.city,
  contact: party.contact,
  opening: party.opening ? party.opening.toFixed(2) : '',
  opening_side: party.opening_side,
  terms: String(party.terms),
  credit_limit: party.credit_limit,
  isSupplier: findRecord(shop, suppliers, party.sup_link) !== undefined,
})

type Values = ReturnType<typeof formValues>

const draftOf = ({ name, party_type, city, contact, opening, opening_side, terms, credit_limit }: Values) => ({
  name: name.trim(),
  party_type,
  city: city.trim(),
  contact: contact.trim(),
  opening: numberIn(opening),
  opening_side,
  terms: numberIn(terms),
  credit_limit: credit_limit.trim(),
})

/** Adds or edits an agent, customer or walk-in. Answers its id, nothing when the user went away. */
export async function showPartyForm(
  shop: ShopController,
  type: Party['party_type'],
  party?: Party,
): Promise<string | undefined> {
  const start = formValues(shop, party ?? parties.make({ party_type: type }))
  const target = saveTarget(parties, party)
  let id: string | undefined
  await openForm({
    title: party ? `Edit — ${party.name}` : `Naya ${type}`,
    icon: start.party_type === 'Agent' ? 'agents' : 'customers',
    width: 600,
    values: start,
    fields: (form) => <PartyFields {...form} />,
    save: async (values) => {
      const draft = party ? changedValues(draftOf(start), draftOf(values)) : draftOf(values)
      const isSupplier = values.isSupplier === start.isSupplier ? undefined : values.isSupplier
      id = accepted(await agencyCalls(shop).saveClient(draft, target, isSupplier))
      return undefined
    },
  })
  return id
}

const sides = [
  { value: 'Dr', label: 'Lena — party ne dena hai' },
  { value: 'Cr', label: 'Dena — hum ne dena hai' },
] as const

function PartyFields(form: FormState<Values>) {
  const { values, set } = form
  return (
    <>
      <Panes>
        <TextField label="Naam" required {...bound(form, 'name')} />
        <Dropdown
          label="Type"
          choices={textChoices(partyTypes)}
          value={values.party_type}
          onChange={(party_type) => set({ party_type })}
        />
      </Panes>
      <Panes>
        <TextField label="City" {...bound(form, 'city')} />
        <TextField label="Phone" hint="03xx-xxxxxxx" keys="tel" {...bound(form, 'contact')} />
      </Panes>
      <Panes>
        <NumberField label="Opening Balance (agar purana hisab ho)" hint="0" {...bound(form, 'opening')} />
        <Dropdown
          label="Lena ya Dena?"
          choices={[...sides]}
          value={values.opening_side}
          onChange={(opening_side) => set({ opening_side })}
        />
      </Panes>
      <Panes>
        <NumberField
          whole
          label="Credit terms (din)"
          hint="0"
          help="0 = har baar full payment"
          {...bound(form, 'terms')}
        />
        <NumberField
          label="Credit limit (Rs.)"
          hint="optional"
          help="Limit cross ho to list mein laal nishan"
          {...bound(form, 'credit_limit')}
        />
      </Panes>
      <Switch
        label="Yeh Supplier bhi hai"
        detail="Is se khareedte bhi hain to dono taraf ka hisab ek hi khate mein rahega."
        on={values.isSupplier}
        onChange={(isSupplier) => set({ isSupplier })}
      />
      <InfoBox>
        Agar isi naam ka koi pehle se mojood hai to app save nahi karegi — sheher ya phone likh kar do logon ko alag
        pehchan dein (nama mix na ho).
      </InfoBox>
    </>
  )
}
