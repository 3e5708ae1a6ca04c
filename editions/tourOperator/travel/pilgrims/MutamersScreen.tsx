/*
 * Shows the searchable list of pilgrims, with ticks for moving several into a group at once. The
 * route can open the form directly, blank or for one pilgrim. The set of ticked ids lives in the
 * screen and is shared by the tick boxes in the rows and cards and by the bar above the list,
 * which calls moveMutamers and then clears it. Rights decide which of these controls appear.
 */
import { useState } from 'react'
import { accepted } from '#core/database/refusal.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Checkbox } from '#kit/buttons/Checkbox.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { recordChoices } from '#kit/fields/namedChoices.ts'
import type { PageAction } from '#kit/frame/Page.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import type { ListFilter } from '#kit/shapes/useFoundRows.ts'
import { Text } from '#kit/typography/Text.tsx'
import { useOpenedRecord } from '#shell/menu/useMenu.ts'
import { useAgency } from '../../access/agency.ts'
import { openRowMenu } from '../../access/listParts.tsx'
import { requireRecord } from '../../access/record.ts'
import type { Route } from '../../access/routes.ts'
import { type Group, groups } from '../groups/group.ts'
import { type Pilgrim, pilgrims } from './pilgrim.ts'
import { exportPilgrims, PilgrimCard, pilgrimActions, pilgrimColumns } from './pilgrimRows.tsx'
import { showPilgrimForm } from './showPilgrimForm.tsx'

export function MutamersScreen({ sub, id }: Route) {
  const { shop, docs, can } = useAgency()
  const list = docs.of(pilgrims)
  const selection = useSelection()
  const maqam = useMaqamAction()
  // Governs the tick boxes, their column and opening a row for editing.
  const mayEdit = can('mutamers:e')
  const add = () => showPilgrimForm(shop)
  const edit = (pilgrim: Pilgrim) => showPilgrimForm(shop, { pilgrim })
  useOpenedRecord(sub === 'new' ? sub : undefined, add)
  // The id is held back until the list is loaded, because requireRecord needs the pilgrim to be
  // there.
  useOpenedRecord(sub === 'edit' && list.loaded ? id : undefined, () => edit(requireRecord(shop, pilgrims, id)))
  // Gives false without the right to edit, so a card then shows no box. Table and card use the
  // same function and therefore the same selection.
  const box = (pilgrim: Pilgrim) =>
    mayEdit && (
      <Checkbox
        label={`Select ${pilgrim.name}`}
        hideLabel
        checked={selection.ids.has(pilgrim.uid)}
        onChange={(isOn) => selection.mark([pilgrim], isOn)}
      />
    )
  return (
    <ListPage<Pilgrim>
      title="Mutamers / Pilgrims List"
      subtitle={() => 'Manage individual pilgrim details, Passport numbers, Visa info, and Group allocations.'}
      rows={list.rows}
      version={docs}
      loadingOlder={!list.loaded || !docs.of(groups).loaded}
      rowKey={({ uid }) => uid}
      search={{
        hint: 'Search by Name, Passport, or MOFA...',
        texts: ({ name, passport_no, mofa_no }) => [name, passport_no, mofa_no],
      }}
      filters={[groupFilter(docs.of(groups).rows)]}
      actions={() => [
        { label: 'Export to Excel', icon: 'excel', run: () => exportPilgrims(shop) },
        ...(can('mutamers:c') ? [maqam] : []),
      ]}
      figures={(found) => <SelectionBar found={found} selection={selection} />}
      add={can('mutamers:c') ? { label: 'Add Mutamer', icon: 'add', run: add } : undefined}
      columns={[...(mayEdit ? [{ label: 'Sel.', width: 26, cell: box }] : []), ...pilgrimColumns(shop)]}
      minWidth={1040}
      dense
      rowHeight={76}
      card={(pilgrim) => <PilgrimCard shop={shop} pilgrim={pilgrim} box={box(pilgrim)} />}
      onOpen={mayEdit ? edit : undefined}
      onMore={(pilgrim) => openRowMenu(pilgrim.name, pilgrimActions(shop, pilgrim))}
      empty={{ icon: 'pilgrims', title: 'Koi pilgrim nahi — "Add Mutamer" dabayein.', text: '' }}
    />
  )
}

/**
 * A choice with an empty value gets no test, so it narrows nothing; any other keeps the pilgrims
 * whose group_id equals it.
 */
const groupFilter = (all: readonly Group[]): ListFilter<Pilgrim> => ({
  label: 'Group',
  form: 'dropdown',
  choices: recordChoices(all, 'All pilgrims').map((choice) => ({
    ...choice,
    keeps: choice.value ? ({ group_id }) => group_id === choice.value : undefined,
  })),
})

/**
 * In milliseconds. Nothing is requested during this pause.
 */
const connectingPause = 700

/** The visa portal offers nothing to connect to, so this leads to the passport's own zone. */
function useMaqamAction(): PageAction {
  const { shop } = useAgency()
  const [isConnecting, setConnecting] = useState(false)
  // The action is disabled while it waits, so a second press cannot open a second form. Afterwards
  // a notice tells the user to fill in the data from a passport scan, and the form opens with
  // scans on.
  async function run() {
    setConnecting(true)
    await new Promise((resolve) => setTimeout(resolve, connectingPause))
    setConnecting(false)
    notice('MAQAM / NUSUK portal se connect… passport scan / MRZ se data bharein.')
    void showPilgrimForm(shop, { scans: true })
  }
  return { label: isConnecting ? 'Connecting…' : 'Fetch MAQAM Data', icon: 'download', disabled: isConnecting, run }
}

/**
 * Holds ids instead of pilgrims, so a tick outlasts a changed record.
 */
function useSelection() {
  const [ids, setIds] = useState<ReadonlySet<string>>(new Set())
  function mark(some: readonly Pilgrim[], isOn: boolean) {
    const marked = new Set(some.map(({ uid }) => uid))
    // Builds a new set each time, since React would not notice a change inside the old one. With a
    // and b ticked, marking b and c on gives a, b, c; marking them off leaves a.
    setIds((before) => new Set(isOn ? [...before, ...marked] : [...before].filter((id) => !marked.has(id))))
  }
  return { ids, mark, clear: () => setIds(new Set()) }
}

/**
 * Counts the found rows, ticks or unticks all of them, and moves the ticked pilgrims to a group.
 */
function SelectionBar({ found, selection }: { found: readonly Pilgrim[]; selection: ReturnType<typeof useSelection> }) {
  const { docs, calls, can } = useAgency()
  // Move stays disabled while this is empty. The operation would read an empty group id as taking
  // the pilgrims out of their groups, which this bar does not offer. The choice is kept after a
  // move, ready for the next lot.
  const [target, setTarget] = useState('')
  // Leaves out ids whose pilgrim is no longer there. It does not look at the found rows: a pilgrim
  // ticked before a new search still counts and is moved, even when the list no longer shows him.
  const selected = [...selection.ids].filter((id) => docs.get(pilgrims, id))
  // True for an empty list as well, but the button that uses it is hidden then.
  const hasAll = found.every(({ uid }) => selection.ids.has(uid))
  async function move() {
    // The count comes from the operation, which skips pilgrims it cannot find, so it may be lower
    // than the number selected. The ticks are cleared only after this line has succeeded.
    const count = accepted(await calls.moveMutamers(selected, target))
    selection.clear()
    notice(`✅ ${count} pilgrim(s) move ho gaye.`)
  }
  return (
    <Stack row wrap align="center" justify="space-between">
      <Stack row align="center">
        <Text tone="muted">{`Showing ${found.length} of ${docs.of(pilgrims).rows.length} pilgrims`}</Text>
        {found.length > 0 && can('mutamers:e') && (
          <Button
            size="small"
            label={hasAll ? 'Select none' : `Select all (${found.length})`}
            onPress={() => selection.mark(found, !hasAll)}
          />
        )}
      </Stack>
      {selected.length > 0 && (
        <Stack row wrap gap={8} align="center">
          <Text size="name">{selected.length} selected</Text>
          <Dropdown
            label="Move to group"
            hideLabel
            size="small"
            choices={recordChoices(docs.of(groups).rows, '— Move to group —')}
            value={target}
            onChange={setTarget}
          />
          <Button size="small" kind="accent" label="Move" disabled={!target} onPress={move} />
          <Button size="small" kind="quiet" label="Clear" onPress={selection.clear} />
        </Stack>
      )}
    </Stack>
  )
}
