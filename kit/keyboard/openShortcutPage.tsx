import { openPage } from '../frame/openPage.ts'
import { Page } from '../frame/Page.tsx'
import { currentTheme } from '../theme/currentTheme.ts'
import { menusOfKind } from './menusOfKind.ts'
import { ShortcutCustomiser } from './ShortcutCustomiser.tsx'

/** The page on which the user changes the keys of his business. */
export function openShortcutPage(): void {
  void openPage(
    <Page title="Keyboard shortcuts" subtitle="Apni marzi ki keys">
      <ShortcutCustomiser menus={menusOfKind(currentTheme().kind)} />
    </Page>,
  )
}
