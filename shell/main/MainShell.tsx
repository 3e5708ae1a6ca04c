/*
 * Builds the general shell around one navigation object: `useShellNavigation` holds the open tab
 * and pages, and the menus, bars and page stack all read it. The width hooks only choose what
 * stands around `PageStack` and `KeptTabs`, which keep their place in the tree in each layout.
 * `KeptTabs` gets a function that turns a tab's id into its screen.
 */
import { useEffect } from 'react'
import { KeptTabs } from '#kit/frame/KeptTabs.tsx'
import { TabHeadEnd } from '#kit/frame/Page.tsx'
import { PageGuard } from '#kit/frame/PageGuard.tsx'
import { PageStack } from '#kit/frame/PageStack.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { BottomBar } from '#kit/menus/BottomBar.tsx'
import { ShellFrame } from '#kit/shells/ShellFrame.tsx'
import { useMenuKeys } from '#kit/shortcuts/useCommandKeys.ts'
import { DesktopFootBar } from '../desktop/DesktopFootBar.tsx'
import { DesktopSideMenu } from '../desktop/DesktopSideMenu.tsx'
import { DesktopTopBar } from '../desktop/DesktopTopBar.tsx'
import { useShopShortcuts, useSideCommands } from '../desktop/desktopCommands.ts'
import { useDesktopView } from '../desktop/useDesktopView.ts'
import { useEdition } from '../Edition.ts'
import { LoadedScreen, preloadScreen } from '../menu/LoadedScreen.tsx'
import { useShopMenus } from '../menu/useMenu.ts'
import { CloudSyncChip } from './CloudSyncChip.tsx'
import { ShellRail } from './ShellRail.tsx'
import { useCounterButton, usePlaces } from './shellButtons.ts'
import { type ShellNavigation, useShellNavigation } from './useShellNavigation.tsx'

/**
 * The shell of all kinds without one of their own. Around the tabs it draws the desktop view, a rail or the phone's
 * bottom bar; open tabs and pages keep their state when it switches between these.
 */
export function MainShell() {
  const desktop = useDesktopView()
  const isPhone = useIsPhone()
  const at = useShellNavigation()
  // Called in each layout, since hooks must run in the same order on each render; `desktop` goes
  // in as an argument instead of guarding the call.
  const side = useMenuKeys(useSideCommands(), desktop)
  const { home } = useEdition()
  useShopShortcuts(desktop)
  usePreloadedTabs()

  const tab = (id: string) => {
    // An id without an entry here, such as `home`, or an entry without a screen gives undefined
    // and so shows the edition's home. Only the home is told `desktop`; the other tabs get empty
    // props.
    const screen = at.tabs.find((entry) => entry.id === id)?.screen
    return (
      <PageGuard>
        {screen ? <LoadedScreen load={screen} props={{}} /> : <LoadedScreen load={home} props={{ desktop }} />}
      </PageGuard>
    )
  }

  // A window that is neither desktop nor phone gets the rail, no top or foot bar, and the sync
  // chip in the tab's head.
  return (
    <ShellFrame
      side={desktop ? <DesktopSideMenu at={at} commands={side} /> : !isPhone && <ShellRail at={at} />}
      top={desktop && <DesktopTopBar at={at} side={side} />}
      foot={desktop && <DesktopFootBar at={at} />}
    >
      <PageStack pages={at.pages}>
        <TabHeadEnd value={desktop ? undefined : <CloudSyncChip />}>
          <KeptTabs selected={at.tab} tab={tab} />
        </TabHeadEnd>
        {isPhone && <ShellBottomBar at={at} />}
      </PageStack>
    </ShellFrame>
  )
}

/** Loads the code of the tabs when the browser is idle. */
function usePreloadedTabs(): void {
  const { tabs } = useShopMenus()
  useEffect(() => {
    // `preloadScreen` swallows a failed load, so nothing is left unhandled here.
    const quiet = requestIdleCallback(() => {
      for (const { screen } of tabs) if (screen) void preloadScreen(screen)
    })
    // Drops a callback still waiting when the tabs change or the shell goes; loads already started
    // run on.
    return () => cancelIdleCallback(quiet)
  }, [tabs])
}

function ShellBottomBar({ at }: { at: ShellNavigation }) {
  return <BottomBar commands={usePlaces(at)} main={useCounterButton()} current={at.tab} mainLabelled />
}
