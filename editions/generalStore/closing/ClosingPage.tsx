import { useEdition } from '#shell/Edition.ts'
import { LoadedScreen } from '#shell/menu/LoadedScreen.tsx'

/** One drawer is closed on one page, that of the shop's own kind, also from the menu of an add-on. */
export function ClosingPage() {
  const { closingPage } = useEdition()
  return closingPage && <LoadedScreen load={closingPage} props={{}} />
}
