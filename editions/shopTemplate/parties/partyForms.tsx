import { withNewer } from '#core/database/documents/savedMeanwhile.ts'
import { refusalOf } from '#core/database/refusal.ts'
import { Chips } from '#kit/buttons/Chips.tsx'
import { BalanceField } from '#kit/fields/BalanceField.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { numberFieldText, numberIn } from '#kit/formats/typedNumber.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { openForm } from '#kit/overlays/openForm.tsx'
import { bound } from '#kit/shapes/usePageForm.ts'
import type { BooksStore, TradeStore } from '../BooksStore.ts'
import type { CustomerPages } from './CustomerPages.ts'
import type { BooksSupplier, TradeCustomer } from './party.ts'
import { typedSites } from './typedSites.ts'

type Typed = Record<string, string>

/** The typed texts as a record's values. Of an existing record only what the user changed, so that other devices' edits stay. */
function valuesToStore(typed: Typed, start: Typed | undefined, knownSites: readonly string[] = []) {
  const stored = Object.entries(typed)
    .filter(([key, text]) => text !== start?.[key])
    .map(([key, text]) => {
      if (key === 'limit' || key === 'opening') return [key, numberIn(text)]
      return [key, key === 'sites' ? typedSites(text, knownSites) : text.trim()]
    })
  return Object.fromEntries(stored)
}

/** Adds a customer or changes one. Answers the id, nothing when the user went away. */
export async function editCustomer(
  books: TradeStore,
  pages: CustomerPages,
  customer?: TradeCustomer,
): Promise<string | undefined> {
  const { customers } = books.kind.families
  const [, regular] = books.kind.partyKinds
  const from = customer ?? customers.make({ kind: regular.key, limit: books.settings.limit }, customers.newId())
  const { uid, kind, name, phone, address, note, city = '', salesman = '' } = from
  const salesmen = pages.salesmen?.(books)
  const start: Typed = {
    ...{ kind, name, phone, address, note },
    limit: numberFieldText(Math.max(from.limit, 0)),
    sites: from.sites.join(', '),
    opening: numberFieldText(from.opening),
    ...(salesmen && { city, salesman }),
  }
  const offered = books.kind.offeredPartyKinds(books.settings)
  const kinds = books.kind.partyKinds
    .filter((partyKind) => offered.includes(partyKind) || partyKind.key === customer?.kind)
    .map(({ key, customerLabel }) => ({ value: key as string, label: customerLabel }))
  const salesmanChoices = ['', ...(salesmen ?? [])].map((value) => ({ value, label: value || 'Koi nahi' }))
  const saved = await openForm({
    title: customer ? 'Customer badlein' : pages.words.newTitle,
    icon: 'customers',
    width: 580,
    values: start,
    fields: (form) => (
      <>
        <Chips label="Qisam" choices={kinds} {...bound(form, 'kind')} />
        <TextField label={pages.words.nameLabel} autoFocus {...bound(form, 'name')} />
        <Panes stackBelow={300}>
          <TextField label="Phone" keys="tel" {...bound(form, 'phone')} />
          <NumberField label="Udhaar limit (Rs.)" {...bound(form, 'limit')} />
        </Panes>
        <Panes shares={[1, 2]} stackBelow={300}>
          {salesmen && <TextField label="Shehar" {...bound(form, 'city')} />}
          <TextField label="Pata" {...bound(form, 'address')} />
        </Panes>
        {!!salesmen?.length && (
          <Dropdown label="Salesman (commission)" choices={salesmanChoices} {...bound(form, 'salesman')} />
        )}
        <TextField label={pages.words.sitesLabel} {...bound(form, 'sites')} />
        <Panes stackBelow={300}>
          <BalanceField label="Pichla baqi (shuru ka)" owed="Lena hai" {...bound(form, 'opening')} />
          <TextField label="Note" {...bound(form, 'note')} />
        </Panes>
      </>
    ),
    save: async (typed) => {
      const store = customer ? books.db.changeCustomer : books.db.addCustomer
      const values = valuesToStore(typed, customer && start, customer?.sites)
      // The counter may have added a vehicle or a site meanwhile.
      const now = books.customers.get(uid)
      if (customer && now && values.sites) values.sites = withNewer(values.sites, customer.sites, now.sites)
      return refusalOf(await store(uid, values))
    },
    next: customer ? undefined : () => editCustomer(books, pages),
  })
  return saved && uid
}

/** Adds a supplier, perhaps with a name that was typed into a picker, or changes one. Answers the id. */
export async function editSupplier(
  books: BooksStore,
  supplier?: BooksSupplier,
  typedName = '',
): Promise<string | undefined> {
  const { suppliers } = books.kind.families
  const { uid, opening, ...from } = supplier ?? suppliers.make({ name: typedName }, suppliers.newId())
  const { name, phone, company, note } = from
  const start: Typed = { name, phone, company, note, opening: numberFieldText(opening) }
  const saved = await openForm({
    title: supplier ? 'Supplier badlein' : 'Naya supplier',
    icon: 'suppliers',
    values: start,
    fields: (form) => (
      <>
        <TextField label="Naam (jaise Madni Traders)" {...bound(form, 'name')} />
        <Panes stackBelow={300}>
          <TextField label="Phone" keys="tel" {...bound(form, 'phone')} />
          <TextField label="Company / brands" {...bound(form, 'company')} />
        </Panes>
        <Panes stackBelow={300}>
          <BalanceField label="Pichla dena (shuru ka)" owed="Dena hai" {...bound(form, 'opening')} />
          <TextField label="Note" {...bound(form, 'note')} />
        </Panes>
      </>
    ),
    save: async (typed) => {
      const store = supplier ? books.db.changeSupplier : books.db.addSupplier
      return refusalOf(await store(uid, valuesToStore(typed, supplier && start)))
    },
  })
  return saved && uid
}
