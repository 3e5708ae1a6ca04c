/*
 * Leads from the route to the list of clients, the short form or the page of one client. The list
 * reads the party records directly and fills in the received sums when the books behind them are
 * loaded. The form works on a trimmed copy of six text fields, sends what has to be saved and then
 * returns to the list.
 */
import { useState } from 'react'
import { changedValues } from '#core/database/documents/docFamily.ts'
import { accepted, refusalOf } from '#core/database/refusal.ts'
import type { Column } from '#kit/data/DataTable.tsx'
import { RecordCard } from '#kit/data/RecordCard.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { money } from '#kit/formats/money.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { FormPage } from '#kit/shapes/FormPage.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import { bound, usePageForm } from '#kit/shapes/usePageForm.ts'
import { Card } from '#kit/surfaces/Card.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { useAgency } from '../../access/agency.ts'
import { openRowMenu, type RowAction, RowActions } from '../../access/listParts.tsx'
import { navigateTo, type Route } from '../../access/routes.ts'
import { type Party, parties } from '../../parties/party.ts'
import { saveTarget } from '../../posting/batch.ts'
import { partyTrade } from '../../travel/payments/partyBalance.ts'
import { ClientPage } from './ClientPage.tsx'
import { figureFamilies } from './partyFigures.ts'

/** All clients with their papers, whatever their type; the short form; and the page of one of them. */
export function ClientsScreen({ sub, id }: Route) {
  // Undefined when no record is found for the id. The hook runs before the branches below, so its
  // call does not depend on the route.
  const client = useAgency().docs.get(parties, id)
  if (sub === 'new') return <ClientForm />
  // Editing needs the record. If there is none, the route falls through to ClientPage, which then
  // says that the client was not found, instead of opening an empty form that would create a new
  // one.
  if (sub === 'edit' && client) return <ClientForm client={client} />
  return id ? <ClientPage client={client} /> : <ClientList />
}

const openClient = ({ uid }: Party) => navigateTo('clients', 'view', uid)
/**
 * Joins what is there: both numbers as "cnic / passport", a single one without the slash, and a
 * dash if neither is filled in.
 */
const papersOf = ({ cnic, passport_no }: Party) => [cnic, passport_no].filter(Boolean).join(' / ') || '—'

function ClientList() {
  const { shop, docs, calls, can } = useAgency()
  // Only this figure waits for the books; names and contacts can be shown before it, with "…" in
  // its place.
  const received = (party: Party) => (docs.loaded(...figureFamilies) ? money(partyTrade(shop, party).received) : '…')
  async function remove({ uid, name }: Party) {
    if (await confirmDelete({ title: `${name} delete karein?` })) accepted(await calls.deleteClientRecord(uid))
  }
  // One list for the table row, the card and the row menu, so the three cannot differ in what they
  // allow. Opening needs no further right, while editing and deleting each ask for their own.
  const actions = (client: Party): RowAction[] => [
    { label: 'Open', icon: 'eye', run: () => openClient(client) },
    can('clients:e') && { label: 'Edit', icon: 'edit', run: () => navigateTo('clients', 'edit', client.uid) },
    can('clients:d') && { label: 'Delete', icon: 'delete', run: () => remove(client) },
  ]
  const columns: Column<Party>[] = [
    { label: 'Client', cell: ({ name }) => <Text size="name">{name}</Text>, sortBy: ({ name }) => name },
    { label: 'Contact', width: 150, cell: ({ contact }) => contact },
    { label: 'CNIC / Passport', width: 250, cell: papersOf },
    { label: 'Received', width: 140, align: 'right', cell: received },
    { label: 'Actions', width: 140, align: 'right', cell: (client) => <RowActions actions={actions(client)} /> },
  ]
  return (
    <ListPage<Party>
      title="Client Management"
      rows={docs.of(parties).rows}
      rowKey={({ uid }) => uid}
      search={{
        hint: 'Search client…',
        texts: ({ name, contact, cnic, passport_no }) => [name, contact, cnic, passport_no],
      }}
      add={can('clients:c') ? { label: 'New Client', icon: 'add', run: () => navigateTo('clients', 'new') } : undefined}
      cap={200}
      columns={columns}
      minWidth={860}
      rowHeight={50}
      card={(client) => (
        <RecordCard
          title={client.name}
          subtitle={client.contact}
          figures={[
            { label: 'CNIC / Passport', value: papersOf(client) },
            { label: 'Received', value: received(client) },
          ]}
          actions={<RowActions actions={actions(client)} />}
        />
      )}
      onOpen={openClient}
      onMore={(client) => openRowMenu(client.name, actions(client))}
      empty={{ icon: 'customers', title: 'Koi client nahi.', notFound: 'Koi client nahi.' }}
    />
  )
}

/**
 * The one list from which the type, the starting values and the saved values are derived. A field
 * added here also needs its input in ClientForm. `as const` keeps the names as literal types, on
 * which Particulars depends.
 */
const keys = ['name', 'contact', 'cnic', 'passport_no', 'address', 'notes'] as const

type Particulars = Record<(typeof keys)[number], string>

/**
 * Used for the starting values and again on saving, so both sides are trimmed alike: "Ali " typed
 * over "Ali" is no change to be saved. Without a source each field becomes an empty text.
 */
const particularsOf = (source?: Particulars) =>
  Object.fromEntries(keys.map((key) => [key, source?.[key].trim() ?? ''])) as Particulars

const backToList = () => navigateTo('clients')

function ClientForm({ client }: { client?: Party }) {
  const { calls } = useAgency()
  const form = usePageForm(() => particularsOf(client))
  // Fixed when the form opens and kept in state, so a second press on Save after a refusal aims at
  // the same target as the first.
  const [target] = useState(() => saveTarget(parties, client))
  async function save() {
    // An edit sends only the fields that differ from the start: if just the contact was changed,
    // only the contact goes out and the other five are left alone. A new client is sent with all
    // six.
    const values = particularsOf(form.latest())
    const refusal = refusalOf(
      await calls.saveClientDetails(client ? changedValues(form.start, values) : values, target),
    )
    // The refusal is handed back to FormPage, and the success notice is skipped. Returning
    // undefined stands for a saved record.
    if (refusal) return refusal
    notice('✅ Client save ho gaya.')
    return undefined
  }
  return (
    <FormPage
      title={client ? 'Edit Client' : 'New Client'}
      actions={[{ label: 'Cancel', icon: 'close', run: backToList }]}
      isChanged={form.changed.length > 0}
      saveLabel="Save"
      save={save}
      onSaved={backToList}
    >
      <Card>
        <Stack>
          <Grid>
            <TextField label="Name" required autoFocus {...bound(form, 'name')} />
            <TextField label="Contact" keys="tel" {...bound(form, 'contact')} />
            <TextField label="CNIC" {...bound(form, 'cnic')} />
            <TextField label="Passport" capitals {...bound(form, 'passport_no')} />
          </Grid>
          <Panes>
            <TextField label="Address" {...bound(form, 'address')} />
            <TextField label="Notes" {...bound(form, 'notes')} />
          </Panes>
        </Stack>
      </Card>
    </FormPage>
  )
}
