import { changedValues } from '#core/database/documents/docFamily.ts'
import { refusalOf } from '#core/database/refusal.ts'
import { say } from '#core/formats/say.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { binder } from '#editions/shared/airTickets/ticketFields.tsx'
import { settingsOf } from '#editions/shared/settings/settingsDocument.ts'
import { Segmented } from '#kit/buttons/Segmented.tsx'
import { Switch } from '#kit/buttons/Switch.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { moneyIn, numberFieldText, numberIn } from '#kit/formats/typedNumber.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { type FormState, openForm } from '#kit/overlays/openForm.tsx'
import { agencyCalls, requirePermission } from '../agency.ts'
import { agencyProfile } from '../settings/profile.ts'
import {
  type AgencyParty,
  blankParty,
  nextPartyCode,
  type PartyType,
  type PartyValues,
  parties,
  partyTypes,
} from './party.ts'

const typedOf = ({ type, name, code, phone, city, note, walkIn, alsoSupplier, terms, opening }: PartyValues) => ({
  ...{ type, name, code, phone, city, note, walkIn, alsoSupplier },
  terms: String(terms),
  opening: numberFieldText(Math.abs(opening)),
  wePay: opening < 0,
})

type Typed = ReturnType<typeof typedOf>

const partyOf = (typed: Typed): PartyValues => ({
  type: typed.type,
  name: typed.name.trim(),
  code: typed.code.trim().toUpperCase(),
  phone: typed.phone.trim(),
  city: typed.city.trim(),
  terms: numberIn(typed.terms),
  opening: moneyIn(typed.opening) * (typed.wePay ? -1 : 1) || 0,
  note: typed.note.trim(),
  walkIn: typed.walkIn && typed.type === 'customer',
  alsoSupplier: typed.alsoSupplier && typed.type !== 'supplier',
})

/** Adds a party of this type, or edits the given one. Answers its id, nothing when cancelled. */
export async function showPartyForm(
  shop: ShopController,
  type: PartyType,
  party?: AgencyParty,
): Promise<string | undefined> {
  requirePermission(shop, 'parties')
  const uid = party?.uid ?? parties.newId()
  const codeFor = (type: PartyType) => nextPartyCode(shop.docs.of(parties).rows, type)
  const terms = type === 'customer' ? 0 : settingsOf(shop, agencyProfile).defTerms
  const start = typedOf(party ?? { ...blankParty, type, code: codeFor(type), terms })
  const { label } = partyTypes[type]
  const calls = agencyCalls(shop)
  const saved = await openForm({
    title: party ? `${label} edit` : `${say('New', 'Naya')} ${label}`,
    width: 660,
    values: start,
    fields: (form) => <PartyFields {...form} codeFor={party ? undefined : codeFor} />,
    saveLabel: party ? 'Update' : 'Save',
    async save(typed) {
      const values = partyOf(typed)
      const answer = party ? calls.editParty(uid, changedValues(partyOf(start), values)) : calls.addParty(uid, values)
      return refusalOf(await answer)
    },
    saved: party ? say('Updated', 'Update ho gaya') : say('Saved', 'Save ho gaya'),
  })
  return saved && uid
}

const typeChoices = (Object.keys(partyTypes) as PartyType[]).map((type) => ({
  value: type,
  label: partyTypes[type].label,
}))

/** Only a new party, which has `codeFor`, can change its type. */
function PartyFields({ values, set, codeFor }: FormState<Typed> & { codeFor?: (type: PartyType) => string }) {
  const bind = binder(values, set)
  const { type } = values
  const sides = [
    { value: false, label: say('We receive', 'Hum ne lena hai') },
    { value: true, label: say('We pay', 'Hum ne dena hai') },
  ]
  return (
    <>
      {codeFor && (
        <Segmented
          label="Party"
          wide
          choices={typeChoices}
          value={type}
          onChange={(type) => set({ type, code: codeFor(type) })}
        />
      )}
      <TextField
        label={say('Name', 'Naam')}
        required
        autoFocus
        hint={type === 'supplier' ? 'Skyways Consolidator' : 'Al-Noor Travels'}
        {...bind('name')}
      />
      <Panes>
        <TextField label={say('ID code', 'Pehchan code')} hint="AG-001" capitals {...bind('code')} />
        <TextField label="Phone" keys="tel" {...bind('phone')} />
      </Panes>
      <Panes>
        <TextField label="City" {...bind('city')} />
        <NumberField whole label={say('Credit terms (days)', 'Credit terms (din)')} {...bind('terms')} />
      </Panes>
      <Panes>
        <NumberField
          label={say('Opening balance (previous account)', 'Opening balance (purana hisaab)')}
          {...bind('opening')}
        />
        <Dropdown label={say('Type', 'Kis ka')} choices={sides} {...bind('wePay')} />
      </Panes>
      <TextField label="Note" hint={say('Address / note', 'Address / koi baat')} {...bind('note')} />
      {type === 'customer' && (
        <Switch
          label={say('One-time customer', 'Ek dafa aane wala customer')}
          on={values.walkIn}
          onChange={(walkIn) => set({ walkIn })}
        />
      )}
      {type !== 'supplier' && (
        <Switch
          label={say('Also a supplier', 'Yeh Supplier bhi hai')}
          detail={`${partyTypes[type].label} — ${say(
            'we can also buy tickets or items from this agent/customer (shown in supplier list, ticket Supplier and BUY). The ledger stays one.',
            'is agent/customer se hum ticket ya saman khareed bhi sakte hain (supplier list, ticket ka Supplier aur BUY — sab jagah aayega). Khata ek hi rahega.',
          )}`}
          on={values.alsoSupplier}
          onChange={(alsoSupplier) => set({ alsoSupplier })}
        />
      )}
    </>
  )
}
