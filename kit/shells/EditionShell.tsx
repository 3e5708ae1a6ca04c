import { type ReactNode, useEffect, useMemo, useReducer, useState } from 'react'
import type { Command } from '../command.ts'
import { useBackRequest } from '../frame/backRequests.ts'
import { createOpenPages } from '../frame/openPages.ts'
import { PageStack } from '../frame/PageStack.tsx'
import { useRegistered } from '../frame/screenRegistry.ts'
import { phoneBelow, useNarrowerThan } from '../frame/widths.ts'
import type { IconKey } from '../icons/IconKey.ts'
import { BottomBar } from '../menus/BottomBar.tsx'
import { SideMenu } from '../menus/SideMenu.tsx'
import { useShared } from '../sharedValue.ts'
import { KeyHintsBar } from '../shortcuts/KeyHintsBar.tsx'
import { type KeyHint, keyHints } from '../shortcuts/keyHints.ts'
import { type ShortcutMenu, useShortcutLabels, useShortcutList } from '../shortcuts/shortcuts.ts'
import { tileName, tileShortcuts, useMenuKeys } from '../shortcuts/useCommandKeys.ts'
import { useLook } from '../theme/KitProvider.tsx'
import { searchShortcuts } from './EditionTopBar.tsx'
import { openDrawer } from './openDrawer.tsx'
import { openTab, type Place, type Shell, shells } from './openTab.ts'
import { ShellFrame } from './ShellFrame.tsx'
import { ToolOffPage, type ToolSwitches } from './toolSwitches.tsx'

export interface EditionTab {
  key: string
  label: string
  icon: IconKey
  group?: string
  badge?: number | string
  /** the badge asks for action now */
  urgent?: boolean
}

/** What head, foot and top bar need to know of the side menu. */
export interface MenuState {
  collapsed: boolean
  /** folds the menu to its icons and back, where that is possible */
  toggle?: () => void
  /** shows the menu where it is folded away */
  open?: () => void
}

export interface EditionShellProps {
  /** the menu, as far as the user may see it */
  tabs: readonly EditionTab[]
  /** what stands behind each key, also those without a menu row; an unknown one leads home */
  pages: Readonly<Record<string, (place: Place) => ReactNode>>
  /** keys that do their work over the page in use, such as a dialog */
  actions?: Readonly<Record<string, () => unknown>>
  home?: string
  /** the page shown first, in place of the home */
  start?: Place
  /** for pages without a menu row: the key of the row that is marked while they are shown */
  shownUnder?: Readonly<Record<string, string>>
  switches: ToolSwitches
  mayOpen?: Shell['mayOpen']
  /** the keys of the kind's screens, as the list of shortcuts shows them */
  shortcuts?: readonly ShortcutMenu[]
  /** the kind's function-key menu, whose labels name its keys in that list */
  keyTiles?: readonly Command[]
  /** who works here; another one starts at home */
  user?: string
  head: (menu: MenuState) => ReactNode
  foot: (menu: MenuState) => ReactNode
  top?: (menu: MenuState) => ReactNode
  /** the places of a phone: those beside the main button, the last of them marked for all pages without their own */
  bottom: {
    places: readonly EditionTab[]
    main: Omit<Command, 'open'> & { open?: () => void }
    mainLabelled?: boolean
  }
  /** from this window width on the menu appears beside the page */
  wideFrom?: number
  /** below this width there is a bottom bar */
  bottomBelow?: number
  /** the menu can be folded to its icons, and opens from the side on narrow windows */
  folds?: boolean
  /** the key hints under the menu's pages; without it only pages that lie over them have some */
  hints?: (place: Place) => readonly KeyHint[]
}

/** Below this window width the menu shows its icons alone, so that the page keeps room for its columns. */
const namesFrom = 992

/** The frame of an edition: menu, bars and the page of the chosen key. What it shows is all handed in. */
export function EditionShell(props: EditionShellProps) {
  const {
    pages,
    actions = {},
    switches,
    mayOpen,
    shortcuts = [],
    keyTiles = [],
    home = 'dash',
    user = '',
    wideFrom = phoneBelow,
    folds,
  } = props
  const { kind } = useLook()
  const [openPages] = useState(createOpenPages)
  const [place, setPlace] = usePlace(home, user, props.start)
  const [recordsOpened, countRecord] = useReducer((count: number) => count + 1, 0)
  const [folded, setFolded] = useState(false)
  const collapsed = useNarrowerThan(namesFrom) || folded
  const wide = !useNarrowerThan(wideFrom)
  const hasBottom = useNarrowerThan(props.bottomBelow ?? wideFrom)
  const covered = useShared(openPages.list).length > 0
  const shown = Object.hasOwn(pages, place.key) || Object.hasOwn(actions, place.key) ? place : { key: home }

  const go = async (next: Place) => {
    if (openPages.list.get().length > 0 && !(await openPages.closeAll())) return
    const stays = next.key === shown.key && ![next.sub, next.id, shown.sub, shown.id].some(Boolean)
    if (!stays && (await openPages.base.mayLeave?.()) === false) return
    setPlace(next)
    // A page that is asked for the same record or part again must open it again.
    if (next.id || next.sub) countRecord()
  }
  const isOn = (key: string) => switches.isOn(`${kind}.${key}`)
  const show = (next: Place) => (Object.hasOwn(actions, next.key) ? actions[next.key]() : go(next))
  useRegistered(shells, { isOn, mayOpen, show, showOff: go }, { alsoCovered: true })
  useShortcutList(shortcuts, (action, menu) => (menu === tileShortcuts ? tileName(keyTiles, action) : action.label))
  const search = useShortcutLabels(searchShortcuts)('shell.search')
  useBackRequest(() => go({ key: home }), { enabled: shown.key !== home })

  const rows = useMemo(
    () =>
      props.tabs.flatMap(({ key, label, ...tab }): Command | [] => {
        const id = `${kind}.${key}`
        return switches.isOn(id)
          ? { ...tab, id: key, label: switches.labelFor(id, label), open: () => openTab(key) }
          : []
      }),
    [props.tabs, switches, kind],
  )
  const commands = useMenuKeys(rows)

  const hints = covered ? keyHints({ back: true, search, menu: true }) : (props.hints?.(shown) ?? [])
  const menu: MenuState = { collapsed, toggle: folds ? () => setFolded(!folded) : undefined }
  const openMenu = () =>
    openDrawer((close) => {
      const inDrawer = commands.map((command) => ({ ...command, open: () => close(command.open) }))
      const open = { collapsed: false }
      return <SideMenu commands={inDrawer} current={shown.key} head={props.head(open)} foot={props.foot(open)} />
    })

  return (
    <ShellFrame
      side={
        wide && (
          <SideMenu
            commands={commands}
            current={props.shownUnder?.[shown.key] ?? shown.key}
            collapsed={collapsed}
            head={props.head(menu)}
            foot={props.foot(menu)}
          />
        )
      }
      top={props.top?.({ ...menu, open: folds && !wide ? openMenu : undefined })}
      foot={wide && <KeyHintsBar hints={hints} />}
    >
      <PageStack pages={openPages}>
        <TabPage
          key={`${user}/${shown.key}/${shown.sub}/${(shown.id || shown.sub) && recordsOpened}`}
          place={shown}
          {...props}
        />
        {hasBottom && <Places {...props.bottom} current={shown.key} />}
      </PageStack>
    </ShellFrame>
  )
}

function usePlace(home: string, user: string, start: Place = { key: home }) {
  const [place, setPlace] = useState(start)
  const [known, setKnown] = useState(user)
  if (known !== user) {
    setKnown(user)
    setPlace({ key: home })
  }
  return [place, setPlace] as const
}

function TabPage({ place, pages, switches }: { place: Place } & Pick<EditionShellProps, 'pages' | 'switches'>) {
  const id = `${useLook().kind}.${place.key}`
  // biome-ignore lint/correctness/useExhaustiveDependencies: one opening is one use
  useEffect(() => switches.noteUse(id), [id])
  return switches.isOn(id) ? pages[place.key]?.(place) : <ToolOffPage />
}

function Places({ places, main, mainLabelled, current }: EditionShellProps['bottom'] & { current: string }) {
  const known = [main.id, ...places.map((place) => place.key)].includes(current)
  return (
    <BottomBar
      commands={places.map(({ key, ...place }) => ({ ...place, id: key, open: () => openTab(key) }))}
      main={{ ...main, open: main.open ?? (() => openTab(main.id)) }}
      mainLabelled={mainLabelled}
      current={known ? current : places.at(-1)?.key}
    />
  )
}
