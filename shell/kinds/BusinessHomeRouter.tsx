import { useShop } from '../../core/shop/useShop.ts'
import { hasOwnShell } from '../../kit/keyboard/menusOfKind.ts'
import { MainShell } from '../main/MainShell.tsx'
import { LoadedScreen } from '../menu/LoadedScreen.tsx'
import { useShellParts } from '../menu/ShellParts.ts'
import { AwningPage } from '../start/AwningPage.tsx'
import { Waiting } from '../start/Waiting.tsx'
import { BusinessChoiceScreen } from './BusinessChoiceScreen.tsx'
import { EditionMismatchScreen } from './EditionMismatchScreen.tsx'
import { fixedBuildKind } from './fixedBuildKind.ts'
import { isKindBuilt } from './isKindBuilt.ts'
import { KindNotBuiltScreen } from './KindNotBuiltScreen.tsx'

/** The home of the account's kind of business; asks for the kind once when the account has none. */
export function BusinessHomeRouter() {
  const kind = useShop((shop) => shop.businessKind)
  const firstRunDone = useShop((shop) => shop.sync.firstRunDone)
  const parts = useShellParts()
  if (!kind && !firstRunDone) {
    return (
      <AwningPage title="Khush aamdeed" subtitle="Tallivo • Aap ki dukaan aa rahi hai">
        <Waiting />
      </AwningPage>
    )
  }
  if (!kind) return <BusinessChoiceScreen />
  if (fixedBuildKind && kind !== fixedBuildKind) return <EditionMismatchScreen kind={kind} buildKind={fixedBuildKind} />
  if (!isKindBuilt(kind, parts)) return <KindNotBuiltScreen kind={kind} />
  const edition = parts.editions[kind]
  return hasOwnShell(kind) && edition ? <LoadedScreen load={edition} props={{}} /> : <MainShell />
}
