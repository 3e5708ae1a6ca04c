/*
 * Lays out the settings page, with the agency's identity and security cards beside the user's own
 * cards and the advanced settings below.
 */
import { Page } from '#kit/frame/Page.tsx'
import { useNarrowerThan } from '#kit/frame/widths.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import { useAccess } from '../../access/useAccess.ts'
import { AgencySettingsScreen } from './AgencySettingsScreen.tsx'
import { CredentialsCard, HealthCard, PersonCard, VisualIdentityCard } from './profileCards.tsx'
import { LockCard } from './securityCards.tsx'

export function AgencyProfilePage() {
  const { user } = useAccess()
  const isNarrow = useNarrowerThan(1000)
  // This return stands after both hooks, since React needs them called in the same order on every
  // render.
  if (!user) return null
  // Built once and placed in one of two spots: above the panes when narrower than 1000, otherwise
  // in the right-hand pane.
  const person = (
    <Stack>
      <PersonCard user={user} />
      <HealthCard />
    </Stack>
  )
  return (
    <Page title="Settings" subtitle="Agency identity, logo, security aur features ON / OFF">
      <Stack gap={16}>
        {isNarrow && person}
        <Panes shares={[5, 2]} stackBelow={0} gap={14}>
          <Stack>
            <VisualIdentityCard />
            <LockCard user={user} />
            <CredentialsCard />
          </Stack>
          {!isNarrow && person}
        </Panes>
        <SectionTitle>ADVANCED SETTINGS</SectionTitle>
        <AgencySettingsScreen user={user} />
      </Stack>
    </Page>
  )
}
