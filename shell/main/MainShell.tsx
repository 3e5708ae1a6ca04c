import { useEffect } from 'react'
import { KeptTabs } from '../../kit/frame/KeptTabs.tsx'
import { TabHeadEnd } from '../../kit/frame/Page.tsx'
import { PageGuard } from '../../kit/frame/PageGuard.tsx'
import { PageStack } from '../../kit/frame/PageStack.tsx'
import { useNarrowerThan } from '../../kit/frame/widths.ts'
import { useMenuKeys } from '../../kit/keyboard/useCommandKeys.ts'
import { ShellFrame } from '../../kit/shells/ShellFrame.tsx'
import { DesktopFootBar } from '../desktop/DesktopFootBar.tsx'
import { DesktopSideMenu } from '../desktop/DesktopSideMenu.tsx'
import { DesktopTopBar } from '../desktop/DesktopTopBar.tsx'
import { useShopShortcuts, useSideCommands } from '../desktop/desktopCommands.ts'
import { useDesktopView } from '../desktop/useDesktopView.ts'
import { useEdition } from '../Edition.ts'
import { LoadedScreen, preloadScreen } from '../menu/LoadedScreen.tsx'
import { useShopMenus } from '../menu/useMenu.ts'
import { CloudSyncChip } from './CloudSyncChip.tsx'
import { ShellBottomBar } from './ShellBottomBar.tsx'
import { ShellRail } from './ShellRail.tsx'
import { useShellNavigation } from './useShellNavigation.tsx'

/**
 * The frame of the seven kinds that sell from a product list or a wallet: their tabs, with the desktop view's bars
 * around them, a rail beside them or the phone's bar below. Tabs and pages stay as they are when the form changes.
 */
export function MainShell() {
  const desktop = useDesktopView()
  const narrow = useNarrowerThan(900)
  const at = useShellNavigation()
  const side = useMenuKeys(useSideCommands(), desktop)
  const { home } = useEdition()
  useShopShortcuts(desktop)
  usePreloadedTabs()

  const tab = (id: string) => {
    const screen = at.tabs.find((entry) => entry.id === id)?.screen
    return (
      <PageGuard>
        {screen ? <LoadedScreen load={screen} props={{}} /> : <LoadedScreen load={home} props={{ desktop }} />}
      </PageGuard>
    )
  }

  return (
    <ShellFrame
      side={desktop ? <DesktopSideMenu at={at} commands={side} /> : !narrow && <ShellRail at={at} />}
      top={desktop && <DesktopTopBar at={at} side={side} />}
      foot={desktop && <DesktopFootBar at={at} />}
    >
      <PageStack pages={at.pages}>
        <TabHeadEnd value={desktop ? undefined : <CloudSyncChip />}>
          <KeptTabs selected={at.tab} tab={tab} />
        </TabHeadEnd>
        {narrow && <ShellBottomBar at={at} />}
      </PageStack>
    </ShellFrame>
  )
}

/** Loads the code of the tabs when the browser is idle. */
function usePreloadedTabs(): void {
  const { tabs } = useShopMenus()
  useEffect(() => {
    const quiet = requestIdleCallback(() => {
      for (const { screen } of tabs) if (screen) void preloadScreen(screen)
    })
    return () => cancelIdleCallback(quiet)
  }, [tabs])
}
