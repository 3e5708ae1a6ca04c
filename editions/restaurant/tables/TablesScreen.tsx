/*
 * Shows the restaurant's tables one section at a time, with counts by state above the plan. The
 * section names and table states come from the helpers beside the floor plan, and the dialogs do
 * the editing, deleting and printing. The chosen section and the edit mode live only in this
 * component. Adding tables or sections and changing the layout are offered only with the 'tables'
 * permission.
 */
import { useState } from 'react'
import { accepted } from '#core/database/refusal.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Chip } from '#kit/buttons/Chip.tsx'
import { Chips } from '#kit/buttons/Chips.tsx'
import { Page, type PageAction } from '#kit/frame/Page.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { askText } from '#kit/overlays/askText.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { restaurantCalls } from '../calls.ts'
import { usePermission } from '../staff/access.ts'
import { FloorPlan, tableSections, tableState, tableStates } from './FloorPlan.tsx'
import { diningTables } from './table.ts'
import { editTable, printTableQrCards, showTableActions } from './tableDialogs.tsx'

export function TablesScreen() {
  const shop = useShopController()
  // The result is dropped: the call is there so that the screen draws again when the documents
  // change, since the reads below go straight to the controller.
  useShop(({ docs }) => docs)
  const tables = shop.docs.of(diningTables).rows
  const isManager = usePermission('tables')
  const [chosen, choose] = useState('')
  const [isEditing, setEditing] = useState(false)
  const names = tableSections(shop)
  // The choice is checked against the present names on each draw. At the start it is empty, and a
  // section may disappear later; both cases show the first section instead of an empty plan.
  const section = names.includes(chosen) ? chosen : names[0]
  const inSection = (name: string) => tables.filter((table) => table.section === name)
  // Counts over all sections, unlike the numbers on the section chips, so the pills and the
  // subtitle stay the same when another section is chosen.
  const inState = (state: string) => tables.filter((table) => tableState(shop, table) === state).length
  // The section on display becomes the preset one in the form, though the user can still change it
  // there.
  const add = () => editTable(shop, section)
  // A cancelled or empty question ends here without a write. The new name is chosen after the
  // write, because a name that tableSections does not list yet would fall back to the first
  // section.
  const addSection = async () => {
    const name = await askText({ title: 'Naya section', label: 'Section ka naam', yes: 'Add' })
    if (!name) return
    accepted(await restaurantCalls(shop).addTableSection(name))
    choose(name)
  }
  // Kept as a list so that it can be spread into the page's actions for a manager and left out for
  // others.
  const managing: PageAction[] = [
    {
      label: isEditing ? 'Edit khatam' : 'Layout edit (drag)',
      icon: isEditing ? 'check' : 'edit',
      run: () => setEditing(!isEditing),
    },
  ]
  // Printing the QR cards is offered without the permission and takes the tables of every section,
  // not just the one shown.
  return (
    <Page
      title="Tables"
      subtitle={`${tables.length} tables • ${inState('free')} free`}
      fills
      floating={isManager ? { label: 'Table add', icon: 'add', run: add } : undefined}
      actions={[
        ...(isManager ? managing : []),
        { label: 'Sab QR cards print', icon: 'qr', run: () => printTableQrCards(shop, tables) },
      ]}
      band={
        <Stack gap={8}>
          <Chips
            label="Section"
            form="solid"
            oneLine
            choices={names.map((name) => ({ value: name, label: `${name} (${inSection(name).length})` }))}
            value={section}
            onChange={choose}
          >
            {isManager && <Chip label="Naya section" icon="add" onPress={addSection} />}
          </Chips>
          <Stack row wrap gap={8} align="center">
            {Object.entries(tableStates).map(([state, { label, tone }]) => (
              <Pill key={state} tone={tone}>
                {label} ({inState(state)})
              </Pill>
            ))}
            {isEditing && <Text size="label">Table ko pakar kar us ki jagah par rakhein</Text>}
          </Stack>
        </Stack>
      }
    >
      {inSection(section).length > 0 ? (
        <FloorPlan
          tables={inSection(section)}
          isEditing={isEditing}
          onOpen={(table) => showTableActions(shop, table)}
        />
      ) : (
        <EmptyState
          icon="table"
          title="Is section mein koi table nahi"
          action={isManager && <Button label="Table add" kind="primary" onPress={add} />}
        />
      )}
    </Page>
  )
}
