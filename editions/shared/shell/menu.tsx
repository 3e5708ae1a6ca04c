import { openPage } from '#kit/frame/openPage.ts'
import { LoadedScreen } from '#shell/menu/LoadedScreen.tsx'
import type { MenuEntry } from '#shell/menu/MenuEntry.ts'
import { shellEntries } from '#shell/menu/shellEntries.ts'

/** The entry's screen opens over the page in use, so that going back returns there. */
export function overPage({ screen, ...entry }: MenuEntry): MenuEntry {
  return screen ? { ...entry, run: () => void openPage(<LoadedScreen load={screen} props={{}} />) } : entry
}

/** What `KindShell` adds to every kind's entries. */
export const commonEntries = {
  printer: overPage(shellEntries.printer),
  wifiSync: overPage(shellEntries.wifiSync),
  support: overPage(shellEntries.support),
  cloudSync: shellEntries.cloudSync,
}
