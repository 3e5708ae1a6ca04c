import { useState } from 'react'
import { changedValues } from '#core/database/documents/docFamily.ts'
import { withNewer } from '#core/database/documents/savedMeanwhile.ts'
import { refusalOf } from '#core/database/refusal.ts'
import { sameName } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { useSettings } from '#editions/shared/settings/useSettings.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import { AddField } from '#kit/fields/AddField.tsx'
import { SearchField } from '#kit/fields/SearchField.tsx'
import { openPage } from '#kit/frame/openPage.ts'
import { Page } from '#kit/frame/Page.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { openForm } from '#kit/overlays/openForm.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { restaurantCalls } from '../calls.ts'
import { showTextSlip } from '../papers/slipChoosers.tsx'
import { menuSlipText } from '../papers/slipTexts.ts'
import { restaurantSettings, restaurantSettingsOf } from '../settings/settings.ts'
import { DishGrid, EmptyMenu, useDishFilter } from './DishGrid.tsx'
import { MenuItemForm } from './MenuItemForm.tsx'
import { type MenuItem, menuItems } from './menuItem.ts'

export function MenuScreen() {
  const shop = useShopController()
  const items = useDocs(menuItems).rows
  const [text, setText] = useState('')
  const { category, found, chips } = useDishFilter(items, useSettings(restaurantSettings).cats, text)
  return (
    <Page
      title="Menu"
      subtitle={`${items.length} items • ${items.filter(({ active }) => active).length} active`}
      actions={[
        { label: 'Categories / Stations', icon: 'categories', run: () => editCategoriesAndStations(shop) },
        { label: 'Menu print', icon: 'printer', run: () => showTextSlip(shop, 'Menu', menuSlipText(shop)) },
      ]}
      floating={{ label: 'Naya item', icon: 'add', run: () => openPage(<MenuItemForm category={category} />) }}
      band={
        <Stack gap={8}>
          <SearchField label="Menu mein dhoondein" hint="Menu mein dhoondein…" value={text} onChange={setText} />
          {chips}
        </Stack>
      }
    >
      {items.length === 0 && <EmptyMenu title="Menu khali hai" />}
      {items.length > 0 && found.length === 0 && <EmptyState icon="search" title="Koi item nahi mila" />}
      <DishGrid items={found} onPick={openItem} />
    </Page>
  )
}

const openItem = (item: MenuItem) => void openPage(<MenuItemForm item={item} />)

function editCategoriesAndStations(shop: ShopController): Promise<unknown> {
  const { cats, stations } = restaurantSettingsOf(shop)
  return openForm({
    title: 'Categories / Stations',
    icon: 'categories',
    values: { cats, stations },
    fields: ({ values, set }) => (
      <>
        <NameList
          title="Menu categories"
          addLabel="Nayi category"
          names={values.cats}
          onChange={(cats) => set({ cats })}
        />
        <NameList
          title="Kitchen stations"
          addLabel="Naya station"
          names={values.stations}
          onChange={(stations) => set({ stations })}
        />
      </>
    ),
    save: async (values) => {
      const now = restaurantSettingsOf(shop)
      const lists = withNewer(values, { cats, stations }, { cats: now.cats, stations: now.stations })
      return refusalOf(await restaurantCalls(shop).saveMenuLists(changedValues(now, lists)))
    },
  })
}

interface NameListProps {
  title: string
  addLabel: string
  names: string[]
  onChange: (names: string[]) => void
}

/** Buttons change the order, so that fingers and keys can do it as well as a mouse. */
function NameList({ title, addLabel, names, onChange }: NameListProps) {
  const [typed, setTyped] = useState('')
  const move = (from: number, to: number) => onChange(names.toSpliced(from, 1).toSpliced(to, 0, names[from]))
  const add = () => {
    if (typed.trim() && !names.some((name) => sameName(name, typed))) onChange([...names, typed.trim()])
    setTyped('')
  }
  const small = { iconOnly: true, size: 'small', kind: 'quiet', enter: 'skip' } as const
  return (
    <Stack gap={4}>
      <SectionTitle>{title}</SectionTitle>
      {names.map((name, at) => (
        <Stack key={name} row gap={4} align="center">
          <TwoLineText title={name} />
          <Button
            {...small}
            label={`${name} upar`}
            icon="arrow_up"
            disabled={at === 0}
            onPress={() => move(at, at - 1)}
          />
          <Button
            {...small}
            label={`${name} neeche`}
            icon="arrow_down"
            disabled={at === names.length - 1}
            onPress={() => move(at, at + 1)}
          />
          <Button {...small} label={`${name} hatayein`} icon="close" onPress={() => onChange(names.toSpliced(at, 1))} />
        </Stack>
      ))}
      <AddField label={addLabel} value={typed} onChange={setTyped} onAdd={add} onLeave={add} />
    </Stack>
  )
}
