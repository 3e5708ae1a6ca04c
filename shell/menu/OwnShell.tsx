import { say } from '#core/formats/say.ts'
import { kindOf } from '#core/shop/shopOptions.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { notice } from '#kit/overlays/notice.ts'
import { EditionShell, type EditionShellProps, type EditionTab } from '#kit/shells/EditionShell.tsx'
import type { Place } from '#kit/shells/openTab.ts'
import type { ToolSwitches } from '#kit/shells/toolSwitches.tsx'
import { switchId } from './createMenu.ts'
import { LoadedScreen } from './LoadedScreen.tsx'
import { entryProps, type MenuEntry, openEntry, runEntry } from './MenuEntry.ts'
import { RightsContext, useEntryKeys } from './useMenu.ts'

/** An entry as a row of a menu: `{ ...entries.orders, group: 'Kaam', badge: waiting }`. */
export type MenuRow = MenuEntry & Pick<EditionTab, 'group' | 'badge' | 'urgent'>

type FromEntries = 'tabs' | 'pages' | 'actions' | 'home' | 'switches' | 'mayOpen' | 'bottom'

interface Props extends Omit<EditionShellProps, FromEntries> {
  /** all that can be opened, also what no menu lists */
  entries: Readonly<Record<string, MenuEntry>>
  home: MenuEntry
  sideMenu: readonly MenuRow[]
  /** a phone's bottom bar: the last place is marked for all pages without their own */
  bottom: { places: readonly MenuRow[]; main: MenuRow; mainLabelled?: boolean }
  /** Whether the user at work has a right; entries whose right is missing leave the menus and do not open. */
  hasRight?: (right: string) => boolean
  /** Asked before every entry opens, for a PIN; false stays on the page in use. */
  unlock?: (entry: MenuEntry, place: Place) => boolean | Promise<boolean>
}

/** The shell of a kind that does not work in the general one, put together from its menu entries. */
export function OwnShell(props: Props) {
  return (
    <RightsContext value={props.hasRight}>
      <Frame {...props} />
    </RightsContext>
  )
}

function Frame({ entries, home, sideMenu, bottom, hasRight, unlock, ...frame }: Props) {
  const shop = useShopController()
  const all = Object.values(entries)
  const switches = useEntrySwitches(all)
  useEntryKeys(all)

  const isAllowed = ({ right }: MenuEntry) => !right || !hasRight || hasRight(right)
  const mayOpen = (place: Place) => {
    const entry = all.find(({ id }) => id === place.key)
    if (!entry) return true
    if (isAllowed(entry)) return unlock?.(entry, place) ?? true
    notice(say('You do not have permission for this', 'Aap ko is ki ijazat nahi'), true)
    return false
  }
  const tabsOf = (rows: readonly MenuRow[]) =>
    rows
      .filter(isAllowed)
      .map(({ id, label, icon, group, badge, urgent }): EditionTab => ({ key: id, label, icon, group, badge, urgent }))
  const pages = all.filter(isAllowed).flatMap(({ id, screen }) => {
    if (!screen) return []
    return [[id, (place: Place) => <LoadedScreen load={screen} props={entryProps(place)} />]]
  })
  const actions = all.flatMap((entry) => (entry.run ? [[entry.id, () => runEntry(entry, shop)]] : []))
  return (
    <EditionShell
      {...frame}
      home={home.id}
      tabs={tabsOf(sideMenu)}
      pages={Object.fromEntries(pages)}
      actions={Object.fromEntries(actions)}
      switches={switches}
      mayOpen={mayOpen}
      bottom={{
        ...bottom,
        places: tabsOf(bottom.places),
        main: { ...bottom.main, open: () => openEntry(bottom.main) },
      }}
    />
  )
}

/** The frame asks by `<kind>.<id>`; an entry may go by another name at the server. */
function useEntrySwitches(entries: readonly MenuEntry[]): ToolSwitches {
  const kind = useShop(kindOf)
  const features = useShop((shop) => shop.features)
  const names = new Map(entries.map((entry) => [`${kind}.${entry.id}`, switchId(kind, entry)]))
  const nameOf = (id: string) => names.get(id) ?? id
  return {
    isOn: (id) => features.isOn(nameOf(id)),
    labelFor: (id, label) => features.labelFor(nameOf(id), label),
    noteUse: (id) => features.noteUse(nameOf(id)),
  }
}
