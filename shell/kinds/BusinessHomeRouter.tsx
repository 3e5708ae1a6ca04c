/*
 * Chooses the first screen from the account's kind of business, the state of the first sync and
 * the kind this build is fixed to. The checks run from the least known to the most: the later ones
 * may rely on `kind` being set.
 */
import { kinds } from '#core/kinds.ts'
import { useShop } from '#core/shop/useShop.ts'
import { fixedBuildKind, useEdition } from '../Edition.ts'
import { MainShell } from '../main/MainShell.tsx'
import { LoadedScreen } from '../menu/LoadedScreen.tsx'
import { AwningPage } from '../start/AwningPage.tsx'
import { Waiting } from '../start/Waiting.tsx'
import { BusinessChoiceScreen } from './BusinessChoiceScreen.tsx'
import { EditionMismatchScreen } from './EditionMismatchScreen.tsx'

/** The home of the account's kind of business; asks for the kind once when the account has none. */
export function BusinessHomeRouter() {
  const kind = useShop((shop) => shop.businessKind)
  const firstRunDone = useShop((shop) => shop.sync.firstRunDone)
  // Until the first run is done the kind may still be on its way, and asking now could make the
  // user choose a second time.
  if (!kind && !firstRunDone) {
    return (
      <AwningPage title="Khush aamdeed" subtitle="Tallivo • Aap ki dukaan aa rahi hai">
        <Waiting />
      </AwningPage>
    )
  }
  if (!kind) return <BusinessChoiceScreen />
  // The general build has no fixed kind, so it passes this check with any account.
  if (fixedBuildKind && kind !== fixedBuildKind) return <EditionMismatchScreen kind={kind} buildKind={fixedBuildKind} />
  return kinds[kind].ownShell ? <KindHome /> : <MainShell />
}

function KindHome() {
  return <LoadedScreen load={useEdition().home} props={{ desktop: false }} />
}
